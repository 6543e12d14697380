#include "match/rules/Match.h"

#include "levels/BoardGrid.h"
#include "match/rules/MatchEnd.h"

namespace client {

namespace {

/// Returns the mode of the match. Together with the difficulty it selects the turn time.
std::string ModeOf(const game::PracticeMatch& record) {
    switch (record.local_match_type()) {
    case game::LocalMatchType::DuelsJourney:
        return record.event_id() == firstJourneyId ? "duels_journey_ftue" : "duels_journey";
    case game::LocalMatchType::ThemedDaily: return "themed_daily";
    case game::LocalMatchType::SurvivorMode: return "survivor_mode";
    default: return "practice";
    }
}

} // namespace

Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer) {
    Match match;
    match.UniqueId = record.unique_id();
    match.Level = record.save_state().level_id();
    match.Status = record.status();
    match.Difficulty = record.difficulty();
    match.Source = record.source();
    match.GameEndDescription = record.game_over_description();
    match.Players = {currentPlayer, game::ComputerPlayerId};
    match.MyPlayerId = currentPlayer;
    match.ActivePlayer = record.is_player_turn() ? currentPlayer : game::ComputerPlayerId;
    match.LastMoveOn = record.last_move_on();
    match.TurnCount = record.turn_count();
    match.IsPractice = true;
    match.Board = std::make_shared<StoredBoard>(record.save_state());
    match.LocalType = record.local_match_type();
    match.Mode = ModeOf(record);
    // In a player's first matches, the board may contain the opponent's name and picture.
    const auto& state = record.save_state();
    match.OpponentName = state.tutorial_name().empty() ? record.opponent_name() : state.tutorial_name();
    match.OpponentIcon = state.tutorial_picture_url().empty() ? record.opponent_icon() : state.tutorial_picture_url();
    match.BotDifficultyEtid = record.bot_difficulty_etid();
    if (match.IsComplete() && state.players_size() > 1) match.WinningPlayers = {game::DetermineWinner(state)};
    return match;
}

} // namespace client
