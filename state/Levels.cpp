#include "state/Levels.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

constexpr int MaxGrantsBeforeFlatten = 3;

/// Finds the level tracks that the player has unlocked. Once found, a track counts as unlocked until the session ends.
struct LevelTracks {
    explicit LevelTracks(LivePlayer& player) : player(player) {}

    const std::vector<int>& FindUnlocked(Time now) {
        for (const EntityTemplate* record : player.Templates().GetEntityTemplatesByTag(LevelConfig, true)) {
            const int etid = record->entity_template_id();
            if (client::Contains(tracks, etid)) continue;
            const auto* feature = FindComponent<FeatureComponent>(record);
            if (!FindComponent<LevelComponent>(record) || !feature) {
                logger.Error("{} had a level config tag but was not a feature with levels", etid);
                continue;
            }
            if (CheckUnlock(RequirementsOf(*feature), player, now)) tracks.push_back(etid);
        }
        return tracks;
    }

    LivePlayer& player;
    std::vector<int> tracks;
};

const LevelComponent& LevelsOf(const LivePlayer& player, int trackEtid) {
    const auto* levels = FindComponent<LevelComponent>(player, trackEtid);
    return levels ? *levels : LevelComponent::default_instance();
}

/// Returns the threshold of the next level. Returns null if `level` is the last one, or beyond it, which is possible in
/// a record saved by another version.
const LevelThreshold* FindNextLevel(const LevelComponent& track, int level) {
    return level >= 0 && level < track.levels_size() - 1 ? &track.levels(level + 1) : nullptr;
}

void DoLevelUp(LivePlayer& player, int trackEtid, Time now) {
    const LevelComponent& track = LevelsOf(player, trackEtid);
    LevelState& state = (*player.record.mutable_level_state())[trackEtid];
    const int levelBefore = state.level_index();
    while (const LevelThreshold* next = FindNextLevel(track, state.level_index())) {
        if (state.xp_in_level() < next->threshold()) break;
        state.set_level_index(state.level_index() + 1);
        state.set_xp_in_level(state.xp_in_level() - next->threshold());
        state.mutable_unseen_grants()->MergeFrom(next->rewards());
        if (state.unseen_grants_size() > MaxGrantsBeforeFlatten) {
            const auto joined = FlattenLevelUpGrants(state.unseen_grants());
            state.mutable_unseen_grants()->Assign(joined.begin(), joined.end());
        }
    }
    if (state.level_index() == levelBefore) return;

    LevelUpModelEvent event;
    event.set_level_config_etid(trackEtid);
    player.Raise(std::move(event));
    SyncProgressionScore(player, now);
    FeatureHooks::UpdateProfileMeta();
}

void CheckLevelUps(LivePlayer& player, Time now) {
    player.Get<LevelTracks>().tracks.clear();
    const std::vector<int> unlockedTracks = player.Get<LevelTracks>().FindUnlocked(now);
    for (const int track : unlockedTracks)
        if (player.record.level_state().contains(track)) DoLevelUp(player, track, now);
    SyncProgressionScore(player, now);
}

} // namespace

void OnResourceAdded(LivePlayer& player, int resourceEtid, int amount, Time now) {
    const std::vector<int> unlockedTracks = player.Get<LevelTracks>().FindUnlocked(now);
    for (const int track : unlockedTracks) {
        if (LevelsOf(player, track).xp_currency_id() != resourceEtid) continue;
        LevelState& state = (*player.record.mutable_level_state())[track];
        state.set_xp_in_level(state.xp_in_level() + amount);
        DoLevelUp(player, track, now);
    }
}

int GetLevelIndex(const Player& player, int trackEtid) {
    const auto state = player.level_state().find(trackEtid);
    return state == player.level_state().end() ? 0 : state->second.level_index();
}

int GetDisplayedLevelIndex(const Player& player, int trackEtid) {
    const auto state = player.level_state().find(trackEtid);
    if (state == player.level_state().end()) return 0;
    const int level = state->second.level_index();
    return state->second.unseen_grants().empty() ? level : std::min(level, state->second.seen_level_index());
}

int GetNextLevelThreshold(LivePlayer& player, int trackEtid, Time now) {
    if (!client::Contains(player.Get<LevelTracks>().FindUnlocked(now), trackEtid)) return 0;
    const auto* next = FindNextLevel(LevelsOf(player, trackEtid), GetLevelIndex(player, trackEtid));
    return next ? next->threshold() : 0;
}

