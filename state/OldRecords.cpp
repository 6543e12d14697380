#include "state/OldRecords.h"

#include "state/Flags.h"
#include "state/FormerOpponents.h"
#include "state/HighStakes.h"
#include "state/TrustedGains.h"

namespace game {

namespace {

/// What ranks lowest, as far as there is more than that: each with its rank and its key.
template <class Map, class Rank> auto FindTooMany(const Map& all, std::size_t kept, Rank rank) {
    std::vector<std::pair<std::invoke_result_t<Rank, typename Map::const_reference>, typename Map::key_type>> ranked;
    if (all.size() > kept)
        for (const auto& entry : all) ranked.emplace_back(rank(entry), entry.first);
    const auto firstKept = ranked.end() - std::ptrdiff_t(ranked.empty() ? 0 : kept);
    std::ranges::nth_element(ranked, firstKept);
    ranked.erase(firstKept, ranked.end());
    return ranked;
}

template <class Map, class Rank> void KeepHighest(Map& all, std::size_t kept, Rank rank) {
    for (const auto& [lowest, key] : FindTooMany(all, kept, rank)) all.erase(key);
}

constexpr auto byKey = [](const auto& entry) { return entry.first; };

/// An event's id is its number, then that of the run: all but the latest few of each. One that a wrong clock has
/// brought from years ahead takes no more than its own place.
std::set<std::int64_t> FindOldRuns(const std::set<std::int64_t>& events, int kept) {
    constexpr int runs = 100'000;
    std::map<std::int64_t, int> found;
    std::set<std::int64_t> old;
    for (const std::int64_t id : events | std::views::reverse)
        if (++found[id / runs] > kept) old.insert(id);
    return old;
}

/// An event that is over is settled with the service when he next plays, and listed no more.
void ForgetOldPrizes(Player& player) {
    constexpr int kept = 500;
    auto& places = *player.mutable_claimed_event_rewards(); // in the order in which he had them
    if (places.size() > kept) places.erase(places.begin(), places.end() - kept);
    std::set<std::int64_t> events;
    for (const auto& [id, goals] : player.claimed_event_reward_thresholds()) events.insert(id);
    for (const std::int64_t id : FindOldRuns(events, 60)) player.mutable_claimed_event_reward_thresholds()->erase(id);
}

void ForgetSeenEnds(Player& player) {
    constexpr std::string_view seen = "_OverSeen";
    std::set<std::int64_t> events;
    for (const auto& [flag, value] : player.flags())
        if (flag.ends_with(seen)) events.insert(std::atoll(flag.c_str()));
    for (const std::int64_t id : FindOldRuns(events, 5)) player.mutable_flags()->erase(fmt::format("{}{}", id, seen));
}

/// Only the matches themselves say how late it is, and not the latest few: the clock may have been wrong for an
/// evening.
void ForgetMatchesForGems(Player& player) {
    constexpr int few = 30;
    auto& matches = *player.mutable_high_stakes()->mutable_matches();
    if (int(matches.size()) <= few) return;
    std::vector<Time> begun;
    for (const auto& [id, match] : matches) begun.push_back(ToTime(match.created_date()));
    std::ranges::nth_element(begun, begun.begin() + few, std::greater());
    for (auto match = matches.begin(); match != matches.end();)
        if (match->second.did_conclude() && ToTime(match->second.ended_date()) + concludedStakesKept < begun[few])
            match = matches.erase(match);
        else
            ++match;
}

} // namespace

void ForgetOldRecords(Player& player) {
    std::vector<std::int64_t> rare;
    for (const auto& [games, opponent] : FindTooMany(player.versus_stats(), 300, [&](const auto& one) {
             return std::pair(player.match_friends().contains(one.first), one.second.my_stats().games_played());
         }))
        rare.push_back(opponent);
    PutOpponentsAside(player, rare);
    if (player.has_friends_list_state())
        KeepHighest(*player.mutable_friends_list_state()->mutable_friend_interactions(), 500,
                    [](const auto& met) { return met.second.seconds(); });
    if (player.has_high_stakes()) ForgetMatchesForGems(player);
    // Far more than he plays at once: those that somebody has taken away have left theirs.
    for (auto* ofMatches : {player.mutable_match_opponent_win_streaks(), player.mutable_bot_match_difficulty()})
        KeepHighest(*ofMatches, 500, byKey);
    ForgetOldPrizes(player);
    ForgetSeenEnds(player);
    ForgetOldGains(player);
    KeepHighest(*player.mutable_league_rewards(), 100, byKey); // the service tells of the last ten seasons
    // Each day has a word, and nobody goes back to one. A wrong clock may have brought some from far ahead.
    const std::int64_t lastPlayed = GetTimer(player, "wordly_interact");
    for (auto& [etid, board] : *player.mutable_wordly_board_states())
        KeepHighest(*board.mutable_board_word_states(), 30,
                    [&](const auto& word) { return -std::abs(word.second.start_time().seconds() - lastPlayed); });
}

} // namespace game
