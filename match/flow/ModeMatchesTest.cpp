// Tests how the board handles matches of game modes, which are stored on the device.
#include "match/BoardTest.h"
#include "match/game_over/DuelJourneyEnd.h"
#include "match/game_over/GameOverOverlay.h"
#include "match/records/MatchResult.h"
#include "match/rules/DuelJourneyHooks.h"
#include "match/rules/MatchHooks.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/TestHook.h"

namespace client {

namespace {

std::optional<std::pair<bool, int>> roundEnd;
DuelJourneyStanding journey;
int journeyCalls = 0, draws = 0; // counted by the hooks that the tests install

} // namespace

class ModeMatchesTest : public BoardTest {
protected:
    void BeginMatchOfType(game::LocalMatchType type, std::int64_t eventId = 0) {
        auto state = game::test::MakeBoard(4, 4, {{"cart", {0, 0}}, {"ape", {0, 1}, true}, {"pens", {1, 1}}},
                                           game::ComputerPlayerId);
        state.set_difficulty("Easy");
        WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand({.type = type,
                                                                  .board = std::move(state),
                                                                  .id = matchId,
                                                                  .difficulty = "Easy",
                                                                  .source = "test",
                                                                  .eventId = eventId})));
        ContinueToNextTurn();
        Open();
    }
    void StartSurvivorRound(int goal) {
        roundEnd.reset();
        GameState::Player->record.mutable_survivor_mode_state()->set_letters_goal(goal);
        BeginMatchOfType(game::LocalMatchType::SurvivorMode);
    }
    void PlaceWrongly() {
        const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
        const auto wrong = std::ranges::find_if(Tiles(), [&](const auto* tile) {
            return tile->IsLetterCell() && !tile->AttachedLetter() && !tile->IsAnswer(letter->Letter());
        });
        Letters().MoveLetter(*letter, LetterPlace::On((*wrong)->Cell()));
    }
    const game::TestHook<decltype(MatchHooks::BeginSurvivorRound)> begins{MatchHooks::BeginSurvivorRound,
                                                                          []() -> Task<int> { co_return 90; }};
    const game::TestHook<decltype(MatchHooks::EndSurvivorRound)> rounds{
        MatchHooks::EndSurvivorRound, [](bool hasSurvived, int rightLetters) -> Task<void> {
            roundEnd = {hasSurvived, rightLetters};
            co_return;
        }};
};

TEST_F(ModeMatchesTest, SurvivorMustReachTheLettersGoal) {
    StartSurvivorRound(2);
    EXPECT_GT(Turn().TimeRemaining, 80) << "the round has the announced time";
    EXPECT_FALSE(driver.IsShown("BackButton")) << "a round cannot be left";
    driver.Tap("SubmitButton");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("AlertDialog"));
    EXPECT_FALSE(roundEnd) << "with too few letters, the round continues";
    PressBack();
    ASSERT_EQ(PlaceAllLetters(2), 2);
    PlaceWrongly();
    const game::TestHook noVideo(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    (*GameState::Player->record.mutable_flags())["second_chance_seen"] = 1;
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(.5));
    EXPECT_EQ(Read("HelpOfferDialog/CostLabel"), "10") << "a second chance costs more in this mode";
    ContinueToNextTurn();
    EXPECT_EQ(roundEnd, std::pair(true, 2)) << "exactly the required number of letters";
    EXPECT_TRUE(SavedMatch().save_state().history().empty()) << "no opponent takes a turn";
}

TEST_F(ModeMatchesTest, RoundEndsWithThePlacedLettersWhenTimeIsUp) {
    StartSurvivorRound(2);
    ASSERT_EQ(PlaceAllLetters(1), 1);
    PlaceWrongly();
    RunOutOfTime();
    ContinueToNextTurn();
    EXPECT_EQ(roundEnd, std::pair(false, 1)) << "only the correct letter counts";
}

TEST_F(ModeMatchesTest, EachModeShowsItsOwnAdsBetweenTurns) {
    static std::vector<std::string> adContexts;
    const game::TestHook ads(game::FeatureHooks::ShowInterstitial, [](std::string context) -> Task<bool> {
        adContexts.push_back(std::move(context));
        co_return false;
    });
    const struct {
        game::LocalMatchType type;
        std::int64_t eventId;
        std::vector<std::string> adContexts;
    } cases[] = {{game::LocalMatchType::DuelsJourney, firstJourneyId, {}},
                 {game::LocalMatchType::DuelsJourney, 5, {"duel_journey_match"}},
                 {game::LocalMatchType::ThemedDaily, 0, {"themed_daily"}}};
    for (const auto& c : cases) {
        adContexts.clear();
        BeginMatchOfType(c.type, c.eventId);
        for (int turn = 0; turn < 2; ++turn) {
            PlaceAllLetters(1);
            driver.Tap("SubmitButton");
            ContinueToNextTurn();
        }
        EXPECT_EQ(adContexts, c.adContexts) << "an ad is requested after every second turn";
    }
}

