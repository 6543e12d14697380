#include "match/rules/WackyMode.h"

#include "platform/core/Dates.h"

#include <gtest/gtest.h>

namespace client {

TEST(WackyModeTest, ModesTakeTurnsWithEachRoundOfTheEvent) {
    constexpr std::int64_t first = 1'700'000'000, day = 86'400;
    const auto modeAt = [&](std::int64_t start, const char* modes) {
        EventInstance event{.UniqueId = 5, .StartsOn = platform::FromUnixTime(start)};
        event.Configuration = {
            {"Scope",
             {{"MetaData",
               fmt::format(R"({{"Modes": {}, "RecurBaseTime": {}, "RecurFreqSeconds": {}}})", modes, first, day)}}}};
        return WackyMode::GetEventModeId(event);
    };
    const struct {
        const char* name;
        std::int64_t start;
        const char* mode;
    } cases[] = {{"the first", first, "a"},
                 {"the next", first + day, "b"},
                 {"a little late", first + day + 600, "b"},
                 {"round again", first + 3 * day, "a"},
                 {"before the first", first - day, "c"}};
    for (const auto& c : cases) EXPECT_EQ(modeAt(c.start, R"(["a", "b", "c"])"), c.mode) << c.name;
    EXPECT_EQ(modeAt(first, "[]"), "");
}

} // namespace client
