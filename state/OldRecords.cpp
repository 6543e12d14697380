#include "state/OldRecords.h"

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

/// An event's id ends with the day on which it begins.
std::int64_t DayOfEvent(std::int64_t id) { return id % 100'000; }

void ForgetOldPrizes(Player& player) {
    constexpr int kept = 500;
    auto& places = *player.mutable_claimed_event_rewards(); // in the order in which he had them
    if (places.size() > kept) places.erase(places.begin(), places.end() - kept);
    KeepHighest(*player.mutable_claimed_event_reward_thresholds(), kept,
                [](const auto& goals) { return DayOfEvent(goals.first); });
}

void ForgetSeenEnds(Player& player) {
    std::map<std::string, std::int64_t> ends;
    for (const auto& [flag, value] : player.flags())
        if (flag.ends_with("_OverSeen")) ends.emplace(flag, DayOfEvent(std::atoll(flag.c_str())));
    for (const auto& [day, flag] : FindTooMany(ends, 50, [](const auto& end) { return end.second; }))
        player.mutable_flags()->erase(flag);
}

/// Only the matches themselves say how late it is: the device's clock may be wrong.
void ForgetMatchesForGems(Player& player) {
    auto& matches = *player.mutable_high_stakes()->mutable_matches();
    Time latest{};
    for (const auto& [id, match] : matches) latest = std::max(latest, ToTime(match.created_date()));
    for (auto match = matches.begin(); match != matches.end();)
        if (match->second.did_conclude() && ToTime(match->second.ended_date()) + concludedStakesKept < latest)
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
    for (auto& [etid, board] : *player.mutable_wordly_board_states())
        KeepHighest(*board.mutable_board_word_states(), 30, byKey); // each day has a word, and nobody goes back to one
}

} // namespace game
