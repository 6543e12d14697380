#include "lobby/home/LobbyScene.h"
#include "match/BoardTest.h"
#include "match/flow/MatchOver.h"
#include "match/lifecycle/OnlineTest.h"
#include "state/TestHook.h"

namespace client {

namespace {

int timesCounted = 0;

/// The device as it would be found by whoever starts it after the game was killed right now.
std::unique_ptr<TempFolder> Kill(const TempFolder& device) {
    auto copy = std::make_unique<TempFolder>();
    std::filesystem::copy(device.Path(), copy->Path(),
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    return copy;
}

} // namespace

class MatchOverTest : public BoardTest {
protected:
    MatchOverTest() : BoardTest(false) {}

    /// All letters that are missing come into the player's tray.
    void BeginLastTurn() {
        auto state = game::test::MakeBoard(3, 3, {{"cat", {0, 0}}, {"ten", {0, 2}, true}}, game::ComputerPlayer);
        for (auto& player : *state.mutable_players())
            if (player.player_id() == game::test::me) player.set_player_id(GameState::Player->record.id());
        Begin(std::move(state));
    }
    static int TimesRecorded(const std::string& id) {
        return int(std::ranges::count(GameState::Player->record.recent_matches_completed(), id));
    }
};

TEST_F(MatchOverTest, TheEndIsNotedOnceWhereverTheGameIsKilled) {
    const game::TestHook count(game::FeatureHooks::LogMatchCompleted, [](int) { ++timesCounted; });
    BeginLastTurn();
    ASSERT_GT(PlaceAll(), 0);
    timesCounted = 0;
    driver.Tap("SubmitButton");
    std::vector<std::unique_ptr<TempFolder>> kills;
    for (int moment = 0; moment < 6; ++moment) {
        kills.push_back(Kill(folder));
        driver.Wait(Seconds(moment < 3 ? .05 : 1.5));
    }
    ComeToRest();
    ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_EQ(timesCounted, 1);

    for (const auto& kill : kills) {
        SCOPED_TRACE(&kill - kills.data());
        engine.reset();
        Devices::Use({kill->Path()});
        Start();
        const game::TestHook again(game::FeatureHooks::LogMatchCompleted, [](int) { ++timesCounted; });
        const bool wasNoted = TimesRecorded(matchId) > 0;
        timesCounted = 0;
        for (int look = 0; look < 2; ++look) { // whoever looks again is not paid again
            Open();
            EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
            EXPECT_EQ(timesCounted, wasNoted ? 0 : 1);
            EXPECT_EQ(TimesRecorded(matchId), 1);
        }
    }
}

TEST_F(MatchOverTest, AWheelComesOnceAfterAMatchAndPaysItsPrize) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo,
                                [](game::RewardedVideoOffer offer) -> Task<game::WatchedVideo> {
                                    co_return game::WatchedVideo{true, co_await EnqueueTogether(offer.Reward)};
                                });
    (*GameState::Player->record.mutable_experiment_overrides())["game_finished_roulette"] = 1;
    BeginLastTurn();
    PlaceAll();
    driver.Tap("SubmitButton");
    ComeToRest();
    ASSERT_TRUE(driver.IsShown("GameFinishedPrizeWheelDialog"));
    const int before = CoinsHeld();
    driver.Tap("spinButton");
    driver.Wait(Seconds(.2));
    EXPECT_EQ(CoinsHeld(), before + 2) << "the first prize, before the wheel has stopped";
    ComeToRest();
    for (int i = 0; i < 3 && !driver.IsShown("GameOverOverlay"); ++i) PressBack(); // the celebration
    ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
    Open();
    EXPECT_FALSE(driver.IsShown("GameFinishedPrizeWheelDialog"));
}

/// Against somebody at the service.
class OnlineMatchOverTest : public OnlineTest {
protected:
    OnlineMatchOverTest() { Start(); }
};

TEST_F(OnlineMatchOverTest, ALostStreakIsOfferedBack) {
    OnlinePlayer& other = SignIn();
    const std::int64_t me = ServiceLocator::Social->Me().PlayerId;
    const auto begun =
        Await<CreateMatchResult>(other.matches->Starter().CreateCustomMatch(me, "test", {.difficulty = "Easy"}));
    const std::string id = begun->MatchState.UniqueId;
    Random random(3);
    const auto play = [&](GameMatchManager& matches) {
        const Match match = *matches.Service().Find(id);
        const auto state = PlayTurn(match, *Await(matches.Boards().FetchMatchState(match)), random);
        EXPECT_TRUE(Await<PassTurnResult>(matches.Turns().PassTurn(match, state, {})).WasSuccessful);
    };
    play(*other.matches);
    Await(ServiceLocator::Social->Matches->RefreshMatches(true));
    play(*ServiceLocator::Matches);
    Await(other.social->Matches->RefreshMatches(false));
    play(*other.matches);
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));

    (*GameState::Player->record.mutable_player_stats())["Easy"].set_cur_win_streak(4);
    EXPECT_TRUE(Await<bool>(ServiceLocator::Matches->Turns().ConcedeMatch(*ServiceLocator::Matches->Service().Find(id))));
    ServiceLocator::Matches->OnMatchWanted(id);
    ComeToRest();
    ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
    driver.Tap("GameOverOverlay/closeButton");
    ComeToRest();
    ASSERT_TRUE(driver.IsShown("KeepStreakDialog"));
    PressBack();
    EXPECT_EQ(GameState::Player->record.player_stats().at("Easy").games_played(), 1);
    driver.Tap("result");
    ComeToRest();
    driver.Tap("GameOverOverlay/closeButton");
    ComeToRest();
    EXPECT_FALSE(driver.IsShown("KeepStreakDialog")) << "asked once";
    EXPECT_EQ(GameState::Player->record.player_stats().at("Easy").games_played(), 1);
}

} // namespace client
