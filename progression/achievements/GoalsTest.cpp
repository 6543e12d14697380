#include "progression/achievements/Goals.h"

#include "app/Restart.h"
#include "content/KnownETs.h"
#include "match/board/TurnProgressBar.h"
#include "match/BoardTest.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/GoalGroups.h"
#include "state/ET.h"
#include "state/PlayerNames.h"
#include "state/PuzzleDates.h"
#include "ui/TextsThatDoNotFit.h"

namespace client {

using namespace std::chrono_literals;

/// Lets the player earn points for all achievements, even for locked ones.
struct OpenAchievements {
    OpenAchievements() {
        game::AddOpenGoals("test", [](const game::LivePlayer& player) {
            return player.Templates().GetEntityTemplatesByTag(game::Achievement);
        });
    }
    ~OpenAchievements() {
        game::AddOpenGoals("test", [](const game::LivePlayer&) { return game::OpenGoals(); });
    }
};

static const game::EntityTemplate& FindGoal(std::string_view name) {
    return *GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
}
static int PointsOf(std::string_view name) {
    return game::TrackOf(*GameState::Player, FindGoal(name), GameTime::Now()).Points;
}

class GoalsTest : public RunningGameTest {
    OpenAchievements openAchievements;
};

TEST_F(GoalsTest, ATurnScoresAllItsGoalsAtOnce) {
    const auto scoring =
        ScoreGoals(game::SubmitTurn, {{game::CorrectLetters, 5}, {game::CompletedWords, 3}, {game::BounsTiles, 4}});
    EXPECT_EQ(PointsOf("e_achievement_letters_placed"), 5);
    EXPECT_EQ(PointsOf("e_achievement_words_completed"), 3);
    EXPECT_EQ(PointsOf("e_achievement_bonus_tiles"), 4);
}

struct ClaimingScreen : platform::Object {
    void OnScored(const game::AchievementScoredModelEvent& event) { WrapErrors(Claim(event.entity_template_id())); }
    platform::DetachedTask<void> Claim(int etid) {
        for (const auto& grant : co_await ClaimReachedTiers({etid}))
            if (grant.grant_subject_id() == game::KnownETs::Coins) coins += grant.grant_amount();
    }
    int coins = 0; // coins from the rewards that this screen has claimed
};

TEST_F(GoalsTest, ARewardIsPaidOnceEvenIfSeveralScreensClaimIt) {
    const game::EntityTemplate& goal = FindGoal("e_achievement_bonus_tiles");
    const auto now = GameTime::Now();
    int owed = 0;
    for (int tier : {0, 1})
        for (const auto& grant : game::TierGoalOf(*GameState::Player, goal, tier, now)->rewards())
            if (grant.grant_subject_id() == game::KnownETs::Coins) owed += grant.grant_amount();
    std::vector<std::shared_ptr<ClaimingScreen>> screens;
    for (int i = 0; i < 3; ++i) {
        screens.push_back(std::make_shared<ClaimingScreen>());
        GameState::Player->events.On(*screens.back(), &ClaimingScreen::OnScored);
    }
    const int coinsBefore = CoinsHeld();
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(
        goal.entity_template_id(), game::TrackOf(*GameState::Player, goal, now).TierPoints.at(1))));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + owed);
    EXPECT_EQ(screens[0]->coins + screens[1]->coins + screens[2]->coins, owed);
}

TEST_F(GoalsTest, ADailyGoalFromAWrongClockIsReplaced) {
    UnlockByTurns(36);
    {
        const platform::TestTimeZone home("Asia/Tokyo");
        const auto manager = std::make_shared<AchievementsManager>();
        manager->Init();
        const auto* daily = manager->FindOpenGroup(game::KnownETs::AchievementGroupDaily);
        ASSERT_TRUE(daily);
        const auto next = platform::ToLocalTime(manager->GetNextGoalsTime(*daily));
        EXPECT_EQ(next, platform::GetStartOfDay(next)) << "the day begins at local midnight";
    }
    ComeBackAfter(1s);
    auto& groups = *GameState::Player->record.mutable_achievement_group_states();
    const int daily = game::KnownETs::AchievementGroupDaily;
    ASSERT_TRUE(groups.contains(daily));
    *groups[daily].mutable_refresh_timestamp() = game::ToTimestamp(GameTime::Now() + std::chrono::days(400));
    ComeBackAfter(1min);
    EXPECT_LE(game::ToTime(groups[daily].refresh_timestamp()), GameTime::Now() + std::chrono::days(1));
}

