#pragma once
#include <compare>
#include <cstdint>
#include <string>

/// A moment without time zone, in whole seconds since 01/01/0001 00:00:00, which is also the smallest and the default.
struct DateTime {
    struct Calendar {
        int year, month, day, hour, minute, second;
    };

    int64_t seconds = 0;

    static DateTime of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime machineNow();
    /// Reads MM/dd/yyyy, yyyy/MM/dd and yyyy-MM-dd, each with an optional time. Anything else leaves `value` alone.
    static bool read(const std::string& text, DateTime& value);

    std::string text() const;   ///< MM/dd/yyyy HH:mm:ss
    Calendar calendar() const;  ///< of the nearest moment within the years 1 to 9999
    DateTime date() const { return {seconds / 86400 * 86400}; }
    DateTime plusYears(int years) const;  ///< the 29th of February may become the 28th

    auto operator<=>(const DateTime&) const = default;
    DateTime operator+(int64_t more) const { return {seconds + more}; }
    DateTime operator-(int64_t less) const { return {seconds - less}; }
    int64_t operator-(DateTime other) const { return seconds - other.seconds; }
};
constexpr int64_t minutes = 60, hours = 3600, days = 86400;
