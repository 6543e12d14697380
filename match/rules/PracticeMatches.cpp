#include "match/rules/PracticeMatches.h"

#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log updateLog("game.UpdatePracticeMatchCommand");

constexpr size_t keptFinishedMatches = 2;

std::int64_t UnixSeconds(Time time) { return ToTimestamp(time).seconds(); }

/// Excludes the matches of modes: their end may not be settled yet, and the next match replaces them.
bool IsFinishedPractice(const PracticeMatch& match) {
    return match.status() == MatchComplete && match.local_match_type() == LocalMatchType::Practice;
}

} // namespace

void BeginPracticeMatch(Player& player, const BeginPracticeMatchCommand& begun, Time now) {
    PracticeMatch match;
    match.set_unique_id(begun.unique_id());
    *match.mutable_save_state() = begun.match_state();
    match.set_is_player_turn(true);
    match.set_status(std::string(MatchInProgress));
    match.set_last_move_on(UnixSeconds(now));
    match.set_last_move_description(begun.initial_turn_description());
    match.set_difficulty(begun.difficulty());
    match.set_source(begun.source());
    match.set_local_match_type(begun.type());
    match.set_opponent_name(begun.opponent_name());
    match.set_opponent_icon(begun.opponent_icon());
    match.set_event_id(begun.event_id());
    match.set_bot_difficulty_etid(begun.bot_difficulty_etid());

    auto& matches = *player.mutable_practice_matches();
    matches.erase(begun.rematch_id());
    matches[begun.unique_id()] = std::move(match);
}

void UpdatePracticeMatch(Player& player, const UpdatePracticeMatchCommand& update, Time now) {
    auto& matches = *player.mutable_practice_matches();
    const auto found = matches.find(update.unique_id());
    if (found == matches.end()) {
        updateLog.Error("Tried to update match {} but it didn't exist", update.unique_id());
        return;
    }
    auto& match = found->second;
    *match.mutable_save_state() = update.match_state();
    if (update.advance_turn_counter()) match.set_turn_count(match.turn_count() + 1);
    if (!update.move_description().empty()) match.set_last_move_description(update.move_description());
    match.set_last_move_on(UnixSeconds(now));
}

bool CompletePracticeMatch(Player& player, const CompletePracticeMatchCommand& end, Time now) {
    auto& matches = *player.mutable_practice_matches();
    const auto found = matches.find(end.unique_id());
    if (found == matches.end()) return false;
    auto& match = found->second;
    // The command may bring the last turn, which was not stored before.
    if (end.has_match_state()) *match.mutable_save_state() = end.match_state();
    match.set_last_move_on(UnixSeconds(now));
    match.set_status(std::string(MatchComplete));
    match.set_game_over_description(end.complete_description());

    // This match always stays: others may have later times, because the device's clock was ahead.
    std::vector<std::pair<std::int64_t, std::string>> others;
    for (const auto& [id, other] : matches)
        if (IsFinishedPractice(other) && id != end.unique_id()) others.emplace_back(other.last_move_on(), id);
    std::ranges::sort(others, std::greater());
    for (const auto& [time, id] : others | std::views::drop(keptFinishedMatches - 1)) matches.erase(id);
    return true;
}

void ClearRecentPracticeMatches(Player& player) {
    auto& matches = *player.mutable_practice_matches();
    for (auto match = matches.begin(); match != matches.end();)
        match = IsFinishedPractice(match->second) ? matches.erase(match) : std::next(match);
}

void CompleteMiniMatch(Player& player, int boardVariant) {
    auto& counters = *player.mutable_counters();
    ++counters["MiniMatchesCompleted"];
    if (boardVariant == 2) {
        // This board counts as the first three matches.
        counters["HardMatchesStarted"] += 3;
        counters["MatchesCompleted"] += 3;
        player.clear_ftue_levels();
    }
    player.clear_practice_matches();
}

} // namespace game
