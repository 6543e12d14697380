#include "lobby/home/HomePrompts.h"

#include "ads/planner/Pace.h"
#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "game/GameTest.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/dialogs/AlertDialog.h"

namespace client {

namespace {

struct MadeUpPrompts : platform::Object {
    platform::Task<bool> Fail() {
        throw std::runtime_error("no such style");
        co_return true;
    }
    platform::Task<bool> Invite() {
        if (!std::exchange(isInvited, false)) co_return false;
        co_await AlertDialog::Display("Come", "and play");
        co_return true;
    }
    platform::Task<bool> RecordArrival(HomeArrival arrival) {
        asked.push_back(arrival);
        co_return true;
    }

    bool isInvited = false;
    std::vector<HomeArrival> asked;
};

} // namespace

class HomePromptsTest : public RunningGameTest {
protected:
    HomePromptsTest() {
        HomeEntries& home = HomeEntries::Get();
        const_cast<std::map<HomePrompt, HomePrompter>&>(home.Prompts()).clear(); // removes the prompts of all features
        home.Prompt(HomePrompt::Season, [this](HomeArrival) { return prompts->Fail(); });
        home.Prompt(HomePrompt::CollectionEvent, [this](HomeArrival) { return prompts->Invite(); });
        home.Prompt(HomePrompt::TravelWorldIntro,
                    [this](HomeArrival arrival) { return prompts->RecordArrival(arrival); });
    }
    bool IsInvitationOpen() const { return ServiceLocator::UI->IsDialogOpen<AlertDialog>(); }

