#include "lobby/home/HomePrompts.h"

#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "game/GameTest.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/places/Pace.h"

namespace client {

namespace {

struct TestPrompts : platform::Object {
    platform::Task<bool> Fail() {
        throw std::runtime_error("no such style");
        co_return true;
    }
    platform::Task<bool> Invite() {
        if (!std::exchange(isInvitationDue, false)) co_return false;
        co_await AlertDialog::Display("Come", "and play");
        co_return true;
    }
    platform::Task<bool> RecordArrival(HomeArrival arrival) {
        arrivals.push_back(arrival);
        co_return true;
    }

    bool isInvitationDue = false;
    std::vector<HomeArrival> arrivals;
};

} // namespace

class HomePromptsTest : public RunningGameTest {
protected:
    HomePromptsTest() {
        HomeEntries& home = HomeEntries::Get();
        const_cast<std::map<HomePrompt, HomePrompter>&>(home.Prompts()).clear(); // removes the prompts of all features
        home.AddPrompt(HomePrompt::Season, [this](HomeArrival) { return prompts->Fail(); });
        home.AddPrompt(HomePrompt::CollectionEvent, [this](HomeArrival) { return prompts->Invite(); });
        home.AddPrompt(HomePrompt::TravelWorldIntro,
                       [this](HomeArrival arrival) { return prompts->RecordArrival(arrival); });
    }
    bool IsInvitationOpen() const { return ServiceLocator::UI->IsDialogOpen<AlertDialog>(); }

