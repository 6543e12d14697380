#include "progression/achievements_page/AchievementsPage.h"
#include "app/util/Lists.h"
#include "economy/level_up/LevelUpDialog.h"
#include "game/GameTest.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/TurnProgress.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/FlyUpAchievementRewards.h"
#include "progression/achievements/GoalDestinations.h"
#include "progression/achievements/GoalStates.h"
#include "progression/achievements_page/AchievementNotices.h"
#include "progression/daily_goals/AchievementUIDaily.h"
#include "progression/missions/PlayerMissions.h"
#include "progression/trophy_room/TrophyRoom.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

using namespace std::chrono_literals;
namespace KnownETs = game::KnownETs;

class AchievementsPageTest : public RunningGameTest {
protected:
    /// Prepares a player who has unlocked achievements and seen the tutorial.
    void UnlockAchievements() {
        (*GameState::Player->record.mutable_flags())["has_seen_achievements_tutorial"] = 1;
        UnlockByTurns(36);
        driver.Wait(platform::Seconds(1));
        RunUntilIdle();
    }
    static const game::EntityTemplate& FindGoal(std::string_view name) {
        return *GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
    }
    static game::GoalTrack Track(std::string_view name) {
        return game::TrackOf(*GameState::Player, FindGoal(name), GameTime::Now());
    }
    void PlayTurn(int letters) {
        WrapErrors(ScoreGoals(game::SubmitTurn, {{game::CorrectLetters, letters}, {game::CompletedWords, 1}}));
        RunUntilIdle();
    }
    static int Experience() {
        return game::GetResourceValue(*GameState::Player, KnownETs::ResourceXp, GameTime::Now());
    }
};

TEST_F(AchievementsPageTest, ThePagePaysAReachedGoalOnce) {
    EXPECT_FALSE(Feature::IsUnlocked(KnownETs::FeatureAchievements));
    UnlockAchievements();
    EXPECT_TRUE(Feature::IsUnlocked(KnownETs::FeatureAchievements));
    PlayTurn(26);
    EXPECT_TRUE(Track("e_achievement_letters_placed").HasReward());
    HomeEntries::Get().tabRequested("ACHIEVEMENTS", "test");
    RunUntilIdle();
    const int coinsBefore = CoinsHeld();
    Tap("Claim");
    EXPECT_EQ(CoinsHeld(), coinsBefore + 2);
    EXPECT_EQ(Track("e_achievement_letters_placed").ClaimedTiers, 1);
    EXPECT_EQ(CountNewTrophies(), 1);
    ShowMyTrophyRoom();
    RunUntilIdle();
    EXPECT_EQ(CountNewTrophies(), 0) << "trophies are no longer new once the trophy room has shown them";
}

TEST_F(AchievementsPageTest, OnlyOneRewardIsClaimedAtATime) {
    UnlockAchievements();
    const std::vector<std::string> reached{"e_achievement_letters_placed", "e_achievement_words_completed"};
    std::vector<game::PlayerCommand> commands;
    for (const std::string& goal : reached)
        commands.push_back(
            game::CreateScoreAchievementCommand(FindGoal(goal).entity_template_id(), Track(goal).TierPoints.front()));
    WrapErrors(EnqueueTogether(std::move(commands)));
    HomeEntries::Get().tabRequested("ACHIEVEMENTS", "test");
    RunUntilIdle();
    const auto countPaid = [&] {
        return std::ranges::count_if(reached, [](const std::string& goal) { return Track(goal).ClaimedTiers == 1; });
    };
    for (int tap = 0; tap < 2; ++tap) {
        driver.Tap("Claim"); // the second tap hits the next goal, which has moved to the same place
        driver.Wait(platform::Seconds(.6));
    }
    EXPECT_EQ(countPaid(), 1) << "the second tap claims nothing during the reward animation";
    RunUntilIdle();
    Tap("Claim");
    EXPECT_EQ(countPaid(), 2);
}

TEST_F(AchievementsPageTest, EachReachedTierIsAnnouncedOnce) {
    UnlockAchievements();
    // The first tier is still unclaimed when the second one is reached.
    for (const auto& [letters, description] :
         {std::pair(26, "Place 25 right letters"), {500, "Place 500 right letters"}}) {
        const auto isNotificationDue = [&] {
            return Contains(GetAchievementNotifications(), &FindGoal("e_achievement_letters_placed"));
        };
        PlayTurn(letters);
        EXPECT_TRUE(isNotificationDue());
        WrapErrors(AchievementsNotification::Display());
        EXPECT_EQ(Read("AchievementsNotification/notifDescext"), description);
        RunUntilIdle();
        EXPECT_FALSE(isNotificationDue());
    }
}

