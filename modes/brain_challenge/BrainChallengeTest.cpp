#include "economy/due_rewards/DueRewards.h"
#include "game/GameTest.h"
#include "match/lifecycle/NewMatch.h"
#include "match/rules/MatchHooks.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/brain_challenge/DailyBrainChallengeDialogs.h"
#include "modes/brain_challenge/DailyBrainChallengeManager.h"
#include "progression/session/SessionCommands.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

class BrainChallengeTest : public RunningGameTest {
protected:
    BrainChallengeTest() { UnlockByTurns(75); }
    static const game::DailyBrainChallengeState& State() {
        return GameState::Player->record.daily_brain_challenge_state();
    }
    void ShowDueDialog() {
        WrapErrors(Discard(ServiceLocator::DailyBrainChallenge->ShowDialogIfNeeded()));
        RunUntilIdle();
    }
    void PlayTurn(int seconds, bool isPractice = false) {
        TurnSummary turn;
        turn.Match.IsPractice = isPractice;
        turn.Seconds = seconds;
        MatchHooks::TurnTaken(turn);
        RunUntilIdle();
    }

    static platform::Task<bool> FailToClaim() { co_return false; }

private:
    static platform::Task<void> Discard(platform::Task<bool> task) { co_await std::move(task); }
};

TEST_F(BrainChallengeTest, SuggestsAChallengeOnceNoPrizeIsDue) {
    bool isPrizeDue = true;
    AddDueRewards(HomePrompt::Notifications, [&isPrizeDue] {
        return isPrizeDue ? std::vector<DueReward>{{"", "Your cup", {}, &FailToClaim}} : std::vector<DueReward>();
    });
    const auto visitHomeAndCheckDialog = [this] {
        WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
        RunUntilIdle();
        return ServiceLocator::UI->IsDialogOpen<DailyBrainChallengeStartDialog>();
    };
    for (int arrival = 0; arrival < 3; ++arrival) {
        EXPECT_FALSE(visitHomeAndCheckDialog());
        CloseOpenDialogs();
    }
    isPrizeDue = false;
    EXPECT_TRUE(visitHomeAndCheckDialog());
    Tap("DailyBrainChallengeStartDialog/CloseButton");
    EXPECT_FALSE(driver.IsShown("DailyBrainChallengeStartDialog"));
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureDailyBrainChallenge, "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("DailyBrainChallengeStartDialog/start"))
        << "the player can still start the challenge later";
}

TEST_F(BrainChallengeTest, SevenCompletedDaysCompleteAChallenge) {
    ShowDueDialog();
    Tap("minutes2");
    Tap("start");
    EXPECT_EQ(State().selected_goal_minutes(), 15);
    static int matches;
    matches = 0;
    const game::TestHook play(PlayMatchNow,
                              [](std::string, std::function<bool(const Match&)>) -> platform::DetachedTask<void> {
                                  ++matches;
                                  co_return;
                              });
    Tap("go"); // taps the button in the dialog with today's goal, which opens next
    EXPECT_EQ(matches, 1) << "the button starts a match";
    platform::Node& card = *ServiceLocator::UI->AddHUDElement("UI/Carousel/DailyBrainChallengeCarouselItem");
    HomeEntries::Get().changed();
    Tap("goBrain");
    Tap("go");
    EXPECT_EQ(matches, 2) << "the card on the home screen also starts a match";
    Destroy(card);
    const auto getBalance = [](int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); };
    const int gems = getBalance(game::KnownETs::ResourceGems), experience = getBalance(game::KnownETs::ResourceXp);
    PlayTurn(500); // too short to complete the day; the seconds must not count for the next day
    WrapErrors(Enqueue(game::CreateLogDAUCommand(GameState::Player->record.dau_date() + 1)));
    RunUntilIdle();
    for (int day = 1; day <= 7; ++day) {
        SCOPED_TRACE(day);
        EXPECT_EQ(getBalance(game::KnownETs::ResourceGems), gems) << "only the last day pays a gem";
        PlayTurn(1000, true);
        PlayTurn(899);
        EXPECT_EQ(State().days_completed(), day - 1);
        PlayTurn(1);
        EXPECT_EQ(State().days_completed(), day);
        EXPECT_EQ(getBalance(game::KnownETs::ResourceXp), experience + 10 * day);
        ShowDueDialog();
        EXPECT_TRUE(driver.IsShown("DailyBrainChallengeCompletedDialog"));
        Tap("take");
        ShowDueDialog();
        EXPECT_FALSE(driver.IsShown("DailyBrainChallengeCompletedDialog")) << "the dialog appears once a day";
        for (int days = 1 + day % 2; days > 0; --days) // skips every other day, which must not reduce the progress
            WrapErrors(Enqueue(game::CreateLogDAUCommand(GameState::Player->record.dau_date() + 1)));
        RunUntilIdle();
    }
    EXPECT_EQ(State().challenges_completed(), 1);
    EXPECT_EQ(getBalance(game::KnownETs::ResourceGems), gems + 1);
    EXPECT_EQ(State().days_completed(), 0);
    EXPECT_EQ(game::CountEarlierBrainDays(*GameState::Player), 7);
    ShowDueDialog();
    EXPECT_TRUE(driver.IsShown("DailyBrainChallengeStartDialog")) << "the next challenge is offered";
    Tap("start");
    PlayTurn(9000);
    EXPECT_EQ(getBalance(game::KnownETs::ResourceGems), gems + 1) << "the next gem is paid on the seventh day";
    WrapErrors(Enqueue(game::CreateLogDAUCommand(GameState::Player->record.dau_date() + 1)));
    RunUntilIdle();
    EXPECT_EQ(State().days_completed(), 1) << "the completed day counts on the next day";
}

} // namespace client
