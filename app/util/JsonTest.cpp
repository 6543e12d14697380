#include "app/util/Json.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using platform::StartOf;
using platform::Time;

namespace client {

class JsonTest : public testing::Test {
protected:
    const json::object dictionary = ParseJsonObject(R"({
        "text": "7", "large": 3000000000, "half": 2.5, "one": 1, "true": true, "null": null, "dict": {"a": 1},
        "numbers": [1, null, 2.0, "3", 4], "texts": ["a", null, 5, "b"],
        "seconds": 1700000000, "notSeconds": 1700000000.0, "date": "2024-05-01T12:30:00+02:00", "local": "5/1/2024"
    })")
                                        .value();
    const Time later = StartOf(2030y / 1 / 1);
};

TEST_F(JsonTest, AValueOfAnotherKindGivesTheDefault) {
    EXPECT_EQ(SafeGetString(dictionary, "text", "x"), "7");
    EXPECT_EQ(SafeGetString(dictionary, "one", "x"), "x");
    EXPECT_EQ(SafeGetString(dictionary, "missing", "x"), "x");
    EXPECT_EQ(SafeGetInt(dictionary, "text", 9), 9);
    EXPECT_EQ(SafeGetInt(dictionary, "half", 9), 9);
    EXPECT_EQ(SafeGetInt(dictionary, "large"), -1294967296);
    EXPECT_EQ(SafeGetLong(dictionary, "large"), 3000000000);
    EXPECT_EQ(SafeGetFloat(dictionary, "half"), 2.5f);
    EXPECT_EQ(SafeGetFloat(dictionary, "one"), 1.f);
    EXPECT_EQ(SafeGetFloat(dictionary, "text", 9), 9.f);
    EXPECT_TRUE(SafeGetBool(dictionary, "true"));
    EXPECT_FALSE(SafeGetBool(dictionary, "one", false));
}

TEST_F(JsonTest, DatesAreTextsOrSeconds) {
    const Time sent = StartOf(2023y / 11 / 14) + 22h + 13min + 20s;
    EXPECT_EQ(SafeGetDateTime(dictionary, "seconds"), sent);
    EXPECT_EQ(SafeGetDateTime(dictionary, "date"), StartOf(2024y / 5 / 1) + 10h + 30min);
    EXPECT_EQ(SafeGetDateTime(dictionary, "local"), StartOf(2024y / 5 / 1));
    for (const char* key : {"notSeconds", "text", "null", "missing"})
        EXPECT_EQ(SafeGetDateTime(dictionary, key, later), later) << key;
}

TEST_F(JsonTest, DefaultsOfInnerObjectsReplaceOnlyMissingKeys) {
    const json::object defaultObject;
    const json::array defaultList;
    EXPECT_EQ(SafeGetInt(*SafeGetDict(dictionary, "dict"), "a"), 1);
    EXPECT_EQ(SafeGetDict(dictionary, "missing", &defaultObject), &defaultObject);
    EXPECT_EQ(SafeGetDict(dictionary, "null", &defaultObject), nullptr);
    EXPECT_EQ(SafeGetList(dictionary, "missing", &defaultList), &defaultList);
    EXPECT_EQ(SafeGetList(dictionary, "dict", &defaultList), nullptr);
}

TEST_F(JsonTest, ListsOfNumbersSkipTheRest) {
    EXPECT_EQ(SafeGetIntList(dictionary, "numbers"), (std::vector<std::int32_t>{1, 4}));
    EXPECT_EQ(SafeGetPidList(dictionary, "numbers"), (std::vector<std::int64_t>{1, 4}));
    EXPECT_EQ(SafeGetIntList(dictionary, "dict", {5}), (std::vector<std::int32_t>{5}));
}

TEST_F(JsonTest, MustParseRejectsListsWithOtherTypes) {
    using Texts = std::vector<std::string>;
    platform::LogRecorder logged;
    EXPECT_EQ(SafeGetStringList(dictionary, "texts", Texts{"x"}, true), std::nullopt);
    EXPECT_EQ(SafeGetStringList(dictionary, "texts", {}, false), (Texts{"a", "b"}));
    EXPECT_EQ(logged.Count("Caught exception parsing list of type"), 2);
    EXPECT_EQ(SafeGetStringList(dictionary, "missing", {}, true), Texts());
    EXPECT_EQ(SafeGetStringList(dictionary, "missing", {}, false), std::nullopt);
    EXPECT_EQ(SafeGetStringList(dictionary, "one", Texts{"x"}, true), (Texts{"x"}));
}

TEST_F(JsonTest, TextsOfAMapAreParsed) {
    const TextMap texts = {{"number", " +42 "}, {"large", "3000000000"}, {"yes", " TRUE"}, {"day", "2024-05-01"}};
    EXPECT_EQ(SafeGetInt(texts, "number"), 42);
    EXPECT_EQ(SafeGetInt(texts, "large", 5), 5);
    EXPECT_EQ(SafeGetLong(texts, "large"), 3000000000);
    EXPECT_TRUE(SafeGetBool(texts, "yes"));
    EXPECT_TRUE(SafeGetBool(texts, "number", true));
    EXPECT_EQ(SafeGetDateTime(texts, "day"), StartOf(2024y / 5 / 1));
}

TEST(ParseJsonObjectTest, BrokenTextsGiveAnError) {
    for (const char* text : {"", "{", "[1]", "null", R"({"a":1}x)", "\xff"})
        EXPECT_FALSE(ParseJsonObject(text)) << text;
    EXPECT_FALSE(ParseJsonObject(std::string(100'000, '[')));
}

TEST(FormatJsonTest, IndentsOutsideTexts) {
    EXPECT_EQ(FormatJson(R"({"a":[1,"x\",{"],"b":"\\"})"),
              "{\n    \"a\": [\n        1,\n        \"x\\\",{\"\n    ],\n    \"b\": \"\\\\\"\n}");
    EXPECT_FALSE(FormatJson("[]]"));
}

} // namespace client