TEST_F(GoalsTest, ADailyGoalEndsAtMidnightWhenDaylightSavingTimeChanges) {
    const platform::TestTimeZone home("Pacific/Auckland");
    UnlockByTurns(36);
    for (const auto date : {std::chrono::year(2027) / 4 / 4, std::chrono::year(2027) / 9 / 26}) {
        const auto night = platform::FromLocalTime(platform::StartOf(std::chrono::sys_days(date)) + 30min);
        ComeBackAfter(night - GameTime::Now()); // shortly before the change
        const auto& groups = GameState::Player->record.achievement_group_states();
        const auto end = game::ToTime(groups.at(game::KnownETs::AchievementGroupDaily).refresh_timestamp());
        EXPECT_EQ(end, game::NextLocalMidnight(night) + 1s);
    }
}

TEST_F(GoalsTest, AnUnclaimedDailyGoalIsPaidWhenTheNextBegins) {
    UnlockByTurns(36);
    ComeBackAfter(1s);
    const auto goals = game::ActiveGoalsIn(*GameState::Player, game::KnownETs::AchievementGroupDaily);
    ASSERT_EQ(goals.size(), 1u);
    EXPECT_FALSE(Contains(ServiceLocator::Achievements->GetActiveNormalAchievements(), goals[0]))
        << "a daily goal is not listed among the permanent goals";
    const int etid = goals[0]->entity_template_id();
    const auto track = game::TrackOf(*GameState::Player, *goals[0], GameTime::Now());
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(etid, track.TierPoints.back() - track.Points)));
    RunUntilIdle();
    engine->Pause();
    engine->Resume(std::chrono::hours(24));
    bool isShown = false;
    for (int frame = 0; frame < 1000 && !isShown; ++frame, engine->Step()) {
        isShown = driver.IsShown("FlyUpAchievementRewards");
        // Closes dialogs that would delay the banner.
        if (ServiceLocator::UI->IsDialogOpen()) ServiceLocator::UI->OnEscapePressed();
    }
    EXPECT_TRUE(isShown);
    constexpr int daily = game::KnownETs::AchievementGroupDaily;
    EXPECT_EQ(game::GetCounterValue(*GameState::Player, fmt::format("{}_completed", daily)), 1);

    for (const auto& reactivation :
         {game::CreateActivateAchievementGroupCommand(daily, {etid}, GameTime::Now() + std::chrono::days(2)),
          game::CreateReplaceAchievementsInGroupCommand(daily, {etid}, {etid})}) {
        WrapErrors(Enqueue(reactivation));
        const auto restartedTrack = game::TrackOf(*GameState::Player, *ET::Get(etid), GameTime::Now());
        EXPECT_EQ(restartedTrack.Points + restartedTrack.ClaimedTiers, 0)
            << "a goal that comes up again starts without progress";
        WrapErrors(Enqueue(game::CreateScoreAchievementCommand(etid, 1)));
    }
    const auto groups = game::FindGoalGroups(GameState::Player->Templates());
    const auto& group = *std::ranges::find(groups, daily, &game::GoalGroup::Etid);
    // Another goal of the group, which is not active.
    const auto* inactiveGoal = group.Members[group.Members[0]->entity_template_id() == etid];
    EXPECT_EQ(game::DrawGoals(*GameState::Player, group, 9, [&](const auto& goal) { return &goal == inactiveGoal; }),
              std::vector{inactiveGoal->entity_template_id()});
}

TEST_F(GoalsTest, AGoalThatCountsDaysCountsEachDayOnce) {
    UnlockByTurns(36);
    ComeBackAfter(1s);
    const auto tomorrow = GameTime::Now() + 24h;
    // Both goals are drawn for the same period, so the second draw is ignored.
    for (const char* drawn : {"e_achievement_rp_w02", "e_achievement_rp_w07"})
        WrapErrors(Enqueue(game::CreateActivateAchievementGroupCommand(
            game::KnownETs::AchievementGroupDaily, {FindGoal(drawn).entity_template_id()}, tomorrow)));
    RunUntilIdle();
    EXPECT_EQ(game::ActiveGoalsIn(*GameState::Player, game::KnownETs::AchievementGroupDaily),
              game::OpenGoals{&FindGoal("e_achievement_rp_w02")});
    for (int day = 1; day <= 3; ++day) {
        RunUntilIdle();
        EXPECT_EQ(PointsOf("e_achievement_rp_w02"), day);
        // The second day begins while the game is suspended. Restarting the game on that day must not count the day
        // twice.
        if (day == 1) {
            ComeBackAfter(24h);
            RestartGame();
            continue;
        }
        engine->Step(24h); // the next day begins while the game is open
        engine->Step(61s);
    }
}

