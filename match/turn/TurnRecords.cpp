#include "match/turn/TurnRecords.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "levels/LevelCreatorManager.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/lifecycle/OpponentName.h"
#include "match/records/MatchRecords.h"
#include "services/reporting/AdjustManager.h"
#include "social/friends/FriendCommands.h"
#include "social/profile/PlayerStatsGenerator.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

struct Milestone {
    int submittedTurns; // number of turns that the player has submitted
    StatsAction action;
    bool isFirstDayOnly = false;
};
constexpr Milestone milestones[] = {{1, StatsAction::played_1_turn},
                                    {2, StatsAction::played_2_turns},
                                    {3, StatsAction::played_3_turns},
                                    {10, StatsAction::played_10_turns},
                                    {18, StatsAction::played_18_turns},
                                    {19, StatsAction::played_19_turns},
                                    {20, StatsAction::played_20_turns_day_one, true},
                                    {22, StatsAction::played_22_turns},
                                    {24, StatsAction::played_24_turns},
                                    {40, StatsAction::played_40_turns},
                                    {40, StatsAction::played_40_turns_day_one, true},
                                    {50, StatsAction::played_50_turns},
                                    {60, StatsAction::played_60_turns},
                                    {60, StatsAction::played_60_turns_day_one, true},
                                    {70, StatsAction::played_70_turns},
                                    {80, StatsAction::played_80_turns},
                                    {80, StatsAction::played_80_turns_day_one, true},
                                    {90, StatsAction::played_90_turns},
                                    {110, StatsAction::played_110_turns},
                                    {120, StatsAction::played_120_turns},
                                    {130, StatsAction::played_130_turns},
                                    {200, StatsAction::played_200_turns}};

struct ModifierCounts {
    int multipliers = 0, bonuses = 0, words = 0;
};

ModifierCounts CountModifiers(const game::QuibbletTurn& turn) {
    ModifierCounts counts;
    for (const auto& modifier : turn.modifiers()) {
        counts.multipliers += modifier.has_multiplier();
        counts.bonuses += modifier.has_bonus();
        counts.words += modifier.has_word_completed();
    }
    return counts;
}

int ScoreOf(const game::QuibbletGamePlayer* player) { return player ? player->score() : 0; }

/// Whether the players are friends, or one of them invited or searched for the other.
bool IsOpponentKnown(const Match& match) {
    return game::IsFriend(*GameState::Player, match.OpponentId()) || match.Source == "player-invitation" ||
           match.Source == "facebook" || match.Source.contains("findplayer");
}

} // namespace

void TurnRecords::LogMatchStarted() {
    const auto& match = Model().Match();
    if (!GameState::Player || std::exchange(Model().Turn().HasCountedMatch, true)) return;
    Model().SaveLocalTurnState();
    // Stores the board as recently played, even if the opponent's device has created it.
    RememberLevel(Model().State().level_id());
    std::vector<game::PlayerCommand> commands;
    const bool isRated = match.IsBotMatch && !match.IsPractice && !match.IsFastBotsMatch();
    if (const int difficulty = isRated ? game::ChooseBotByRating(*GameState::Player) : 0)
        commands.push_back(game::CreateSetBotMatchDifficultyCommand(match.UniqueId, difficulty));
    commands.push_back(game::CreateLogMatchStartedCommand(
        {.id = match.UniqueId,
         .difficulty = match.Difficulty,
         .opponentId = Model().OpponentId(),
         .isBot = match.IsBotMatch,
         .isPvp = !match.IsPractice,
         .opponentWinStreak = PlayerStatsGenerator::GetWinStreak(FindOpponentProfile(match), match.Difficulty)}));
    WrapErrors(EnqueueTogether(std::move(commands)));
    if (!match.IsComplete()) Stats::Count(StatsAction::game_started, GetMatchProperties("start"));
}

void TurnRecords::LogTurnSubmitted() {
    if (!GameState::Player) return;
    const auto& player = *GameState::Player;
    constexpr auto flag = "turns_submitted";
    const int submittedTurns = game::GetFlag(player, flag, 0) + 1;
    const auto installedAt = game::ToTime(player.record.install_date());
    const bool isFirstDay = player.record.has_install_date() && GameTime::Now() - installedAt <= std::chrono::hours(24);
    for (const auto& milestone : milestones)
        if (milestone.submittedTurns == submittedTurns && (isFirstDay || !milestone.isFirstDayOnly))
            LogMilestoneOnce(milestone.action);
    WrapErrors(Enqueue(game::CreateIncrementFlagCommand(player, flag)));
    const Match& match = Model().Match();
    if (!match.IsPractice && match.TurnCount > 0 && IsOpponentKnown(match))
        WrapErrors(Enqueue(game::CreateFriendsListInteractionCommand(match.OpponentId())));
    if (match.LocalType != game::LocalMatchType::SurvivorMode && game::FeatureHooks::IsDailyBonusAvailable())
        WrapErrors(Enqueue(game::CreateIncrementFlagCommand(player, "TurnsSinceDailyBonusViewed")));
}