TEST_F(AchievementsPageTest, AMatchAnnouncesOnlyGoalsReachedInIt) {
    UnlockAchievements();
    PlayTurn(26);
    HomeEntries::Get().returnedHome();
    const auto isShown = [&] {
        MatchHooks::TurnShown(Match());
        driver.Wait(platform::Seconds(.5));
        return driver.IsShown("AchievementsNotification");
    };
    EXPECT_FALSE(isShown());
    WrapErrors(Enqueue(
        game::CreateScoreAchievementCommand(FindGoal("e_achievement_words_completed").entity_template_id(), 500)));
    EXPECT_TRUE(isShown());
}

TEST_F(AchievementsPageTest, PlayersWhoKnowAchievementsAreNotToldThatTheyAreNew) {
    UnlockAchievements();
    CloseOpenDialogs();
    game::Player& player = GameState::Player->record;
    *player.mutable_install_date() = game::ToTimestamp(GameTime::Now() - 9 * 24h);
    for (const bool knowsAchievements : {false, true}) {
        if (knowsAchievements) PlayTurn(26);
        player.mutable_flags()->erase("achievements_new_prompt");
        WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::Achievements)(HomeArrival::Start));
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("HowToPlayDialog"), !knowsAchievements);
        CloseOpenDialogs();
    }
}

TEST_F(AchievementsPageTest, BannersWithATitleAppearOneAfterTheOther) {
    for (const char* title : {"From us", "From your goals"})
        WrapErrors(FlyUpAchievementRewards::Play({}, false, title));
    for (const char* title : {"From us", "From your goals"}) {
        EXPECT_EQ(Read("FlyUpAchievementRewards/header"), title);
        driver.Wait(platform::Seconds(2.1));
    }
    EXPECT_FALSE(driver.IsShown("FlyUpAchievementRewards"));
}

TEST_F(AchievementsPageTest, ARowShowsItsTiersIfTheContentSaysSo) {
    UnlockAchievements();
    PlayTurn(26);
    auto& goal = const_cast<game::EntityTemplate&>(FindGoal("e_achievement_letters_placed"));
    auto* row = ServiceLocator::UI->AddRawToDialogCanvas("UI/Looks/AchievementRow")->Get<AchievementUI>();
    for (const bool areStepsShown : {true, false}) {
        goal.mutable_components()->mutable_achievement()->mutable_presentation()->set_display_completed_tiers(
            areStepsShown);
        row->Setup(goal);
        EXPECT_EQ(row->node->Find("tierProgress")->IsActiveInTree(), areStepsShown);
        EXPECT_EQ(row->node->Find("goalBar")->IsActiveInTree(), !areStepsShown);
    }
    const auto steps = row->node->Find("tierProgress")->GetAllBelow<CarouselDot>();
    const int tierCount = int(Track("e_achievement_letters_placed").TierPoints.size());
    EXPECT_EQ(std::ranges::count_if(steps, [](auto* step) { return step->node->IsActive(); }), tierCount);
    game::EnsureGoalState(*GameState::Player, goal.entity_template_id(), GameTime::Now()).set_tier_index(tierCount);
    EXPECT_NO_THROW(row->Setup(goal)) << "a goal whose tiers are all claimed can be shown";
}

TEST_F(AchievementsPageTest, ARowShowsTheRewardOfOneClaim) {
    UnlockAchievements();
    PlayTurn(500);
    ASSERT_GT(Track("e_achievement_letters_placed").ReachedTiers, 1);
    auto* row = ServiceLocator::UI->AddRawToDialogCanvas("UI/Looks/AchievementRow")->Get<AchievementUI>();
    row->Setup(FindGoal("e_achievement_letters_placed"));
    const std::string shownQuantity =
        row->node->Find("rewardItems")->Find("Quantity")->Get<platform::Text>()->GetText();
    const int coinsBefore = CoinsHeld();
    WrapErrors(ClaimNextTier(row->Etid()));
    RunUntilIdle();
    EXPECT_TRUE(shownQuantity.ends_with(std::to_string(CoinsHeld() - coinsBefore))) << shownQuantity;
    EXPECT_EQ(Track("e_achievement_letters_placed").ClaimedTiers, 1);
    UnlockByTurns(100);
    GameState::Player->record.mutable_flags()->insert({"has_seen_wordly_tutorial", 1});
    for (const auto& [goal, destination] : {std::pair("e_achievement_solo_games", "SoloMetaView"),
                                            {"e_achievement_word_of_the_day", "EnterKey"},
                                            {"e_achievement_match_wins", "StartGameBtn"}}) {
        row->Setup(FindGoal(goal)); // without a reward to claim, the row has the button that opens a screen
        Tap("DialogCanvas/actionButton");
        EXPECT_TRUE(driver.IsShown(destination)) << goal;
        PressBack();
    }
}