    const std::shared_ptr<MadeUpPrompts> prompts = std::make_shared<MadeUpPrompts>();
};

TEST_F(HomePromptsTest, WhomSomebodyWaitsForHearsThatFirst) {
    Tap("PlayButton");
    prompts->isInvited = true; // makes another prompt due, which usually opens before TravelWorldIntro
    HomePrompts::Get().OpenFirst(HomePrompt::TravelWorldIntro);
    RunUntilIdle();
    EXPECT_TRUE(prompts->asked.empty()) << "the player is in a match";
    PressBack();
    RunUntilIdle();
    EXPECT_EQ(prompts->asked.size(), 1u);
    EXPECT_FALSE(IsInvitationOpen()) << "only one prompt opens at a time";
}

TEST_F(HomePromptsTest, OneThingOpensAtATimeAndNothingOverABoard) {
    Tap("PlayButton");
    prompts->isInvited = true;
    HomeEntries::Get().promptIsDue();
    RunUntilIdle();
    EXPECT_FALSE(IsInvitationOpen()) << "the player is in a match";

    PressBack();
    ASSERT_TRUE(IsInvitationOpen());
    EXPECT_TRUE(prompts->asked.empty()) << "only one prompt opens at a time";
    prompts->isInvited = true;
    HomeEntries::Get().promptIsDue();
    RunUntilIdle();
    EXPECT_TRUE(prompts->isInvited) << "the next prompt must wait until this one is closed";
    Tap("AlertDialog/ButtonText");
    EXPECT_FALSE(IsInvitationOpen());

    HomeEntries::Get().promptIsDue();
    RunUntilIdle();
    ASSERT_TRUE(IsInvitationOpen());
    Tap("AlertDialog/ButtonText");
    Tap("ContinueButton");
    PressBack();
    EXPECT_FALSE(IsInvitationOpen()) << "a prompt that was shown does not open again";
    EXPECT_EQ(prompts->asked, std::vector{HomeArrival::AfterMatch});

    HomeEntries::Get().Prompt(HomePrompt::NewAccount, [](HomeArrival) -> platform::Task<bool> {
        co_await platform::Wait(std::chrono::seconds(1)); // simulates a slow answer of the service
        co_return false;
    });
    prompts->isInvited = true;
    HomeEntries::Get().promptIsDue();
    driver.Wait(platform::Seconds(.3));
    Tap("PlayButton");
    driver.Wait(platform::Seconds(2));
    EXPECT_FALSE(IsInvitationOpen()) << "no prompt may open after the player has started a match";
}

/// Tests prompts that must not open right after another dialog, such as the rating prompt or the login calendar.
class KeepingRewardTest : public HomePromptsTest, public testing::WithParamInterface<HomePrompt> {};
INSTANTIATE_TEST_SUITE_P(, KeepingRewardTest, testing::Values(HomePrompt::PendingReward, HomePrompt::EndedMatches));

TEST_P(KeepingRewardTest, FollowsNoOtherDialog) {
    const game::TestHook lessons(game::FeatureHooks::AreTutorialsOff, false);
    HomeEntries::Get().Prompt(GetParam(), [this](HomeArrival arrival) { return prompts->RecordArrival(arrival); });
    GameState::Player->record.add_pending_rewards()->set_pending_reward_reason("player_missions");
    RecordPrompt(PromptKind::Question);
    RunUntilIdle();
    for (const std::size_t times : {0, 1}) {
        HomeEntries::Get().promptIsDue();
        RunUntilIdle();
        EXPECT_EQ(prompts->asked.size(), times);
        driver.Wait(platform::Seconds(61));
    }
}

TEST_F(HomePromptsTest, WhatMeetsADialogComesAfterIt) {
    for (const bool isArrival : {true, false}) {
        SCOPED_TRACE(isArrival);
        WrapErrors(AlertDialog::Display("May we", "write to you?"));
        RunUntilIdle();
        prompts->isInvited = true;
        if (isArrival)
            HomePrompts::Get().Arrive(HomeArrival::Start);
        else
            HomeEntries::Get().promptIsDue();
        RunUntilIdle();
        EXPECT_TRUE(prompts->isInvited);
        Tap("AlertDialog/ButtonText");
        driver.Wait(platform::Seconds(1));
        ASSERT_TRUE(IsInvitationOpen());
        Tap("AlertDialog/ButtonText");
    }
}

TEST(HomePromptsOrderTest, EachArrivalHasItsOwn) {
    using enum HomePrompt;
    const auto place = [](HomeArrival arrival, HomePrompt prompt) {
        const auto order = HomePrompts::OrderFor(arrival);
        EXPECT_LE(std::ranges::count(order, prompt), 1);
        return std::ranges::find(order, prompt) - order.begin();
    };
    const auto comes = [&](HomeArrival arrival, HomePrompt prompt) {
        return place(arrival, prompt) < std::ssize(HomePrompts::OrderFor(arrival));
    };
    using enum HomeArrival;
    EXPECT_LT(place(Start, Invitation), place(Start, Lesson));
    EXPECT_GT(place(Return, Invitation), place(Return, PendingReward));
    EXPECT_LT(place(Start, PendingReward), place(Start, BrainChallengeReward));
    EXPECT_LT(place(AfterMatch, Invitation), place(AfterMatch, Missions)) << "invitations come before missions";
    EXPECT_LT(place(AfterMatch, FeatureUnlocked), place(AfterMatch, LoginCalendar))
        << "features that the match has unlocked come before the calendar";
    for (const HomeArrival arrival : {Start, Return, AfterMatch}) {
        EXPECT_GT(place(arrival, MessageOfTheDay), place(arrival, Planner));
        EXPECT_GT(place(arrival, MessageOfTheDay), place(arrival, Season));
    }
    const struct {
        HomePrompt prompt;
        bool start, back, afterMatch;
    } cases[] = {{PiggyBank, true, false, false},           {DuelJourney, true, false, false},
                 {WeekendTourneyReward, true, false, true}, {Reminder, true, false, false},
                 {BoardSize, false, false, true},           {MessageOfTheDay, true, true, true}};
    for (const auto& c : cases)
        EXPECT_EQ(std::tuple(comes(Start, c.prompt), comes(Return, c.prompt), comes(AfterMatch, c.prompt)),
                  std::tuple(c.start, c.back, c.afterMatch))
            << int(c.prompt);
}

TEST_F(RunningGameTest, TheOfferOpensByItselfOnceInHalfADayAndNotForNewcomers) {
    const auto isOffered = [] { return ServiceLocator::UI->IsDialogOpen<ProgressiveIAPDialog>(); };
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(std::chrono::hours(24));
    EXPECT_FALSE(isOffered());
    WrapErrors(Enqueue(game::CreateSetCounterCommand("MatchesStarted", 4)));
    // Marks the tile shop as announced, because its announcement would open first.
    WrapErrors(Enqueue(game::CreateSetFlagCommand("shop_tiles_new_feature", 1)));
    for (int start = 0; start < 3 && !isOffered(); ++start) { // other prompts may open first
        engine->Pause();                                      // saves the game
        Start();
    }
    EXPECT_TRUE(isOffered());
    engine->Pause();
    Start();
    EXPECT_FALSE(isOffered());
}

} // namespace client
