/*
 * Checks day counts, texts, the clock and the wording of durations. Most tests run a table of
 * inputs through one conversion; the clock test stops the machine's clock first, so that its
 * readings are known.
 */
#include "core/YDateTime.h"
#include "tests/TextPrinting.h"
#include "windows/Windows.h"
#include "windows/kernel/Machine.h"

#include <gtest/gtest.h>

TEST(YDateTime, CountsDaysAndSeconds)
{
    // Day 0 is the first of January of year 1. February 28 and March 1 are two days apart in 2000,
    // a leap year, but one in 1900. Months out of range are pulled in: 0 counts as January, and 13
    // as December, 335 days later.
    struct {
        YDate date;
        int days;
    } const cases[] = {
        {{1, 1, 1}, 0},
        {{1980, 1, 1}, 722814},
        {{2000, 1, 1}, 730119},
        {{2000, 2, 28}, 730177},
        {{2000, 3, 1}, 730179},
        {{1900, 2, 28}, 693653},
        {{1900, 3, 1}, 693654},
        {{2000, 0, 1}, 730119},
        {{2000, 13, 1}, 730454},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(row.date.ToDays(), row.days) << ToStd(row.date.ToString());
    }
    // A new value is the start of 1980: 722814 days of 86400 seconds.
    EXPECT_EQ(YDateTime().ToSeconds(), 62451129600);
}

TEST(YDateTime, WritesAndReadsTexts)
{
    EXPECT_EQ(YDateTime().ToString(), "1980-01-01 00:00:00");
    EXPECT_EQ((YDate{999, 2, 3}).ToString(), "0999-02-03");
    EXPECT_EQ((YTime{12, 5, 9, 5}).ToString(YTime::Fraction::Shown), "12:05:09.5");
    EXPECT_EQ(YTime::FromString("1:2:3.250000").microseconds, 250000);

    // Partly unreadable texts are still taken. Missing seconds are 0, a second space leaves the
    // time at midnight, and a month without digits gives month 0 and day 1.
    const std::pair<const char*, const char*> cases[] = {
        {" 2013-06-17 09:05:00 ", "2013-06-17 09:05:00"},
        {"2013-6-7 9:5", "2013-06-07 09:05:00"},
        {"2013-06-17  09:05:00", "2013-06-17 00:00:00"},
        {"2013-xx-17 1:1:1", "2013-00-01 01:01:01"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(YDateTime::FromString(text).ToString(), expected) << text;
    }
    // Without a space between date and time there is nothing to split, and the text is refused.
    for (const char* text : {"2013-06-17", "2013-06-17T09:05:00", "  ", ""}) {
        EXPECT_EQ(MessageOf([&] { YDateTime::FromString(text); }), "Invalid datetime format.") << text;
    }
}

TEST(YDateTime, ReadsTheClock)
{
    // The third field is the weekday, 4 for Thursday. The last one is milliseconds, so 7 becomes
    // 7000 microseconds.
    const SYSTEMTIME time = {2024, 2, 4, 29, 23, 59, 58, 7};
    Machine::StopClock(&time);
    const YDateTime now = YDateTime::NowUTC();
    EXPECT_EQ(YDateTime::NowLocal().ToString(), "2024-02-29 23:59:58");
    Machine::StopClock(nullptr);
    EXPECT_EQ(now.ToString(), "2024-02-29 23:59:58");
    EXPECT_EQ(now.time.microseconds, 7000);
}

TEST(YDateTime, FormatsDurations)
{
    // The two largest units are shown and the rest is cut off, not rounded: 90061 seconds lose
    // their last 61. A negative duration carries its sign in both parts.
    const std::pair<int64_t, const char*> cases[] = {
        {59, "0 min, 59 sec"},
        {3599, "59 min, 59 sec"},
        {3600, "1 hours, 0 min"},
        {86399, "23 hours, 59 min"},
        {86400, "1 days, 0 hours"},
        {90061, "1 days, 1 hours"},
        {-90, "-1 min, -30 sec"},
    };
    for (const auto& [seconds, expected] : cases) {
        EXPECT_EQ(FormatDuration(seconds), expected);
    }
}