TEST_F(AchievementsPageTest, ClaimableGoalsAreSortedFirst) {
    UnlockAchievements();
    PlayTurn(26);
    auto& completedGoal = game::EnsureGoalState(
        *GameState::Player, FindGoal("e_achievement_solo_games").entity_template_id(), GameTime::Now());
    completedGoal.set_tier_index(4);
    completedGoal.set_last_claimed_tier_index(3);
    completedGoal.set_next_claimable_tier_index(3);
    for (const auto sort :
         {AchievementSort::NearestToCompletion, AchievementSort::Milestone, AchievementSort::HighestXpReward}) {
        auto goals = ServiceLocator::Achievements->GetActiveNormalAchievements();
        SortAchievements(goals, sort);
        EXPECT_EQ(goals.front(), &FindGoal("e_achievement_letters_placed"));
        EXPECT_EQ(goals.back(), &FindGoal("e_achievement_solo_games"));
        EXPECT_FALSE(Contains(goals, &FindGoal("e_achievement_connect_to_facebook")))
            << "hidden, since no service can connect the account";
        const auto track = [](const auto* goal) { return game::TrackOf(*GameState::Player, *goal, GameTime::Now()); };
        if (sort == AchievementSort::NearestToCompletion)
            EXPECT_TRUE(std::ranges::is_sorted(
                goals | std::views::drop(1) | std::views::take(goals.size() - 2), {},
                [&](auto* goal) { return track(goal).CurrentTierPoints() - track(goal).Points; }));
    }
}

TEST_F(AchievementsPageTest, EachDayBringsAnotherGoal) {
    UnlockAchievements();
    const auto getDailyGoals = [] { return game::ActiveGoalsIn(*GameState::Player, KnownETs::AchievementGroupDaily); };
    std::vector<int> previousGoals; // stores ids, since a restart of the game reloads the content records
    for (int day = 0; day < 5; ++day) {
        ASSERT_EQ(getDailyGoals().size(), 1u);
        const int today = getDailyGoals().front()->entity_template_id();
        EXPECT_EQ(std::ranges::count(previousGoals, today), 0) << "a recent daily goal does not come up again";
        previousGoals.push_back(today);
        EXPECT_TRUE(Contains(game::GetOpenGoals(*GameState::Player), getDailyGoals().front()))
            << "the daily goal is open, so that turns count for it";
        EXPECT_EQ(game::TrackOf(*GameState::Player, *getDailyGoals().front(), GameTime::Now()).Points, 0);
        WrapErrors(Enqueue(game::CreateScoreAchievementCommand(today, 2)));
        ComeBackAfter(24h);
        driver.Wait(platform::Seconds(1));
        RunUntilIdle();
    }
    HomeEntries::Get().tabRequested("ACHIEVEMENTS", "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("AchievementsPage/dayState")) << "the daily goal is shown next to the season";
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(getDailyGoals().front()->entity_template_id(), 1000)));
    ServiceLocator::UI->AddHUDElement("UI/Carousel/DailyAchievementCarouselItem")->Get<AchievementUIDaily>()->Setup();
    CloseOpenDialogs();
    Tap("HUDCanvas/Claim");
    EXPECT_EQ(game::TrackOf(*GameState::Player, *getDailyGoals().front(), GameTime::Now()).ClaimedTiers, 1);
}