void TurnRecords::RepairLetters(game::QuibbletGameState& state, std::string turnOwner) const {
    if (game::GetExperimentVariant(ExperimentNames::FixMatchGameState) < 1) return;
    const int code = game::ValidateAndFixLetters(state, Model().MyPlayerId()).Code();
    if (code) Stats::Count(StatsAction::game_state_fixed, {{StatsProp::value, code}, {StatsProp::type, turnOwner}});
}

game::PlayerCommand TurnRecords::CreateTurnTakenCommand(const game::ScoredTurn& scored) const {
    const auto counts = CountModifiers(scored.turn);
    return game::CreateLogTurnTakenCommand(
        {.totalScore = scored.turn.total_score(),
         .numMultipliers = counts.multipliers + counts.bonuses,
         .numWords = counts.words,
         .lettersPlaced = int(scored.correctIndices.size()),
         // Statistics per difficulty cover online matches only, so practice matches are counted separately.
         .difficulty = Model().Match().IsPractice ? "Practice" : Model().State().difficulty(),
         // The first duel journey is a tutorial. Its turns do not count towards features that unlock by turns.
         .incFeatureTurns = Model().Match().Mode != "duels_journey_ftue",
         .skipTurnsCompleted = Model().IsInFTUEMatches()});
}

void TurnRecords::LogTurnCompleted(const game::ScoredTurn& scored, int trashedLetters, bool hadHelp,
                                   StatsProps properties) {
    if (!GameState::Player) return;
    const auto& player = *GameState::Player;
    const bool isUnaided = game::HasCompletedTutorial(player) && !hadHelp;
    const auto updateCounter = [&](const char* name, bool continues) {
        const int previousValue = game::GetCounterValue(player, name),
                  newValue = !isUnaided ? 0 : previousValue + continues;
        if (newValue != previousValue) WrapErrors(Enqueue(game::CreateSetCounterCommand(name, newValue)));
    };
    updateCounter("NoPowerupTurns", true);
    updateCounter("ZeroPointNoPowerupTurns", scored.turn.total_score() < 1);

    const auto counts = CountModifiers(scored.turn);
    properties[StatsProp::letters_placed_correctly] = int(scored.correctIndices.size());
    properties[StatsProp::letters_attempted] = int(scored.correctIndices.size() + scored.wrongIndices.size());
    properties[StatsProp::points_won] = scored.turn.total_score();
    properties[StatsProp::words_completed] = counts.words;
    properties[StatsProp::bonus_x2] = counts.multipliers;
    properties[StatsProp::bonus_p5] = counts.bonuses;
    properties[StatsProp::trashed_letters] = trashedLetters;
    Stats::Count(StatsAction::turn_finished, std::move(properties));
}

void TurnRecords::LogDuelLeaveChoice(bool leaves, bool hasSubmissionFailed) const {
    const auto& state = Model().State();
    Stats::Count(StatsAction::duels_left_game,
                 {{StatsProp::accepted, leaves},
                  {StatsProp::game_id, Model().Match().UniqueId},
                  {StatsProp::partial_your_score, ScoreOf(game::FindPlayer(state, Model().MyPlayerId()))},
                  {StatsProp::partial_their_score, ScoreOf(game::FindOpponent(state, Model().MyPlayerId()))},
                  {StatsProp::turn_submission_failed, hasSubmissionFailed}});
}

StatsProps TurnRecords::GetMatchProperties(std::string_view source) const {
    const auto& match = Model().Match();
    StatsProps properties = client::GetMatchProperties(match);
    if (source == "start")
        properties[StatsProp::match_trigger] =
            GameState::GameStartTrigger.empty() ? std::string("default") : GameState::GameStartTrigger;
    if (const int newcomerMatch = Model().FTUEMatchCount(); newcomerMatch > 0)
        properties[StatsProp::game_mode] = fmt::format("tutorial_match_{}", newcomerMatch);
    properties[StatsProp::level] = match.Level;
    if (Model().IsMyTurn()) properties[StatsProp::time_remaining] = int(std::ceil(Model().Turn().TimeRemaining));
    AddScores(properties, match, ScoreOf(game::FindPlayer(Model().State(), Model().MyPlayerId())),
              ScoreOf(game::FindOpponent(Model().State(), Model().MyPlayerId())));
    return properties;
}

} // namespace client
