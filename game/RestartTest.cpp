// What a restart of the game leaves behind: nothing.
#include "game/GameTest.h"

#include "app/Restart.h"
#include "services/TestService.h"
#include "ui/PlayerIcons.h"

namespace client {

class RestartTest : protected TestService, public GameTest {};

TEST_F(RestartTest, NothingOfASessionOutlivesIt) {
    using Services = ServiceLocator;
    Start();
    const std::pair<const char*, std::weak_ptr<const void>> all[] = {
        {"player", GameState::Player},
        {"simulation", Services::SimulationManager},
        {"requests", Services::Requests},
        {"accounts", Services::UserAccountManager},
        {"storage", Services::StorageManager},
        {"social", Services::Social},
        {"pictures", PictureService::Current},
        {"matches", Services::Matches},
        {"teams", Services::Teams},
        {"leagues", Services::Leagues},
        {"events", Services::Events},
        {"achievements", Services::Achievements},
        {"season", Services::RewardPass},
        {"offers", Services::LTO},
        {"screens", Services::UI},
    };
    for (const auto& [name, service] : all) EXPECT_FALSE(service.expired()) << name;
    RestartGame();
    for (int frame = 0; frame < 2; ++frame) engine->Step(); // the second one begins anew
    for (const auto& [name, service] : all) EXPECT_TRUE(service.expired()) << name;
    ComeToRest();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
}

} // namespace client
