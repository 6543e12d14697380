#include "app/GameState.h"

#include "platform/devices/Devices.h"

#include <gtest/gtest.h>

namespace client {

using platform::Devices;

TEST(GameStateTest, RecognisesDevicesWithRestrictedAds) {
    const struct {
        const char *model, *system;
        bool isRestricted;
    } cases[] = {{"xiaomi redmi Note 8", "Android OS 13 / API-33", true},
                 {"Fern 6", "android os 9 / API-28", true},
                 {"Fern 6", "Android OS 10 / API-29", false}};
    for (const auto& c : cases) {
        Devices::Use({}).bridge.Script("DeviceHost.Facts", {.answer = {{"model", c.model}, {"system", c.system}}});
        EXPECT_EQ(GameState::IsAdRestrictedDevice(), c.isRestricted) << c.model << ", " << c.system;
        EXPECT_FALSE(GameState::ShouldAdRestrictDevice()) << "without the experiment, no device is restricted";
    }
    Devices::Use({});
}

TEST(GameStateTest, RemembersTheDifficultyChosenLast) {
    Devices::Use({});
    EXPECT_EQ(GameState::CurrentGameDifficulty(), "Easy");
    EXPECT_EQ(GameState::CurrentChallengesDifficulty(), "Hard");
    GameState::SetCurrentGameDifficulty("Medium");
    EXPECT_EQ(GameState::CurrentGameDifficulty(), "Medium");
    Devices::Use({});
}

} // namespace client