LevelProgress GetLevelProgress(LivePlayer& player, int trackEtid, Time now) {
    if (const int displayedLevel = GetDisplayedLevelIndex(player.record, trackEtid);
        displayedLevel < GetLevelIndex(player.record, trackEtid)) {
        const auto* reached = FindNextLevel(LevelsOf(player, trackEtid), displayedLevel);
        const int goal = reached ? reached->threshold() : 0;
        return {goal, goal};
    }
    const int goal = GetNextLevelThreshold(player, trackEtid, now);
    const auto state = player.record.level_state().find(trackEtid);
    return {goal > 0 && state != player.record.level_state().end() ? state->second.xp_in_level() : 0, goal};
}

int SyncProgressionScore(LivePlayer& player, Time now) {
    const int score = GetResourceValue(player, KnownETs::ScoreCurrency, now), difference = PlayerLevel(player) - score;
    if (difference == 0) return score;
    return GrantResource(player, KnownETs::ScoreCurrency, difference, now, GrantContextType::LevelSyncing);
}

int PlayerLevel(const Player& player) { return GetLevelIndex(player, KnownETs::FeaturePlayerLevel) + 1; }

std::vector<Grant> FlattenLevelUpGrants(const google::protobuf::RepeatedPtrField<Grant>& grants) {
    std::vector<Grant> others, resources, expiring;
    const auto join = [](std::vector<Grant>& sums, const Grant& grant) {
        const auto same = std::ranges::find_if(sums, [&](const Grant& sum) {
            return sum.grant_subject_id() == grant.grant_subject_id() &&
                   sum.expiring_seconds() == grant.expiring_seconds();
        });
        Grant& sum = same != sums.end() ? *same : sums.emplace_back();
        sum.set_grant_type(grant.grant_type());
        sum.set_grant_subject_id(grant.grant_subject_id());
        sum.set_expiring_seconds(grant.expiring_seconds());
        sum.set_grant_amount(sum.grant_amount() + grant.grant_amount());
    };
    for (Grant grant : grants) {
        if (grant.grant_type() == ResourceGrant) {
            grant.clear_expiring_seconds();
            join(resources, grant);
        } else if (grant.grant_type() == ExpiringResourceGrant)
            join(expiring, grant);
        else
            others.push_back(std::move(grant));
    }
    // Groups the expiring grants by resource.
    std::vector<int> resourceOrder;
    for (const Grant& grant : expiring)
        if (!client::Contains(resourceOrder, grant.grant_subject_id()))
            resourceOrder.push_back(grant.grant_subject_id());
    std::ranges::stable_sort(expiring, {}, [&](const Grant& grant) {
        return std::ranges::find(resourceOrder, grant.grant_subject_id()) - resourceOrder.begin();
    });
    for (auto* list : {&resources, &expiring}) std::ranges::move(*list, std::back_inserter(others));
    return others;
}

PlayerCommand CreateAcknowledgeLevelUpCommand(int trackEtid) {
    AcknowledgeLevelUpCommand payload;
    payload.set_level_config_id(trackEtid);
    return Command(std::move(payload));
}

PlayerCommand CreateCheckLevelUpsCommand() { return Command(AcknowledgeLevelUpCommand()); }

PlayerCommandResult ExecuteCommand(const AcknowledgeLevelUpCommand& command, CommandScope& scope) {
    const int track = command.level_config_id();
    if (track == 0) {
        CheckLevelUps(scope.player, scope.now);
        return OkResult();
    }
    if (!FindComponent<LevelComponent>(scope.player, track))
        return ErrorResult(fmt::format("no level config for etid {}", track));
    auto& states = *scope.player.record.mutable_level_state();
    const auto entry = states.find(track);
    if (entry == states.end()) return ErrorResult(fmt::format("no level state for etid {}", track));
    LevelState& state = entry->second;
    if (state.seen_level_index() >= state.level_index())
        return ErrorResult(fmt::format(
            "seen level index must be less than actual level index to acknowledge level up for etid {}", track));

    state.set_seen_level_index(state.level_index());
    google::protobuf::RepeatedPtrField<Grant> rewards;
    // Empties the list first. A reward may cause another level-up, which adds new rewards to the list.
    rewards.Swap(state.mutable_unseen_grants());
    ProcessGrants(scope.player, rewards, scope.now, scope.CreateContext(GrantContextType::LevelUp));
    return OkResult();
}

void AddLevelCommands(CommandTable& commands) {
    commands.Add<AcknowledgeLevelUpCommand>();
    MarkAutomatic<AcknowledgeLevelUpCommand>();
}

} // namespace game
