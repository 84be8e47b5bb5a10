#pragma once

#include "core/text/YString.h"

// Calendar values without time zone. They are neither checked nor corrected: what was read or set stays.

struct YTime {
    int8_t hour = 0;
    int8_t minute = 0;
    int8_t second = 0;
    int32_t microseconds = 0;

    enum class Fraction { Hidden, Shown };
    YString ToString(Fraction fraction = Fraction::Hidden) const; // "09:05:00", "09:05:00.250000"
    static YTime FromString(const YString& text);
};

struct YDate {
    int16_t year = 1980;
    int8_t month = 1;
    int8_t day = 1;

    int32_t ToDays() const; // since 0001-01-01
    YString ToString() const; // "1980-01-01"
    static YDate FromString(const YString& text);
};

struct YDateTime {
    YTime time;
    YDate date;

    static YDateTime NowUTC();
    static YDateTime NowLocal();

    int64_t ToSeconds() const; // since 0001-01-01 00:00:00
    YString ToString() const; // "1980-01-01 00:00:00"

    // Throws "Invalid datetime format." when no blank stands between date and time. Other missing parts keep
    // their defaults.
    static YDateTime FromString(const YString& text);
};

// In the two largest units that count: "1 days, 1 hours", "59 min, 59 sec".
YString FormatDuration(int64_t seconds);
