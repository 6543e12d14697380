#include "match/rules/PracticeMatches.h"

#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log updateLog("game.UpdatePracticeMatchCommand");

constexpr size_t keptFinishedMatches = 2;

std::int64_t UnixSeconds(Time time) { return ToTimestamp(time).seconds(); }

/// Whether this is a finished practice match. Matches of game modes do not count, since their mode may still need the
/// result.
bool IsFinishedPractice(const PracticeMatch& match) {
    return match.status() == MatchComplete && match.local_match_type() == LocalMatchType::Practice;
}

} // namespace

void BeginPracticeMatch(Player& player, const BeginPracticeMatchCommand& command, Time now) {
    PracticeMatch match;
    match.set_unique_id(command.unique_id());
    *match.mutable_save_state() = command.match_state();
    match.set_is_player_turn(true);
    match.set_status(std::string(MatchInProgress));
    match.set_last_move_on(UnixSeconds(now));
    match.set_last_move_description(command.initial_turn_description());
    match.set_difficulty(command.difficulty());
    match.set_source(command.source());
    match.set_local_match_type(command.type());
    match.set_opponent_name(command.opponent_name());
    match.set_opponent_icon(command.opponent_icon());
    match.set_event_id(command.event_id());
    match.set_bot_difficulty_etid(command.bot_difficulty_etid());

    auto& matches = *player.mutable_practice_matches();
    matches.erase(command.rematch_id());
    matches[command.unique_id()] = std::move(match);
}

void UpdatePracticeMatch(Player& player, const UpdatePracticeMatchCommand& command, Time now) {
    auto& matches = *player.mutable_practice_matches();
    const auto found = matches.find(command.unique_id());
    if (found == matches.end()) {
        updateLog.Error("Tried to update match {} but it didn't exist", command.unique_id());
        return;
    }
    auto& match = found->second;
    *match.mutable_save_state() = command.match_state();
    if (command.advance_turn_counter()) match.set_turn_count(match.turn_count() + 1);
    if (!command.move_description().empty()) match.set_last_move_description(command.move_description());
    match.set_last_move_on(UnixSeconds(now));
}

bool CompletePracticeMatch(Player& player, const CompletePracticeMatchCommand& command, Time now) {
    auto& matches = *player.mutable_practice_matches();
    const auto found = matches.find(command.unique_id());
    if (found == matches.end()) return false;
    auto& match = found->second;
    // The last turn is saved together with the end of the match.
    if (command.has_match_state()) *match.mutable_save_state() = command.match_state();
    match.set_last_move_on(UnixSeconds(now));
    match.set_status(std::string(MatchComplete));
    match.set_game_over_description(command.complete_description());

    // Deletes the oldest finished matches, but never the match of this command. That match may seem to be the oldest if
    // the device's clock was ahead when the other matches were played.
    std::vector<std::pair<std::int64_t, std::string>> otherFinished;
    for (const auto& [id, other] : matches)
        if (IsFinishedPractice(other) && id != command.unique_id())
            otherFinished.emplace_back(other.last_move_on(), id);
    std::ranges::sort(otherFinished, std::greater());
    for (const auto& [time, id] : otherFinished | std::views::drop(keptFinishedMatches - 1)) matches.erase(id);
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
        // In this variant, the mini match replaces a newcomer's first three matches, so it counts as three.
        counters["HardMatchesStarted"] += 3;
        counters["MatchesCompleted"] += 3;
        player.clear_ftue_levels();
    }
    player.clear_practice_matches();
}

} // namespace game