/// Runs its tests once in each language.
class GoalTextsTest : public GameTest, public testing::WithParamInterface<const char*> {};

TEST_P(GoalTextsTest, FitIntoTheProgressBars) {
    platform::Devices::Get().bridge.Script("DeviceHost.Facts", {.answer = {{"locale", GetParam()}}});
    Start();
    const std::pair<const char*, float> bars[] = {{"UI/Match/BoardProgressBar", 724},
                                                  {"UI/Match/TurnProgressBar", 1082}};
    for (const auto* goal : GameState::Player->Templates().GetEntityTemplatesByTag(game::Achievement)) {
        const auto& content = goal->components().achievement();
        // Skips goals that are not shown in these bars.
        if (!content.achievement_group_etid() && !content.is_player_mission()) continue;
        for (const auto& [layout, width] : bars) {
            platform::Node& bar = *ServiceLocator::UI->AddRawToDialogCanvas(layout);
            bar.SetSize({width, bar.Size().y});
            WrapErrors(bar.Get<TurnProgressBar>()->Play(
                {.Text = DescribeGoal(*goal), .Reward = Reward(game::ResourceGrant, game::KnownETs::Coins, 10)}));
            RunUntilIdle();
            EXPECT_EQ(TextsThatDoNotFit(bar), "") << content.presentation().description().key();
            DestroyNow(bar);
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Languages, GoalTextsTest, testing::Values("en_US", "ru_RU"));

class GoalOnTheBoardTest : public BoardTest {
    OpenAchievements openAchievements;
};

TEST_F(GoalOnTheBoardTest, ShowsTheProgressOfTheTurn) {
    TurnProgressBars::Add(TurnProgressBars::DailyGoal,
                          [](const TurnSummary&) { return ProgressOfTurn(FindGoal("e_achievement_letters_placed")); });
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    Begin(game::test::MakeBoard(2, 4, {{"cat", {0, 0}}, {"no", {1, 1}}}, game::ComputerPlayerId));
    ASSERT_EQ(PlaceAllLetters(), 5);
    driver.Tap("SubmitButton");
    std::set<std::string> shownTexts;
    for (int frame = 0; frame < 1000; ++frame, engine->Step())
        if (driver.IsShown("EventBar")) shownTexts.insert(Read("EventBar/progressBarText").substr(0, 2));
    EXPECT_EQ(shownTexts, (std::set<std::string>{"0/", "5/"}));
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, {});
}

TEST_F(GoalOnTheBoardTest, AGoalReachedByTheLastTurnIsShownWithTheResult) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    auto& flags = *GameState::Player->record.mutable_flags();
    flags["has_seen_achievements_tutorial"] = flags[game::Flag_FTUEComplete] = 1;
    Begin(game::test::MakeBoard(3, 3, {{"cat", {0, 0}}, {"ten", {0, 2}, true}}, game::ComputerPlayerId));
    ASSERT_GT(PlaceAllLetters(), 0);
    driver.Tap("SubmitButton");
    bool isShown = false;
    for (int frame = 0; frame < 2000 && !isShown; ++frame, engine->Step())
        isShown = driver.IsShown("GameOverOverlay") && driver.IsShown("notifNameText");
    EXPECT_TRUE(isShown) << "a perfect turn shows a notification";
}

/// The player has finished the tutorial but has not unlocked achievements yet. The turn in this test unlocks them.
TEST_F(BoardTest, TheTurnThatUnlocksAchievementsCountsForThem) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 4);
    Begin(game::test::MakeBoard(2, 4, {{"cat", {0, 0}}, {"no", {1, 1}}}, game::ComputerPlayerId));
    ASSERT_EQ(PlaceAllLetters(), 5);
    Tap("SubmitButton");
    EXPECT_EQ(PointsOf("e_achievement_mission_letters"), 5);
    EXPECT_EQ(PointsOf("e_achievement_perfect_turns"), 1);

    const auto mission = ProgressOfTurn(FindGoal("e_achievement_mission_letters")),
               letters = ProgressOfTurn(FindGoal("e_achievement_letters_placed"));
    ASSERT_TRUE(mission && letters);
    ASSERT_TRUE(mission->Reward);
    EXPECT_EQ(mission->Reward->grant_subject_id(), game::KnownETs::ResourceXp);
    ASSERT_TRUE(letters->Reward);
    EXPECT_EQ(letters->Reward->grant_subject_id(), game::KnownETs::Coins);
}

} // namespace client