TEST_F(ModeMatchesTest, TheFirstJourneyPaysItsMatchOnce) {
    journeyCalls = draws = 0;
    const game::TestHook standing(DuelJourneyHooks::FindStanding, [] { return std::optional(journey); });
    const game::TestHook end(DuelJourneyHooks::CreateMatchEndCommands, [](bool playerWon, bool draw) {
        journeyCalls += playerWon;
        draws += draw;
        return std::vector<game::PlayerCommand>();
    });
    journey = {.Levels = 3, .TotalLives = 3};
    journey.State.set_event_id(firstJourneyId);
    BeginMatchOfType(game::LocalMatchType::DuelsJourney, firstJourneyId);
    auto state = SavedMatch().save_state();
    for (auto& player : *state.mutable_players()) player.set_score(player.player_id() == game::test::me ? 9 : 3);
    WrapErrors(Enqueue(game::CreateCompletePracticeMatchCommand(std::move(state), matchId, false, "")));
    RunUntilIdle();
    const int before = CoinsHeld();
    for (int viewing = 0; viewing < 2; ++viewing) {
        Open();
        EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
        EXPECT_EQ(CoinsHeld(), before + 5);
        EXPECT_EQ(journeyCalls, 1) << "the journey counts the match only once";
    }
    EXPECT_EQ(TypeForAchievements(board->Model().Match()), "duel_journey");
    static int leagueWins;
    leagueWins = 0;
    const game::TestHook league(game::FeatureHooks::LogLeagueAction, [](const std::string&, int) { ++leagueWins; });
    MatchResult nextResult{.Match = board->Model().Match(), .Outcome = MatchEnding::Draw, .Coins = 5};
    nextResult.UnboostedPoints = nextResult.LeaguePoints = 20;
    ++nextResult.Match.LastMoveOn;
    WrapErrors(SettleDuelJourney(nextResult));
    EXPECT_EQ(draws, 1) << "a draw is reported as such and costs no life";
    nextResult.Outcome = MatchEnding::Won;
    ++nextResult.Match.LastMoveOn;
    journey.State.set_max_progress(1); // the player has already won this level
    WrapErrors(SettleDuelJourney(nextResult));
    EXPECT_EQ(journeyCalls, 2);
    EXPECT_EQ(CoinsHeld(), before + 5) << "neither the draw nor the repeated victory pays coins";
    EXPECT_EQ(leagueWins, 0) << "neither match counts in the league";
    driver.Back();
    RunUntilIdle();
    EXPECT_FALSE(board->node->IsActiveInTree()) << "the finished board closes";
}

TEST_F(ModeMatchesTest, AJourneyShowsWhatComesNext) {
    journeyCalls = 0;
    const game::TestHook standing(DuelJourneyHooks::FindStanding, [] { return std::optional(journey); });
    const game::TestHook beginMatch(DuelJourneyHooks::BeginDuelsJourneyMatch, []() -> Task<std::string> {
        ++journeyCalls;
        co_return "";
    });
    BeginMatchOfType(game::LocalMatchType::DuelsJourney, 5);
    auto result = *ResultOf(board->Model().Match(), board->Model().State());
    auto& overlay = *board->node->GetBelow<GameOverOverlay>();
    const struct {
        const char* name;
        MatchEnding outcome;
        int event, progress, levels, lives;
        const char *button, *progressText;
    } cases[] = {
        {"a level won", MatchEnding::Won, 5, 1, 3, 3, "nextLevelButton", "33%"},
        {"a half percent is rounded to the even number", MatchEnding::Won, 5, 1, 8, 3, "nextLevelButton", "12%"},
        {"a life lost", MatchEnding::Lost, 5, 2, 3, 2, "tryAgainButton", "67%"},
        {"the last life lost", MatchEnding::Lost, 5, 2, 3, 0, "lobbyButton", "67%"},
        {"the boss beaten", MatchEnding::Won, 5, 3, 3, 1, "claimButton", "100%"},
        {"another journey has begun since", MatchEnding::Won, 6, 1, 3, 3, "lobbyButton", ""}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        journey = {.Levels = c.levels, .TotalLives = 3, .CanClaimRewards = c.progress >= c.levels};
        journey.State.set_event_id(c.event);
        journey.State.set_progress(c.progress);
        journey.State.set_lives_left(c.lives);
        result.Outcome = c.outcome;
        overlay.Display(result, false);
        RunUntilIdle();
        const auto& panel = *overlay.node->GetBelow<GameOverDuelJourney>()->node;
        for (const char* button : {"nextLevelButton", "tryAgainButton", "lobbyButton", "claimButton"})
            EXPECT_EQ(panel.Find(button)->IsActiveInTree(), std::string_view(button) == c.button) << button;
        EXPECT_EQ(panel.Find("progressBarContainer")->IsActive(), *c.progressText != 0);
        if (*c.progressText) EXPECT_EQ(Read("progressAmountText"), c.progressText);
        EXPECT_EQ(panel.Find("livesContainer")->IsActive(), c.outcome == MatchEnding::Lost);
    }
    static int claimed;
    claimed = 0;
    const game::TestHook prizes(DuelJourneyHooks::ClaimRewards, []() -> Task<DuelJourneyHooks::Grants> {
        ++claimed;
        co_return std::vector{game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins, 5)};
    });
    journey.State.set_event_id(5);
    for (int journeys = 1; journeys <= 2; ++journeys) {
        journey.CanClaimRewards = true;
        overlay.Display(result, false);
        RunUntilIdle();
        Tap("GameOverOverlay/claimButton");
        EXPECT_EQ(claimed, journeys) << "each journey has its own reward";
        CloseOpenDialogs();
        Open();
    }
    journey.CanClaimRewards = false;
    overlay.Display(result, false);
    RunUntilIdle();
    Tap("nextLevelButton");
    EXPECT_EQ(journeyCalls, 1);
    EXPECT_TRUE(driver.IsShown("AlertDialog")) << "an alert says that the next match could not begin";
}

} // namespace client
