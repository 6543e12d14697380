#include "app/util/ApplicationVersion.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace game {

static ApplicationVersion Version(std::string_view text) { return ParseApplicationVersion(text).value(); }

TEST(ApplicationVersionTest, ReadsThreeNumbersAndWritesThreeDigitsOfTheLast) {
    const struct {
        const char *text, *written;
    } cases[] = {{"2.5.7", "2.5.007"},     {"2.5.10", "2.5.010"},  {"2.5.100", "2.5.100"},
                 {"2.5.1234", "2.5.1234"}, {"2.5.7.9", "2.5.007"}, {" 2. +5 .7\r", "2.5.007"}};
    for (const auto& c : cases) {
        EXPECT_EQ(ToVersionString(Version(c.text)), c.written);
        EXPECT_TRUE(IsExactly(Version(c.written), Version(c.text)));
    }
}

TEST(ApplicationVersionTest, ATextThatIsNoVersionIsLogged) {
    for (const char* text : {"", "2.5", "a.5.7", "2..5.7", "99999999999.0.0"}) {
        platform::LogRecorder logged;
        EXPECT_FALSE(ParseApplicationVersion(text)) << text;
        EXPECT_EQ(logged.Count("Caught parse exception parsing application version"), 1);
    }
}

TEST(ApplicationVersionTest, Order) {
    EXPECT_TRUE(IsAtleast(Version("2.5.7"), Version("2.5.7")));
    EXPECT_FALSE(IsAfter(Version("2.5.7"), Version("2.5.7")));
    EXPECT_TRUE(IsAfter(Version("2.6.0"), Version("2.5.99")));
    EXPECT_TRUE(IsAtleast(Version("3.0.0"), "2.99.99"));
    EXPECT_FALSE(IsAtleast(Version("2.5.6"), "2.5.7"));
    EXPECT_TRUE(IsAtleast(Version("0.0.0"), "no version"));
}

} // namespace game
