/*
 * Converts between calendar dates and a plain count of seconds since the start of 01/01/0001,
 * without time zones. Reading checks the parts before of() turns them into seconds; calendar()
 * goes the other way, and text() and plusYears() build on it.
 */
#include "engine/data/date_time.h"
#include <algorithm>
#include <cstdio>
#include <ctime>

namespace {
constexpr int lastYear = 9999;

bool isLeap(int64_t year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

// The month must be 1 to 12, as it is used as an index; isMoment() checks it before calling this.
int daysInMonth(int year, int month) {
    static const int lengths[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return lengths[month - 1] + (month == 2 && isLeap(year));
}

/// Days since 01/01/0001 in the calendar of today, carried back.
int64_t dayNumber(int64_t year, int month, int day) {
    // Counts whole years with their leap days, then the months and days of this year. For 1 March
    // 2024: 738885 days before the year, 59 before March and 1 leap day make 738945.
    static const int before[] = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    int64_t past = year - 1;
    return past * 365 + past / 4 - past / 100 + past / 400 + before[month - 1] + (month > 2 && isLeap(year)) + day - 1;
}

bool isMoment(const DateTime::Calendar& at) {
    auto within = [](int value, int low, int high) { return value >= low && value <= high; };
    return within(at.year, 1, lastYear) && within(at.month, 1, 12) &&
           within(at.day, 1, daysInMonth(at.year, at.month)) && within(at.hour, 0, 23) && within(at.minute, 0, 59) &&
           within(at.second, 0, 59);
}

// Time and seconds may be missing and then count as 0, but seconds are read only after hours and
// minutes. Anything left over except spaces makes it fail.
bool readTimeOfDay(const char* text, DateTime::Calendar& at) {
    int used = 0;
    if (std::sscanf(text, "%*[ T]%2d:%2d%n", &at.hour, &at.minute, &used) == 2) text += used;
    else at.hour = 0;
    if (used && std::sscanf(text, ":%2d%n", &at.second, &used) == 1) text += used;
    while (*text == ' ') ++text;
    return !*text;
}
}

// Does not check its parts; the month must be valid.
DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second) {
    return {dayNumber(year, month, day) * days + hour * hours + minute * minutes + second};
}

DateTime DateTime::machineNow() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return of(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec);
}

bool DateTime::read(const std::string& text, DateTime& value) {
    Calendar at{};
    int used = 0;
    // A separator four or more places in means the year leads: "2024-05-06" against "05/06/2024".
    // Without any separator the scan below finds too few numbers.
    bool yearFirst = text.find_first_of("/-", text.find_first_not_of(' ')) >= text.find_first_not_of(' ') + 4;
    int numbers = yearFirst ? std::sscanf(text.c_str(), "%4d%*[/-]%2d%*[/-]%2d%n", &at.year, &at.month, &at.day, &used)
                            : std::sscanf(text.c_str(), "%2d/%2d/%4d%n", &at.month, &at.day, &at.year, &used);
    // On failure the caller's value stays untouched.
    if (numbers != 3 || !readTimeOfDay(text.c_str() + used, at) || !isMoment(at)) return false;
    value = of(at.year, at.month, at.day, at.hour, at.minute, at.second);
    return true;
}

DateTime::Calendar DateTime::calendar() const {
    // Moments outside the years 1 to 9999 are shown as the nearest end of that range.
    int64_t moment = std::clamp<int64_t>(seconds, 0, of(lastYear, 12, 31, 23, 59, 59).seconds);
    int64_t day = moment / days;
    // Dividing by 366 never overshoots the year, so the search only goes up: day 738945 starts at
    // 2019 and climbs to 2024. The month is sought downwards from December.
    int rest = int(moment % days), year = int(day / 366) + 1, month = 12;
    while (dayNumber(year + 1, 1, 1) <= day) ++year;
    while (dayNumber(year, month, 1) > day) --month;
    return {year, month, int(day - dayNumber(year, month, 1)) + 1, rest / 3600, rest / 60 % 60, rest % 60};
}

// Month first, in a form that read() takes back.
std::string DateTime::text() const {
    Calendar at = calendar();
    char line[32];
    std::snprintf(line, sizeof line, "%02d/%02d/%04d %02d:%02d:%02d", at.month, at.day, at.year, at.hour, at.minute,
                  at.second);
    return line;
}

// The day is cut to the length of the month: 02/29/2024 plus one year is 02/28/2025.
DateTime DateTime::plusYears(int years) const {
    Calendar at = calendar();
    int year = std::clamp(at.year + years, 1, lastYear);
    return of(year, at.month, std::min(at.day, daysInMonth(year, at.month)), at.hour, at.minute, at.second);
}