    const std::shared_ptr<TestPrompts> prompts = std::make_shared<TestPrompts>();
};

TEST_F(HomePromptsTest, OpensUrgentPromptFirst) {
    Tap("PlayButton");
    prompts->isInvitationDue = true; // makes another prompt due, which usually opens before TravelWorldIntro
    HomePrompts::Get().PrioritizePrompt(HomePrompt::TravelWorldIntro);
    RunUntilIdle();
    EXPECT_TRUE(prompts->arrivals.empty()) << "the player is in a match";
    PressBack();
    RunUntilIdle();
    EXPECT_EQ(prompts->arrivals.size(), 1u);
    EXPECT_FALSE(IsInvitationOpen()) << "only one prompt opens at a time";
}

TEST_F(HomePromptsTest, OpensOnePromptAtATimeAndNoneDuringMatch) {
    Tap("PlayButton");
    prompts->isInvitationDue = true;
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_FALSE(IsInvitationOpen()) << "the player is in a match";

    PressBack();
    ASSERT_TRUE(IsInvitationOpen());
    EXPECT_TRUE(prompts->arrivals.empty()) << "only one prompt opens at a time";
    prompts->isInvitationDue = true;
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_TRUE(prompts->isInvitationDue) << "the next prompt must wait until this one is closed";
    Tap("AlertDialog/ButtonText");
    EXPECT_FALSE(IsInvitationOpen());

    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    ASSERT_TRUE(IsInvitationOpen());
    Tap("AlertDialog/ButtonText");
    Tap("ContinueButton");
    PressBack();
    EXPECT_FALSE(IsInvitationOpen()) << "a prompt that was shown does not open again";
    EXPECT_EQ(prompts->arrivals, std::vector{HomeArrival::AfterMatch});

    HomeEntries::Get().AddPrompt(HomePrompt::NewAccount, [](HomeArrival) -> platform::Task<bool> {
        co_await platform::Wait(std::chrono::seconds(1)); // simulates a slow answer of the service
        co_return false;
    });
    prompts->isInvitationDue = true;
    HomeEntries::Get().promptBecameDue();
    driver.Wait(platform::Seconds(.3));
    Tap("PlayButton");
    driver.Wait(platform::Seconds(2));
    EXPECT_FALSE(IsInvitationOpen()) << "no prompt may open after the player has started a match";
}

/// Tests the prompts that do not open within a minute after another prompt.
class DelayedPromptTest : public HomePromptsTest, public testing::WithParamInterface<HomePrompt> {};
INSTANTIATE_TEST_SUITE_P(, DelayedPromptTest, testing::Values(HomePrompt::PendingReward, HomePrompt::EndedMatches));

TEST_P(DelayedPromptTest, DoesNotOpenRightAfterAnotherPrompt) {
    const game::TestHook lessons(game::FeatureHooks::AreTutorialsAndLimitsOff, false);
    HomeEntries::Get().AddPrompt(GetParam(), [this](HomeArrival arrival) { return prompts->RecordArrival(arrival); });
    GameState::Player->record.add_pending_rewards()->set_pending_reward_reason("player_missions");
    RecordPrompt(PromptKind::Question);
    RunUntilIdle();
    for (const std::size_t expectedCount : {0, 1}) {
        HomeEntries::Get().promptBecameDue();
        RunUntilIdle();
        EXPECT_EQ(prompts->arrivals.size(), expectedCount);
        driver.Wait(platform::Seconds(61));
    }
}

TEST_F(HomePromptsTest, OpensAfterCurrentDialogIsClosed) {
    for (const bool isArrival : {true, false}) {
        SCOPED_TRACE(isArrival);
        WrapErrors(AlertDialog::Display("May we", "write to you?"));
        RunUntilIdle();
        prompts->isInvitationDue = true;
        if (isArrival)
            HomePrompts::Get().Arrive(HomeArrival::Start);
        else
            HomeEntries::Get().promptBecameDue();
        RunUntilIdle();
        EXPECT_TRUE(prompts->isInvitationDue);
        Tap("AlertDialog/ButtonText");
        driver.Wait(platform::Seconds(1));
        ASSERT_TRUE(IsInvitationOpen());
        Tap("AlertDialog/ButtonText");
    }
}

TEST(HomePromptsOrderTest, DependsOnArrival) {
    using enum HomePrompt;
    const auto positionOf = [](HomeArrival arrival, HomePrompt prompt) {
        const auto order = HomePrompts::OrderFor(arrival);
        EXPECT_LE(std::ranges::count(order, prompt), 1);
        return std::ranges::find(order, prompt) - order.begin();
    };
    const auto isIncluded = [&](HomeArrival arrival, HomePrompt prompt) {
        return positionOf(arrival, prompt) < std::ssize(HomePrompts::OrderFor(arrival));
    };
    using enum HomeArrival;
    EXPECT_LT(positionOf(Start, PendingLink), positionOf(Start, Lesson));
    EXPECT_GT(positionOf(Return, PendingLink), positionOf(Return, PendingReward));
    EXPECT_LT(positionOf(Start, PendingReward), positionOf(Start, BrainChallenge));
    EXPECT_LT(positionOf(AfterMatch, PendingLink), positionOf(AfterMatch, Missions))
        << "invitations come before missions";
    EXPECT_LT(positionOf(AfterMatch, FeatureUnlocked), positionOf(AfterMatch, LoginCalendar))
        << "features that the match has unlocked come before the calendar";
    for (const HomeArrival arrival : {Start, Return, AfterMatch}) {
        EXPECT_GT(positionOf(arrival, MessageOfTheDay), positionOf(arrival, Planner));
        EXPECT_GT(positionOf(arrival, MessageOfTheDay), positionOf(arrival, Season));
    }
    const struct {
        HomePrompt prompt;
        bool onStart, onReturn, afterMatch;
    } cases[] = {{PiggyBank, true, false, false},           {DuelJourney, true, false, false},
                 {WeekendTourneyReward, true, false, true}, {Reminder, true, false, false},
                 {BoardSize, false, false, true},           {MessageOfTheDay, true, true, true}};
    for (const auto& c : cases)
        EXPECT_EQ(
            std::tuple(isIncluded(Start, c.prompt), isIncluded(Return, c.prompt), isIncluded(AfterMatch, c.prompt)),
            std::tuple(c.onStart, c.onReturn, c.afterMatch))
            << int(c.prompt);
}

TEST_F(RunningGameTest, OfferOpensOncePerHalfDayButNotForNewPlayers) {
    const auto isOfferOpen = [] { return ServiceLocator::UI->IsDialogOpen<ProgressiveIAPDialog>(); };
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(std::chrono::hours(24));
    EXPECT_FALSE(isOfferOpen());
    WrapErrors(Enqueue(game::CreateSetCounterCommand("MatchesStarted", 4)));
    // Marks the tile shop as announced, because its announcement would open first.
    WrapErrors(Enqueue(game::CreateSetFlagCommand("shop_tiles_new_feature", 1)));
    for (int start = 0; start < 3 && !isOfferOpen(); ++start) { // other prompts may open first
        engine->Pause();                                        // saves the game
        Start();
    }
    EXPECT_TRUE(isOfferOpen());
    engine->Pause();
    Start();
    EXPECT_FALSE(isOfferOpen());
}

} // namespace client
