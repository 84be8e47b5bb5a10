/*
 * Converts calendar values to and from text, reads the system clock, and counts days and seconds
 * from 0001-01-01. Writing and reading share the same patterns, so the two directions stay in
 * step. YDateTime delegates each half to YDate and YTime and joins them with a blank, at which its
 * FromString splits again.
 */
#include "core/YDateTime.h"

#include "core/text/Translation.h"
#include "core/text/YTextScanner.h"

#include "windows/Windows.h"

#include <algorithm>

namespace {

constexpr int kSecondsPerMinute = 60;
constexpr int kSecondsPerHour = 3600;
constexpr int kSecondsPerDay = 86400;

constexpr const char* kDatePattern = "{0:04}-{1:02}-{2:02}";
constexpr const char* kTimePattern = "{0:02}:{1:02}:{2:02}";
constexpr const char* kFractionPattern = "{0:02}:{1:02}:{2:02}.{3}";

YDateTime FromSystemTime(const SYSTEMTIME& now)
{
    // The time stands first because YDateTime declares it first. The clock gives milliseconds, so
    // 250 becomes 250000 microseconds.
    return {{static_cast<int8_t>(now.wHour), static_cast<int8_t>(now.wMinute),
                static_cast<int8_t>(now.wSecond), now.wMilliseconds * 1000},
        {static_cast<int16_t>(now.wYear), static_cast<int8_t>(now.wMonth), static_cast<int8_t>(now.wDay)}};
}

} // namespace

YString YTime::ToString(Fraction fraction) const
{
    return fraction == Fraction::Shown ? FormatText(kFractionPattern, hour, minute, second, microseconds)
                                       : FormatText(kTimePattern, hour, minute, second);
}

YTime YTime::FromString(const YString& text)
{
    YTime time;
    // The pattern with the fraction serves both forms: for "09:05:00" the match does not reach the
    // last field, and microseconds stay 0. The reads must follow the placeholder numbers.
    YTextScanner scanner = ScanFormattedText(kFractionPattern, text);
    scanner.ReadArgument(time.hour);
    scanner.ReadArgument(time.minute);
    scanner.ReadArgument(time.second);
    scanner.ReadArgument(time.microseconds);
    return time;
}

int32_t YDate::ToDays() const
{
    static constexpr int kDaysBefore[] = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    const int pastYears = year - 1;
    const bool isLeapYear = year > 0 && year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
    // The clamp keeps the index within the table: month 0 counts as January and 13 as December.
    // The day is added as it stands. The leap day counts only from March on.
    const int daysBeforeMonth =
        kDaysBefore[std::clamp<int>(month, 1, 12) - 1] + (isLeapYear && month > 2 ? 1 : 0);
    // Whole years before this one bring the leap days, while 365 * year counts one year too many;
    // 366 takes off that year and the first day. So 0001-01-01 gives 365 + 0 + 1 - 366 = 0, and
    // 1980-01-01 gives 722700 + 494 - 19 + 4 + 0 + 1 - 366 = 722814.
    return 365 * year + pastYears / 4 - pastYears / 100 + pastYears / 400 + daysBeforeMonth + day - 366;
}

YString YDate::ToString() const { return FormatText(kDatePattern, year, month, day); }

YDate YDate::FromString(const YString& text)
{
    YDate date;
    YTextScanner scanner = ScanFormattedText(kDatePattern, text);
    scanner.ReadArgument(date.year);
    scanner.ReadArgument(date.month);
    scanner.ReadArgument(date.day);
    return date;
}

YDateTime YDateTime::NowUTC()
{
    SYSTEMTIME now;
    GetSystemTime(&now);
    return FromSystemTime(now);
}

YDateTime YDateTime::NowLocal()
{
    SYSTEMTIME now;
    GetLocalTime(&now);
    return FromSystemTime(now);
}

int64_t YDateTime::ToSeconds() const
{
    // The days are widened before multiplying, since 722814 days already make 62451129600 seconds,
    // too many for 32 bits. Microseconds are dropped.
    return int64_t{date.ToDays()} * kSecondsPerDay + time.hour * kSecondsPerHour
        + time.minute * kSecondsPerMinute + time.second;
}

// The time is written without its fraction, so microseconds do not survive a round trip through
// text.
YString YDateTime::ToString() const { return date.ToString() + " " + time.ToString(); }

YDateTime YDateTime::FromString(const YString& text)
{
    // Trimming comes first, or a leading blank would be taken for the one between date and time.
    const YString trimmed = TrimmedCopy(text);
    const int blank = trimmed.Find(u' ');
    if (blank < 0) {
        throw YException("Invalid datetime format.");
    }
    return {YTime::FromString(trimmed.SubString(blank + 1, trimmed.GetLength())),
        YDate::FromString(trimmed.SubString(0, blank))};
}

YString FormatDuration(int64_t seconds)
{
    // Divisions cut off and never round up: 172799 seconds, one short of two days, give 1 day and
    // 23 hours.
    const int64_t days = seconds / kSecondsPerDay;
    const int64_t hours = seconds % kSecondsPerDay / kSecondsPerHour;
    if (days > 0) {
        return FormatText(TranslateText("{0} days, {1} hours"), days, hours);
    }
    const int64_t minutes = seconds % kSecondsPerHour / kSecondsPerMinute;
    if (hours > 0) {
        return FormatText(TranslateText("{0} hours, {1} min"), hours, minutes);
    }
    return FormatText(TranslateText("{0} min, {1} sec"), minutes, seconds % kSecondsPerMinute);
}
