/*
 * Pins down how values turn into text and back. The JSON tests write a value and compare exact
 * bytes or read them again, and catch the log to see where misfits are named. The rest feed dates,
 * numbers and format patterns through good and bad forms.
 */
#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {
struct Sample {
    int number = 7;
    std::string text = "kept";
    std::vector<int> list;
    OrderedMap<int, double> map;
    MEMBERS(number, text, list, map);
};
}

TEST(Json, WritesFixedBytes) {
    EXPECT_EQ(toJson(std::vector<double>{1500, 0.1f, -2.5, 1e20, 1e-5}), "[1500.0,0.100000001490116,-2.5,1E+20,1E-05]");
    EXPECT_EQ(toJson(std::string("a\"\\\n\r\t\f\b\x01\x7F/水🚗")),
              R"("a\"\\\n\r\t\f\b\u0001\u007F/\u6C34\uD83D\uDE97")");
    EXPECT_EQ(toJson(Sample{.map = {{2, 1}, {1, 2}}}),
              R"({"number":7,"text":"kept","list":[],"map":{"2":1.0,"1":2.0}})");
}

TEST(Json, NeverWritesWhatItCannotRead) {
    // Cut-off UTF-8, an encoded lone surrogate, NaN and infinity have no place in JSON, so the
    // writer must put something readable in their stead.
    Sample written{.text = "cut \xE6\xB0 half \xED\xA0\x80", .map = {{1, NAN}, {2, INFINITY}}}, read;
    ASSERT_TRUE(fromJson(toJson(written), read));
    EXPECT_TRUE(read.text.starts_with("cut \uFFFD"));
    EXPECT_EQ(read.map.size(), 2u);
}

TEST(Json, SkipsAndPlacesWhatHasTheWrongShape) {
    logs::Capture log;
    Sample sample;
    // 3e9 exceeds an int, an array is no text, "x" is no number and "a" no int key. Each is logged
    // with its place and left out, and the call still succeeds with the rest.
    ASSERT_TRUE(fromJson(R"({"number":3e9,"text":[],"list":[1,"x",3],"map":{"a":1,"4":2},"new":1})", sample, "s.rec"));
    EXPECT_EQ(toJson(sample), R"({"number":7,"text":"kept","list":[1,3],"map":{"4":2.0}})");
    for (auto place : {"s.rec: number: 3e9", "s.rec: text: a text is expected", "s.rec: list: 1:", "s.rec: map: a:"})
        EXPECT_TRUE(log.has(place)) << place;

    // The last one nests 100000 deep and must fail like the others, without using up the stack.
    for (std::string broken : {""s, "[]"s, "null"s, "{\n\"number\":"s, std::string(100000, '[')})
        EXPECT_FALSE(fromJson(broken, sample, "s.rec"));
    EXPECT_TRUE(log.has("s.rec: parse error at line 2"));
}

TEST(DateTime, ReadsItsThreeFormsAndNothingElse) {
    const std::pair<const char*, const char*> cases[] = {{"02/29/2024 23:59:58", "02/29/2024 23:59:58"},
                                                         {"2022/05/01 00:00:00", "05/01/2022 00:00:00"},
                                                         {"1990-01-01T06:30:00", "01/01/1990 06:30:00"},
                                                         {"2022/5/1 8:05", "05/01/2022 08:05:00"},
                                                         {"01/01/0001 00:00:00", "01/01/0001 00:00:00"},
                                                         {"02/29/2023", "no"},
                                                         {"13/01/2024", "no"},
                                                         {"01/01/2024 24:00:00", "no"},
                                                         {"01/01/2024 soon", "no"},
                                                         {"", "no"}};
    for (auto [text, expected] : cases) {
        DateTime time;
        EXPECT_EQ(DateTime::read(text, time) ? time.text() : "no", expected) << text;
    }
    EXPECT_EQ(DateTime::of(2024, 2, 29).plusYears(1), DateTime::of(2025, 2, 28));
}

TEST(Text, FormatsAndReadsNumbers) {
    // D3 pads the digits and does not count the sign, so -7 gives -007. Holders without an
    // argument, or without a number in them, stay as written.
    EXPECT_EQ(formatText("{1}{0:D3} {2:N0} {3} {x} {4} {", -7, "a", 1234567, 2.5f), "a-007 1,234,567 2.5 {x} {4} {");
    // -0.2 rounds to 0 and must not keep its minus sign.
    EXPECT_EQ(formatText("{0:F0} {1} {2}", -0.2, 20000001.5, 0.1f), "0 20000001.5 0.1");
    EXPECT_EQ(parseInt(" +12 "), 12);
    EXPECT_EQ(parseFloat("1,250.5"), 1250.5f);
    // 2147483648 is INT_MAX + 1.
    for (auto text : {"", "1.5", "+-1", "2147483648", "1 2"}) EXPECT_FALSE(parseInt(text)) << text;
    for (auto text : {"", "nan", "inf", "1e99", "1.5x"}) EXPECT_FALSE(parseFloat(text)) << text;
}
