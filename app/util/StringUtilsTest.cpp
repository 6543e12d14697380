#include "app/util/StringUtils.h"

#include "app/util/Culture.h"
#include "platform/core/Dates.h"

#include <gtest/gtest.h>
#include <unicode/locid.h>

namespace client {

TEST(StringUtilsTest, MarkupIsExpanded) {
    EXPECT_EQ(ApplyWildCards("<strong>Hi</strong><br>%APP_NAME%"), "<color=#FF2E65>Hi</color>\nQuibblets");
    EXPECT_EQ(ReverseApplyWildCards("a\n\nb"), "a<br><br>b");
    EXPECT_EQ(WrapWithRichTextColorTag(WrapWithRichTextSizeTag("x", 30), "#fff"),
              "<color=#fff><size=30>x</size></color>");
}

TEST(StringUtilsTest, UriCombine) {
    EXPECT_EQ(UriCombine({"base/", "/a", "b"}), "base/a/b");
    EXPECT_EQ(UriCombine({"", "a/"}), "a");
    EXPECT_EQ(UriCombine({"a", ""}), "a/");
}

TEST(StringUtilsTest, LongTextsAreCut) {
    const struct {
        const char* text;
        int length;
        const char *end, *middle;
    } cases[] = {{"abcdefghijklmnopqrstuvwxyz", 11, "abcdefgh...", "abcd...wxyz"},
                 {"abcdefghij", 8, "abcde...", "ab...ij"},
                 {"abcdefghij", 3, "abc", "aj"},
                 {"abcdefghij", 10, "abcdefghij", "abcdefghij"},
                 {"abcdefghij", 0, "", ""},
                 {"a\U0001F600bc\U0001F600d", 7, "a\U0001F600b...", "a...d"}};
    for (const auto& c : cases) {
        EXPECT_EQ(TruncateString(c.text, c.length, "..."), c.end);
        EXPECT_EQ(TruncateStringMiddle(c.text, c.length, "..."), c.middle);
    }
}

TEST(StringUtilsTest, ChatTextsKeepTheirLettersAndEmojis) {
    EXPECT_EQ(PreparePossibleEmojiText("caf\u00e9s \U0001F600 \u2764\uFE0F!"), "caf\u00e9s \U0001F600 \u2764!");
    EXPECT_EQ(ReplaceSmartQuotes("\u201Cit\u2019s\u201D"), "\"it's\"");
    EXPECT_EQ(ReplaceSoftHyphens("cross#word"), "cross\u00ADword");
}

TEST(StringUtilsTest, AccentsStayOnTheirLetters) {
    EXPECT_EQ(Reverse("ne\u0301\U0001F600"), "\U0001F600e\u0301n");
    EXPECT_EQ(FirstCharToUpper("\u00e9t\u00e9"), "\u00c9t\u00e9");
    EXPECT_EQ(FirstCharToUpper(""), "");
}

TEST(StringUtilsTest, DatesUseTheGregorianCalendarInEveryRegion) {
    const icu::Locale previousLocale = icu::Locale::getDefault();
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale::setDefault("th_TH", status);
    const auto day = platform::StartOf(std::chrono::year(2026) / 7 / 12);
    const std::string text = FormatShortDate(day);
    const auto read = ParseLocalDate(text);
    icu::Locale::setDefault(previousLocale, status);
    EXPECT_TRUE(text.contains("2026")) << text;
    EXPECT_EQ(read, day);
}

TEST(StringUtilsTest, ParseNumberAcceptsOnlyWholeIntegers) {
    EXPECT_EQ(ParseNumber<std::int32_t>(" -7\n"), -7);
    EXPECT_EQ(ParseNumber<std::int32_t>("+7"), 7);
    for (const char* text : {"", " ", "+", "+-7", "7x", "7 7", "2147483648"})
        EXPECT_EQ(ParseNumber<std::int32_t>(text), std::nullopt) << text;
}

TEST(StringUtilsTest, EmailAddresses) {
    for (const char* email :
         {"a@b.co", "First.Last+tag@mail.Example.CO.UK", "\"two words\"@example.com", "x_y@sub-domain.example.org"})
        EXPECT_TRUE(IsValidEmail(email)) << email;
    for (const char* email :
         {"", "@example.com", ".a@example.com", "a..b@example.com", "a.@example.com", "a@example", "a@-example.com",
          "a@example.c0m", "a b@example.com", "a@b@example.com", "\"a@example.com", "a@example.com\n", "a@.com"})
        EXPECT_FALSE(IsValidEmail(email)) << email;
}

TEST(StringUtilsTest, LevenshteinDistance) {
    EXPECT_EQ(LevenshteinDistance("kitten", "sitting"), 3);
    EXPECT_EQ(LevenshteinDistance("", "abc"), 3);
    EXPECT_EQ(LevenshteinDistance("abc", ""), 3);
    EXPECT_EQ(LevenshteinDistance("A", "a"), 1);
}

TEST(StringUtilsTest, Base64) {
    const struct {
        std::string bytes, text;
    } cases[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff\xfe", 3), "AP/+"}};
    for (const auto& c : cases) {
        EXPECT_EQ(Base64Encode(c.bytes), c.text);
        EXPECT_EQ(Base64Decode(c.text), c.bytes);
    }
    for (const char* text : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Zm9\n", "===="})
        EXPECT_EQ(Base64Decode(text), std::nullopt) << text;
}

TEST(StringUtilsTest, ValuesForAnalyticsAreTheSameInEveryLanguage) {
    using namespace std::chrono_literals;
    EXPECT_EQ(GetAnalyticsValueString(1234.5), "1234.5");
    EXPECT_EQ(GetAnalyticsValueString("text"), "text");
    EXPECT_EQ(GetAnalyticsValueString(true), "True");
    EXPECT_EQ(GetAnalyticsValueString(platform::StartOf(2024y / 3 / 5) + 90s), "03/05/2024 00:01:30");
    EXPECT_EQ(GetAnalyticsValueString(std::optional<int>(), "none"), "none");
}

} // namespace client
