/*
 * Pins down the text, number and date helpers with exact values, each test taking one group
 * without shared state. Many cases sit at the edges: surrogate pairs, Turkish letters, ties in
 * rounding, overflow, time before 1970. Failed parsing shows as an empty result, while a bad
 * format pattern throws FormatError.
 */
#include <gtest/gtest.h>

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"

using namespace Tornik;

TEST(Text, CountsCutsAndOrdersByUtf16Units)
{
    // Four characters of one unit each, then two units for the runner: 6.
    EXPECT_EQ(Text::Length16("Şık 🏃"), 6);
    EXPECT_EQ(Text::Cut16("ab🏃c", 3), "ab"); // the pair would be split
    EXPECT_EQ(Text::Cut16("ab🏃c", 4), "ab🏃");
    // By unit U+1F3C3 (D83C…) stands before U+FF01; by code point or byte it would stand behind.
    EXPECT_LT(Text::Compare16("🏃", "！"), 0);
    // The literal is in two parts because b is a hex digit and would otherwise join the escape.
    EXPECT_EQ(Text::FromUtf16(u"a\xD83C"
                              u"b"),
              "a\uFFFDb");
    EXPECT_EQ(Text::Hash16(""), 2166136261u);
}

TEST(Text, KnowsTurkishAndInvariantCase)
{
    EXPECT_EQ(Text::ToUpperTurkish("kışın iyi"), "KIŞIN İYİ");
    EXPECT_EQ(Text::ToLowerTurkish("ISI İZİ"), "ısı izi");
    EXPECT_EQ(Text::ToUpperInvariant("istanbul ı"), "ISTANBUL I");
    EXPECT_TRUE(Text::EqualsIgnoreCase("Kuzey", "kUZEY"));
    // Only the Turkish rules pair these two.
    EXPECT_FALSE(Text::EqualsIgnoreCase("İ", "i"));
}

TEST(Text, ParsesWholeNumbersOnly)
{
    EXPECT_EQ(Text::ParseInt(" +12 "), 12);
    EXPECT_EQ(Text::ParseInt("-7"), -7);
    for (const char* text : {"", "1x", "+-1", "99999999999", "1.5"})
        EXPECT_FALSE(Text::ParseInt(text)) << text;
    EXPECT_EQ(Text::ParseDouble("-1.5e2"), -150.0);
    // Too small becomes zero, too large is refused.
    EXPECT_EQ(Text::ParseDouble("1e-400"), 0.0);
    EXPECT_FALSE(Text::ParseDouble("1e400"));
}

TEST(Format, FollowsThePatternsOfTheGame)
{
    const auto expect = [](double value, const char* format, const char* text)
    { EXPECT_EQ(FormatNumber(value, format), text) << value << " as " << format; };
    expect(2.5, "0", "3");
    expect(-2.5, "0", "-3");
    expect(0.125, "0.00", "0.13"); // the decimal text decides, halves away from zero
    // The nearest double is a little under 1.005, so rounding its binary value would give 1.00.
    expect(1.005, "0.00", "1.01");
    expect(-0.04, "0.0", "0.0");
    expect(1234.5, "0.###", "1234.5");
    expect(0.004, "0.##", "0");
    expect(3, "00", "03");
    // The sections are for positive, negative and zero values, in this order.
    expect(7, "+#;-#;0", "+7");
    expect(-7, "+#;-#;0", "-7");
    expect(0, "+#;-#;0", "0");
    expect(-12, "+0;−0", "−12");
    expect(1234567, "N0", "1,234,567");
    expect(2, "F1", "2.0");
    EXPECT_EQ(FormatNumber(std::int64_t{255}, "X8"), "000000FF");
    EXPECT_EQ(FormatNumber(std::int64_t{-1}, "x16"), "ffffffffffffffff");
}

TEST(Format, WritesShortestNumbers)
{
    EXPECT_EQ(ToText(85.5f), "85.5");
    EXPECT_EQ(ToText(3.0f), "3");
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(0.1), "0.1");
    EXPECT_EQ(ToText(0.00001), "1E-05");
    EXPECT_EQ(ToText(-0.0), "0");
    // This is 2^53 + 1, which a double cannot hold, so the integer must not pass through one.
    EXPECT_EQ(ToText(std::int64_t{9007199254740993}), "9007199254740993");
}

TEST(Format, PutsArgumentsWhereThePatternSays)
{
    EXPECT_EQ(Format("{1} / {0:0.0} {{{0}}}", 2.25, "şu"), "şu / 2.3 {2.25}");
    // Width counts characters: ğü takes four bytes but two places, so two blanks are added, behind
    // it when the width is negative.
    EXPECT_EQ(Format("[{0,-4}][{0,4}]", "ğü"), "[ğü  ][  ğü]");
    EXPECT_EQ(Format("{0}", "{1}"), "{1}"); // an argument is never a pattern
    EXPECT_THROW((void)Format("{1}", 1), FormatError);
    EXPECT_THROW((void)Format("{0", 1), FormatError);
}

TEST(Numbers, RoundAsTheirNamesSay)
{
    EXPECT_EQ(RoundHalfEvenToInt(2.5), 2);
    EXPECT_EQ(RoundHalfEvenToInt(-3.5), -4);
    EXPECT_EQ(RoundAwayFromZeroToInt(2.5), 3);
    EXPECT_EQ(TruncateToInt(-2.9f), -2);
    EXPECT_EQ(TruncateToInt(1e20f), 2147483647);
    EXPECT_EQ(TruncateToInt(std::nanf("")), 0);
    // The quotient is rounded down: -7 = 3 * -3 + 2, so the remainder is not negative.
    EXPECT_EQ(FloorDivide(-7, 3), -3);
    EXPECT_EQ(FloorRemainder(-7, 3), 2);
    EXPECT_EQ(Saturate<std::uint8_t>(300), 255);
    EXPECT_EQ(Saturate<std::uint8_t>(-1), 0);
    EXPECT_EQ(SaturatingAdd<std::int32_t>(2147483600, 100), 2147483647);
}

TEST(Dates, ReadBackWhatTheyWrite)
{
    const auto moment = Dates::FromUtc(2026, 2, 28, 23, 59, 58, 7);
    EXPECT_EQ(Dates::ToText(moment, "yyyy-MM-dd'T'HH:mm:ss.fff"), "2026-02-28T23:59:58.007");
    EXPECT_EQ(Dates::Split(moment).DayOfWeek, 6);
    EXPECT_EQ(Dates::Split(-1).Year, 1969);
    EXPECT_EQ(Dates::Parse("20260228.2359", "yyyyMMdd.HHmm"), Dates::FromUtc(2026, 2, 28, 23, 59));
    EXPECT_FALSE(Dates::Parse("20260230.0000", "yyyyMMdd.HHmm"));
    // At three hours ahead of UTC this is 23:59:58 on 28 February, the moment written above.
    EXPECT_EQ(Dates::ParseIso("2026-03-01T02:59:58.007+03:00"), moment);
    EXPECT_FALSE(Dates::ParseIso("2026-03-01"));
}
