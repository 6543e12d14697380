#include "levels/LevelCreatorManager.h"

#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "backend/ServiceClient.h"
#include "content/KnownETs.h"
#include "content/PackedContent.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"
#include "services/TestService.h"
#include "state/LivePlayer.h"

#include <gtest/gtest.h>

namespace client {

namespace {
backend::Settings WithLevels() {
    backend::Settings settings;
    settings.levels = PackedContentFolder() / "LevelService";
    return settings;
}
} // namespace

/// Signs in a player who gets boards from the service.
class LevelCreatorManagerTest : protected TestService, public testing::Test {
protected:
    LevelCreatorManagerTest() : TestService(WithLevels()) {
        platform::Devices::Use({folder.Path()});
        account.SignIn();
        ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
        ServiceLocator::Time = std::make_shared<TimeManager>();
        templates->Add(KnownETs::FeatureServiceLevelCreator, "e_service_levels", R"({"feature": {}})");
        auto& unlocks =
            *player->record.mutable_ftue_unlocking_features_state()->mutable_logged_unlocks_by_feature_etid();
        unlocks[KnownETs::FeatureServiceLevelCreator] = true;
        GameState::Player = player;
    }

    std::optional<game::SoloQuibbletGameState> CreateSoloLevel(const std::string& difficulty) {
        auto task = creator->CreateSoloLevel(difficulty, "de-DE");
        EXPECT_TRUE(engine.RunUntilIdle(platform::Seconds(60)));
        return task.Result();
    }

    TempFolder folder;
    platform::Engine engine;
    backend::ServiceClient account{host.Address()};
    const std::shared_ptr<TestTemplates> templates = std::make_shared<TestTemplates>();
    const std::shared_ptr<game::LivePlayer> player = std::make_shared<game::LivePlayer>(templates);
    const std::shared_ptr<LevelCreatorManager> creator = std::make_shared<LevelCreatorManager>([this] {
        return ServiceCaller{.AppId = 47,
                             .GameSessionToken = account.playerToken,
                             .UserSessionToken = account.accountToken,
                             .AppVersion = "1.0.0",
                             .DeviceId = account.deviceId,
                             .DeviceLanguage = "en-US"};
    });
};

TEST_F(LevelCreatorManagerTest, TheServiceProvidesSoloCrosswords) {
    const auto board = CreateSoloLevel("Easy");
    ASSERT_TRUE(board);
    EXPECT_EQ(board->locale(), "de-DE");
    EXPECT_FALSE(board->hints().empty());
    EXPECT_EQ(RecentLevels().front(), board->level_template_id());
    EXPECT_FALSE(CreateSoloLevel("Unheard of"));
    host.Fail("LevelCreate/LevelCreator/CreateLevel", 9);
    EXPECT_FALSE(CreateSoloLevel("Easy")) << "no packed level replaces the service's level";
}

TEST_F(RunningGameTest, PackedBoardsAreNotRepeatedOnTheSameDay) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 20); // skips the first matches, which belong to the tutorial
    const auto me = GameState::Player->record.id();
    std::vector<std::string> opponentsLevels; // levels that the opponent has played recently
    for (const auto& [id, place] : ServiceLocator::LevelTemplates->KnownLevelsByDifficulty["Medium"])
        opponentsLevels.push_back(id);
    const std::string unplayedLevel = client::Pop(opponentsLevels, 0);
    const auto boardTask = ServiceLocator::LevelCreator->CreateLevel(
        {.player = me, .opponent = 8, .difficulty = "Medium"}, std::move(opponentsLevels), "en-US", false);
    RunUntilIdle();
    EXPECT_EQ(boardTask.Result()->level_id(), unplayedLevel);
    std::set<std::string> boards{unplayedLevel};
    for (int match = 0; match < 8; ++match) {
        const auto board = ServiceLocator::LevelCreator->CreatePracticeLevel(
            {.player = GameState::Player->record.id(), .difficulty = "Medium"}, "en-US", "");
        RunUntilIdle();
        EXPECT_TRUE(boards.insert(board.Result()->level_id()).second) << match;
    }
}

} // namespace client