TEST_F(AchievementsPageTest, MissionsPayAutomaticallyAndDisappear) {
    UnlockAchievements();
    EXPECT_EQ(GetPlayerMissions().size(), 4u);
    EXPECT_TRUE(HomeEntries::Get().FindVisible(HomeCard::Missions));
    EXPECT_TRUE(HomeEntries::Get().FindVisible(MatchListRow::Missions));
    const int coins = CoinsHeld(), experience = Experience();
    WrapErrors(
        ScoreGoals(game::SubmitTurn, {{game::CorrectLetters, 99}, {game::CompletedWords, 99}, {game::BounsTiles, 99}}));
    RunUntilIdle();
    ServiceLocator::Achievements = std::make_shared<AchievementsManager>(); // simulates a start of the game
    ServiceLocator::Achievements->Init();
    WrapErrors(ServiceLocator::Achievements->OnSessionStart(false));
    RunUntilIdle();
    EXPECT_EQ(GetPlayerMissions().size(), 4u);
    EXPECT_EQ(Experience(), experience + 30);
    WrapErrors(ScoreGoals(game::CompleteMatch, {{game::MatchOutcome, "lost"}}));
    RunUntilIdle();
    EXPECT_TRUE(GetPlayerMissions().empty());
    for (int i = 0; i < 3; ++i) {
        if (driver.IsShown("take")) Tap("take");
        ComeBackAfter(1min);
    }
    EXPECT_GE(CoinsHeld(), coins + 20);
    EXPECT_EQ(GameState::Player->record.counters().at("pr_claim_player_missions"), 1);
    Start();
    EXPECT_TRUE(GetPlayerMissions().empty());
}

TEST_F(AchievementsPageTest, AMissionsProgressBarOpensTheDialog) {
    UnlockAchievements();
    WrapErrors(ScoreGoals(game::SubmitTurn, {{game::CompletedWords, 3}}));
    const auto bars = TurnProgressBars::Of(TurnSummary());
    const auto bar = std::ranges::find(bars, "Mission: Complete 5 words", &TurnProgress::Text);
    ASSERT_NE(bar, bars.end());
    bar->Open();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("PlayerMissionsDialog"));
}

TEST_F(AchievementsPageTest, MissionsAreAnnouncedOnceUnlessSeen) {
    UnlockAchievements();
    CloseOpenDialogs();
    game::Player& player = GameState::Player->record;
    player.mutable_ftue_unlocking_features_state()->mutable_new_dialog_seen_count_by_feature_etid()->erase(
        KnownETs::FeaturePlayerMissions);
    const game::Player newcomer = player;
    for (const bool hasOpenedMissions : {false, true}) {
        SCOPED_TRACE(hasOpenedMissions);
        player = newcomer;
        if (hasOpenedMissions) HomeEntries::Get().OpenFeature(KnownETs::FeaturePlayerMissions, "test");
        RunUntilIdle();
        CloseOpenDialogs();
        for (const bool isIntroExpected : {!hasOpenedMissions, false}) {
            HomeEntries::Get().promptBecameDue();
            RunUntilIdle();
            EXPECT_EQ(driver.IsShown("PlayerMissionsDialog/play"), isIntroExpected);
            CloseOpenDialogs();
        }
    }
}

/// Tests that each goal leads to a known screen or to none, and that each of its tiers needs more points than the one
/// before.
TEST_F(AchievementsPageTest, GoalsOfTheContentAreValid) {
    for (const auto* goal : GameState::Player->Templates().GetEntityTemplatesByTag(game::Achievement)) {
        SCOPED_TRACE(GameState::Player->Templates().GetEntityTemplateName(goal->entity_template_id()));
        const auto& content = goal->components().achievement();
        EXPECT_TRUE(content.presentation().click_action().empty() ||
                    IsGoalDestination(content.presentation().click_action()));
        const auto track = game::TrackOf(*GameState::Player, *goal, GameTime::Now());
        EXPECT_EQ(int(track.TierPoints.size()), content.tiers_size());
        EXPECT_GT(track.TierPoints.at(0), 0);
        EXPECT_TRUE(std::ranges::is_sorted(track.TierPoints, std::less_equal()))
            << "each tier requires more points than the one before";
    }
}

TEST_F(AchievementsPageTest, ABotsTrophiesAreAlwaysTheSame) {
    UnlockAchievements();
    PlayerProfile bot;
    bot.IsBot = true;
    for (bot.PlayerId = 5; bot.PlayerId < 25; ++bot.PlayerId) {
        const auto firstResult = TrophiesOf(bot), secondResult = TrophiesOf(bot);
        EXPECT_GE(firstResult.DailyGoals, 0);
        EXPECT_EQ(firstResult.DailyGoals, secondResult.DailyGoals);
        for (std::size_t i = 0; i < firstResult.Trophies.size(); ++i)
            EXPECT_EQ(firstResult.Trophies[i].Tier, secondResult.Trophies[i].Tier);
    }
    PlayerProfile friendProfile;
    friendProfile.PlayerId = 99;
    friendProfile.AchievementTiers = {{std::to_string(FindGoal("e_achievement_match_wins").entity_template_id()), 700}};
    for (const auto& trophy : TrophiesOf(friendProfile).Trophies) EXPECT_LE(trophy.Tier, 5);
}

} // namespace client
