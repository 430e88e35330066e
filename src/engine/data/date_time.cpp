#include "engine/data/date_time.h"
#include <cstdio>
#include <ctime>

// Days since 01/01/0001 in the calendar of today, carried back.
static int64_t dayNumber(int64_t year, int month, int day) {
    static const int before[] = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    bool leap = year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
    --year;
    return year * 365 + year / 4 - year / 100 + year / 400 + before[month - 1] + (leap && month > 2) + day - 1;
}

DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second) {
    return {dayNumber(year, month, day) * 86400 + hour * 3600 + minute * 60 + second};
}
DateTime DateTime::machineNow() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return of(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec);
}
bool DateTime::read(const std::string& text, DateTime& value) {
    int year, month, day, hour = 0, minute = 0, second = 0;
    const char* at = text.c_str();
    int parts = std::sscanf(at, "%4d%*[/-]%2d%*[/-]%2d%*[ T]%d:%d:%d", &year, &month, &day, &hour, &minute, &second);
    if (parts < 3 || year < 32)
        parts = std::sscanf(at, "%2d/%2d/%4d %d:%d:%d", &month, &day, &year, &hour, &minute, &second);
    if ((parts != 3 && parts != 6) || year < 1 || month < 1 || month > 12 || day < 1 || day > 31) return false;
    value = of(year, month, day, hour, minute, second);
    return true;
}
std::string DateTime::text() const {
    int64_t day = seconds / 86400, rest = seconds % 86400;
    int year = int(day / 366) + 1, month = 12;
    while (dayNumber(year + 1, 1, 1) <= day) ++year;
    while (dayNumber(year, month, 1) > day) --month;
    char line[64];
    std::snprintf(line, sizeof line, "%02d/%02d/%04d %02d:%02d:%02d", month, int(day - dayNumber(year, month, 1)) + 1,
                  year, int(rest / 3600), int(rest / 60 % 60), int(rest % 60));
    return line;
}
