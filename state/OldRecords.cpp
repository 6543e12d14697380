#include "state/OldRecords.h"

#include "app/util/Lists.h"
#include "state/Flags.h"
#include "state/FormerOpponents.h"
#include "state/HighStakes.h"
#include "state/TrustedGains.h"

namespace game {

namespace {

/// Returns the rank and key of each entry that must be removed so that `maxCount` entries remain. These are the entries
/// with the lowest ranks.
template <class Map, class Rank> auto FindLowestRanked(const Map& entries, std::size_t maxCount, Rank rank) {
    std::vector<std::pair<std::invoke_result_t<Rank, typename Map::const_reference>, typename Map::key_type>> ranked;
    if (entries.size() > maxCount)
        for (const auto& entry : entries) ranked.emplace_back(rank(entry), entry.first);
    const auto firstKept = ranked.end() - std::ptrdiff_t(ranked.empty() ? 0 : maxCount);
    std::ranges::nth_element(ranked, firstKept);
    ranked.erase(firstKept, ranked.end());
    return ranked;
}

template <class Map, class Rank> void KeepHighest(Map& entries, std::size_t maxCount, Rank rank) {
    for (const auto& [lowest, key] : FindLowestRanked(entries, maxCount, rank)) entries.erase(key);
}

/// Removes the first entries of the list, which are the oldest, so that `maxCount` remain.
template <class List> void KeepLatest(List& entries, int maxCount) {
    if (entries.size() > maxCount) entries.erase(entries.begin(), entries.end() - maxCount);
}

/// Maximum number of entries in a map that has one entry for each match.
constexpr std::size_t maxMatchEntries = 500;
constexpr auto byKey = [](const auto& entry) { return entry.first; };

/// Returns the ids of all runs of each event except the latest `maxCount`. The id of a run is the number of the event
/// times 100,000, plus the number of the run.
std::set<std::int64_t> FindOldRuns(const std::set<std::int64_t>& runIds, int maxCount) {
    constexpr int runsPerEvent = 100'000;
    std::map<std::int64_t, int> runCounts;
    std::set<std::int64_t> oldRuns;
    for (const std::int64_t id : runIds | std::views::reverse)
        if (++runCounts[id / runsPerEvent] > maxCount) oldRuns.insert(id);
    return oldRuns;
}

/// Keeps the latest 60 runs of each event in the list of claimed goals, and removes all older runs. Their goals can no
/// longer be claimed, and no screen lists them any more.
void TrimEventGoals(Player& player) {
    std::set<std::int64_t> runIds;
    for (const auto& [id, goals] : player.claimed_event_reward_thresholds()) runIds.insert(id);
    for (const std::int64_t id : FindOldRuns(runIds, 60)) player.mutable_claimed_event_reward_thresholds()->erase(id);
}

/// Removes old flags whose names contain the id of an event or match. Other flags do not accumulate.
void TrimFlags(Player& player) {
    auto& flags = *player.mutable_flags();
    constexpr std::pair<std::string_view, std::string_view> eventFlagNames[] = {{"", "_OverSeen"},
                                                                                {"duel_journey_hard_mode_prompt_", ""}};
    for (const auto& [prefix, suffix] : eventFlagNames) {
        std::set<std::int64_t> runIds;
        for (const auto& [flag, value] : flags)
            if (flag.starts_with(prefix) && flag.ends_with(suffix)) runIds.insert(std::atoll(&flag[prefix.size()]));
        for (const std::int64_t id : FindOldRuns(runIds, 5)) flags.erase(fmt::format("{}{}{}", prefix, id, suffix));
    }
    std::map<std::string, int> emojiFlags;
    for (const auto& [flag, value] : flags)
        if (flag.starts_with("last_emoji_")) emojiFlags.emplace(flag, value);
    for (const auto& [lowest, flag] : FindLowestRanked(emojiFlags, maxMatchEntries, byKey)) flags.erase(flag);
}

void ArchiveRareOpponents(Player& player) {
    std::vector<std::int64_t> rareOpponents;
    for (const auto& [games, opponent] : FindLowestRanked(player.versus_stats(), 300, [&](const auto& entry) {
             return std::pair(player.match_friends().contains(entry.first), entry.second.my_stats().games_played());
         }))
        rareOpponents.push_back(opponent);
    ArchiveOpponents(player, rareOpponents);
}

/// Removes the oldest practice matches, so that at most 30 matches are stored. Matches of other game modes count too,
/// but are kept.
void TrimPracticeMatches(Player& player) {
    KeepHighest(*player.mutable_practice_matches(), 30, [](const auto& match) {
        return std::pair(match.second.local_match_type() != LocalMatchType::Practice, match.second.last_move_on());
    });
}

/// Removes high-stakes matches that ended long before the 31st latest match began. The device's clock may have been
/// wrong, so the current time and the 30 latest start times are not used.
void TrimHighStakesMatches(Player& player) {
    constexpr int ignoredMatches = 30;
    if (!player.has_high_stakes()) return;
    auto& matches = *player.mutable_high_stakes()->mutable_matches();
    if (int(matches.size()) <= ignoredMatches) return;
    std::vector<Time> startTimes;
    for (const auto& [id, match] : matches) startTimes.push_back(ToTime(match.created_date()));
    std::ranges::nth_element(startTimes, startTimes.begin() + ignoredMatches, std::greater());
    for (auto match = matches.begin(); match != matches.end();)
        if (match->second.did_conclude() &&
            ToTime(match->second.ended_date()) + concludedStakesRetention < startTimes[ignoredMatches])
            match = matches.erase(match);
        else
            ++match;
    // Limits the number of matches, since other players can add any number by inviting this player. Removes only
    // matches that are concluded and for which the player has paid no stake.
    for (const auto& [rank, id] : FindLowestRanked(matches, maxMatchEntries, [](const auto& entry) {
             const HighStakesMatchState& match = entry.second;
             return std::pair(match.has_deposited() || !match.did_conclude(), match.created_date().seconds());
         }))
        if (!rank.first) matches.erase(id);
}

/// Keeps 30 words of each board: those whose dates are closest to the last day played. A wrong clock may have added
/// words with dates far in the future.
void TrimWordlyWords(Player& player) {
    const std::int64_t lastPlayed = GetTimer(player, "wordly_interact");
    for (auto& [etid, board] : *player.mutable_wordly_board_states())
        KeepHighest(*board.mutable_board_word_states(), 30,
                    [&](const auto& word) { return -std::abs(word.second.start_time().seconds() - lastPlayed); });
}

void TrimFriendInteractions(Player& player) {
    if (player.has_friends_list_state())
        KeepHighest(*player.mutable_friends_list_state()->mutable_friend_interactions(), 500,
                    [](const auto& interaction) { return interaction.second.seconds(); });
}

// --- Functions for data that belongs to the account, not to the save. For example, each account has its own points in
// an event. Prizes won with the account's previous save are carried over in TrustedGains.h.

void AdoptEventRewards(Player& newSave, const Player& previousSave) {
    auto& claimedEvents = *newSave.mutable_claimed_event_rewards();
    claimedEvents.erase(std::remove_if(claimedEvents.begin(), claimedEvents.end(),
                                       [&](std::int64_t event) {
                                           return !client::Contains(previousSave.claimed_event_rewards(), event);
                                       }),
                        claimedEvents.end());
}

void AdoptEventGoals(Player& newSave, const Player& previousSave) {
    const auto& previousGoals = previousSave.claimed_event_reward_thresholds();
    for (auto& [event, goal] : *newSave.mutable_claimed_event_reward_thresholds()) {
        const auto previousGoal = previousGoals.find(event);
        goal = previousGoal == previousGoals.end() ? 0 : std::min(goal, previousGoal->second);
    }
}

/// Copies the season rankings from the account's previous save, so that no reward can be claimed twice. Rankings that
/// only the new save contains count as not rewarded yet.
void AdoptSeasonRankings(Player& newSave, const Player& previousSave) {
    if (!newSave.has_seasonal_achievement_state() && !previousSave.has_seasonal_achievement_state()) return;
    auto& rankings = *newSave.mutable_seasonal_achievement_state()->mutable_leaderboards();
    for (auto& [season, ranking] : rankings) ranking.set_is_rewarded(false);
    for (const auto& [season, previousRanking] : previousSave.seasonal_achievement_state().leaderboards())
        if (auto& ranking = rankings[season]; ranking.event_instance_id() <= previousRanking.event_instance_id())
            ranking = previousRanking;
}

/// Copies the entries of the account's previous save that are missing in the new save. Used for data about matches,
/// since the account's online matches continue when a new save replaces the previous one.
template <class Map> void AddMissing(Map& entries, const Map& previousSave) {
    entries.insert(previousSave.begin(), previousSave.end());
}

/// Adds the ids of completed matches from the previous save, so that no match is counted twice. Leaves out the ids of
/// the new save's practice matches. A game mode uses the same id for all its matches, so its current match would count
/// as completed.
void AdoptCompletedMatches(Player& newSave, const Player& previousSave) {
    auto& matches = *newSave.mutable_recent_matches_completed();
    const int ownCount = matches.size();
    for (const std::string& id : previousSave.recent_matches_completed())
        if (!client::Contains(matches, id) && !newSave.practice_matches().contains(id)) matches.Add()->assign(id);
    // Moves the added ids to the front of the list, where the oldest entries are removed first.
    std::rotate(matches.begin(), matches.begin() + ownCount, matches.end());
}

/// Takes over concluded high-stakes matches, so that their stakes are not won or lost twice.
void AdoptHighStakesMatches(Player& newSave, const Player& previousSave) {
    for (const auto& [id, match] : previousSave.high_stakes().matches())
        if (match.did_conclude()) (*newSave.mutable_high_stakes()->mutable_matches())[id] = match;
}

// --- Reasons why most fields need no trimming

constexpr auto content = "one entry for each content record of a certain type",
               names = "the keys are defined in code or content", bots = "one entry for each of the service's bots",
               trimmedByFeature = "the feature removes old entries",
               resetRegularly = "reset with each board, day, week or season",
               addedManually = "grows only when the player adds an entry",
               legacyField = "only old versions of the game add entries";

constexpr GrowingField growingFields[] = {
    {"Player.counters", names},
    {"Player.wallet", content},
    {"Player.flags", "flags of old events and matches are removed", &TrimFlags},
    {"Player.level_progression_state", content},
    {"Player.device_tokens", addedManually},
    {"Player.recently_completed_puzzles", legacyField},
    {"Player.daily_puzzle_queue", legacyField},
    {"Player.applied_promotion_codes", addedManually},
    {"Player.daily_bonus", content},
    {"Player.rng_state", names},
    {"Player.forced_presentations", content},
    {"Player.claimed_event_rewards", "the latest entries are kept",
     [](Player& player) { KeepLatest(*player.mutable_claimed_event_rewards(), 500); }, &AdoptEventRewards},
    {"Player.ad_ladders", content},
    {"Player.lto_state", content},
    {"Player.daily_puzzle_queue_revised", legacyField},
    {"Player.recent_requests_clicked", trimmedByFeature},
    {"Player.recent_requests_claimed", legacyField},
    {"Player.collectible_timestamps", content},
    {"Player.claimed_event_reward_thresholds", "the latest entries of each event are kept", &TrimEventGoals,
     &AdoptEventGoals},
    {"Player.practice_matches", "the latest entries are kept", &TrimPracticeMatches},
    {"Player.recent_matches_completed", trimmedByFeature, nullptr, &AdoptCompletedMatches},
    {"Player.player_stats", names},
    {"Player.versus_stats", "results against rare opponents are stored in a compact form", &ArchiveRareOpponents},
    {"Player.invite_seen_matches", trimmedByFeature, nullptr,
     [](Player& newSave, const Player& previousSave) {
         newSave.mutable_invite_seen_matches()->MergeFrom(previousSave.invite_seen_matches());
     }},
    {"Player.client_timers", names},
    {"Player.xpromo_cooldown", content},
    {"Player.claimed_xpromos", content},
    {"Player.event_performance_log", trimmedByFeature},
    {"Player.match_coints_awarded", trimmedByFeature, nullptr,
     [](Player& newSave, const Player& previousSave) {
         AddMissing(*newSave.mutable_match_coints_awarded(), previousSave.match_coints_awarded());
     }},
    {"Player.recent_days_turns_played", trimmedByFeature},
    {"Player.expiring_wallet", content},
    {"Player.discounted_resources", trimmedByFeature},
    {"Player.regenerating_resource_state", content},
    {"Player.rewarded_progressive_periodic_ltv", trimmedByFeature},
    {"Player.rewarded_progressive_queued_events", "entries are removed after the player has seen them"},
    {"Player.rewarded_progressive_periodic_ltv_milli_pennies", trimmedByFeature},
    {"Player.seen_motds", "the latest entries are kept",
     [](Player& player) { KeepLatest(*player.mutable_seen_motds(), 500); }},
    {"Player.rewarded_motds", "the latest entries are kept",
     [](Player& player) { KeepLatest(*player.mutable_rewarded_motds(), 500); }},
    {"Player.last_recorded_experiment_state", names},
    {"Player.experiment_overrides", names},
    {"Player.league_rewards", "the service reports only the last ten seasons",
     [](Player& player) { KeepHighest(*player.mutable_league_rewards(), 100, byKey); },
     [](Player& newSave, const Player& previousSave) {
         *newSave.mutable_league_rewards() = previousSave.league_rewards();
     }},
    {"Player.achievement_states", content},
    {"Player.level_state", content},
    {"Player.match_friends", trimmedByFeature},
    {"Player.second_chance_timestamps", trimmedByFeature},
    {"Player.achievement_group_states", content},
    {"Player.turns_completed_per_day", legacyField},
    {"Player.engagement_mod_values", names},
    {"Player.match_opponent_win_streaks", "entries of finished matches are removed",
     [](Player& player) { KeepHighest(*player.mutable_match_opponent_win_streaks(), maxMatchEntries, byKey); },
     [](Player& newSave, const Player& previousSave) {
         AddMissing(*newSave.mutable_match_opponent_win_streaks(), previousSave.match_opponent_win_streaks());
     }},
    {"Player.rv_before_turn_per_day", resetRegularly},
    {"Player.notification_topic_states", trimmedByFeature},
    {"Player.collection_event_states", content},
    {"Player.duel_journey_boss_counts", content},
    {"Player.pick_prize_states", content},
    {"Player.wordly_board_states", content},
    {"Player.bot_match_difficulty", "entries of finished matches are removed",
     [](Player& player) { KeepHighest(*player.mutable_bot_match_difficulty(), maxMatchEntries, byKey); },
     [](Player& newSave, const Player& previousSave) {
         AddMissing(*newSave.mutable_bot_match_difficulty(), previousSave.bot_match_difficulty());
     }},
    {"Player.turn_counters", names},
    {"Player.ftue_levels", content},
    {"Player.profile_pictures_reported", addedManually},
    {"Player.prize_wheel_owned_spins_by_etid", content},
    {"Player.draft_states", trimmedByFeature},
    {"Player.pending_rewards", "limited to 100 entries"},
    {"Player.team_event_states", trimmedByFeature},
    {"Player.experiment_states", names},
    {"Player.completed_tasks", content},
    {"Player.completed_decoration_worlds", content},
    {"Player.ad_revenue_records", names},
    {"Player.rewarded_offers_celebrated", content},
    {"Player.rewarded_dev_faked_adjust_ids", addedManually},
    {"Player.trusted_gains", "the latest entries of each type are kept", &TrimGains,
     [](Player& newSave, const Player&) { RemoveEventPrizes(newSave); }},
    {"Player.replaced_runs", trimmedByFeature},
    {"Player.streak_utc_offsets", names},

    {"AchievementState.locked_in_tier_goals", content},
    {"AchievementGroupState.last_seen_counter", content},
    {"AchievementGroupState.active_achievement_etids", content},
    {"AdRevenueRecords.records", trimmedByFeature},
    {"BotDelayState.bot_delay_states", bots},
    {"ClaimedLeagueReward.resource_grants", content},
    {"ClaimedLeagueReward.other_grants", content},
    {"CollectionEventState.tile_etids", resetRegularly},
    {"CollectionEventState.flags", names},
    {"CosmeticState.owned_tile_styles", content},
    {"CosmeticState.bot_tile_styles", bots},
    {"CosmeticState.rolled_collection_events_for_bots", legacyField},
    {"CosmeticState.parts_inventory", content},
    {"CosmeticAvatarState.owned_avatars", content},
    {"CosmeticEmojiState.using_etids", content},
    {"CosmeticEmojiState.owned_emojis", content},
    {"CosmeticFrameState.owned", content},
    {"CosmeticNameState.owned", content},
    {"DailyBonusState.progress", names},
    {"DailyBonusRandomCardsPersistentState", resetRegularly},
    {"DailyBonusTurnProgressPersistentState", resetRegularly},
    {"DailyPuzzleState", legacyField},
    {"DraftEntryRewardStructure", content},
    {"EntityInstance", "a single content record of the player"},
    {"ExpiringResource.expirations", trimmedByFeature},
    {"ForeignGameState.map", legacyField},
    {"FriendsListState.follower_prompted", "one entry in several days, and each player only once"},
    {"FriendsListState.fb_friends_stat_fired", legacyField},
    {"FriendsListState.bot_add_timers", bots},
    {"FriendsListState.friend_interactions", "the latest entries are kept", &TrimFriendInteractions},
    {"FtueUnlockingFeaturesState.new_dialog_seen_count_by_feature_etid", content},
    {"FtueUnlockingFeaturesState.logged_unlocks_by_feature_etid", content},
    {"Grant", "a single reward"},
    {"HighStakesState.audit_trail", trimmedByFeature},
    {"HighStakesState.matches", "matches that ended long ago are removed", &TrimHighStakesMatches,
     &AdoptHighStakesMatches},
    {"InstallAttributionState.rewarded_installs", "limited by the number of rewards for inviting friends"},
    {"LevelState.unseen_grants", "equal grants are merged"},
    {"LTOState.purchased_etids", content},
    {"ModelEvent", "a single event"},
    {"PendingReward.rewards", content},
    {"PickPrizeState.rewards", resetRegularly},
    {"PointsChestState.picked_indices", resetRegularly},
    {"PointsChestState.picked_grants", resetRegularly},
    {"QuibbletGameState", "a single board"},
    {"RaceModeState.bot_ids", resetRegularly},
    {"RaceModeState.last_bot_scores", resetRegularly},
    {"SeasonalAchievementState.leaderboards", content, nullptr, &AdoptSeasonRankings},
    {"SoloGameState.day_states", resetRegularly},
    {"SoloGameState.solo_matches_completed_by_difficulty", names},
    {"SoloGameState.solo_game_last_used_powerups", resetRegularly},
    {"SoloGameMetaState.stars_earned_per_day", resetRegularly},
    {"SoloGameMetaState.attempts_per_day", resetRegularly},
    {"SoloJourneyLocalState.completed_level_stars", resetRegularly},
    {"SoloQuibbletGameState", "a single board"},
    {"SurvivorModeState.bot_players", resetRegularly},
    {"SurvivorModeState.bot_profiles", resetRegularly},
    {"SurvivorModeState.bot_players_order", resetRegularly},
    {"SurvivorModeState.players_eliminated_last_round", resetRegularly},
    {"TravelWorldState.location_states", content},
    {"TravelWorldState.previous_locations", content},
    {"TravelWorldState.selected_locations", content},
    {"TravelWorldLocationState.pieces_unlocked", content},
    {"VaravState.current_hint_states", resetRegularly},
    {"VaravState.current_entered_words", resetRegularly},
    {"VaravState.current_words", resetRegularly},
    {"WordJumbleState.letters_entered", resetRegularly},
    {"WordJumbleState.hints", resetRegularly},
    {"WordJumbleState.completed_rounds", resetRegularly},
    {"WordJumbleState.revealed_indices", resetRegularly},
    {"WordlyBoardState.board_word_states", "the latest words are kept", &TrimWordlyWords},
    {"WordlyBoardStats.completed_guess_counts", "one entry for each guess of a word"},
    {"WordlyBoardWordState", "a single word"},
};

} // namespace

std::span<const GrowingField> GrowingFields() { return growingFields; }

void TrimRecord(Player& player) {
    for (const GrowingField& field : growingFields)
        if (field.trim) field.trim(player);
}

void AdoptAccountData(Player& newSave, const Player& previousSave) {
    for (const GrowingField& field : growingFields)
        if (field.adoptAccountData) field.adoptAccountData(newSave, previousSave);
}

} // namespace game
