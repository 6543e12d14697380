#include "state/Feature.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerActions.h"
#include "state/PuzzleDates.h"

namespace game {

namespace {
const platform::Log unlockedLog("game.LogFeatureUnlockedCommand");

bool IsUnlockLogged(const Player& player, int featureEtid) {
    const auto& logged = player.ftue_unlocking_features_state().logged_unlocks_by_feature_etid();
    const auto entry = logged.find(featureEtid);
    return entry != logged.end() && entry->second;
}

std::string UnlockTimer(int featureEtid) { return fmt::format("feature_unlocked_{}", featureEtid); }
constexpr std::int64_t newFeatureSeconds = 2 * 24 * 60 * 60;
} // namespace

PlayerCommand CreateLogFeatureUnlockedCommand(int featureEtid) {
    LogFeatureUnlockedCommand payload;
    payload.set_feature_entity_template_id(featureEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const LogFeatureUnlockedCommand& command, CommandScope& scope) {
    const int etid = command.feature_entity_template_id();
    unlockedLog.Info("Logging Feature Unlocked for feature {}", etid);
    // IsUnlocked enqueues this command again until the first one has run. Only the first one counts.
    if (IsUnlockLogged(scope.player, etid)) return OkResult();
    using client::StatsProp;
    client::Stats::Count(client::StatsAction::feature_unlocked,
                         {{StatsProp::entity_template_name, scope.player.Templates().GetEntityTemplateName(etid)},
                          {StatsProp::turns, GetTurnsCompletedForFeatures(scope.player)}});
    auto& state = *scope.player.record.mutable_ftue_unlocking_features_state();
    (*state.mutable_logged_unlocks_by_feature_etid())[etid] = true;
    SetTimer(scope.player, UnlockTimer(etid), ToTimestamp(scope.now).seconds());
    return OkResult();
}

bool WasFeatureUnlocked(const Player& player, int featureEtid) { return IsUnlockLogged(player, featureEtid); }

bool WasFeatureUnlockedDaysAgo(const Player& player, int featureEtid, Time now) {
    return IsUnlockLogged(player, featureEtid) &&
           GetTimeSinceTimer(player, UnlockTimer(featureEtid), now) > newFeatureSeconds;
}

bool WasFeatureUnlockedBeforeToday(const Player& player, int featureEtid, Time now) {
    const Time midnight = NextLocalMidnight(now, -1);
    return IsUnlockLogged(player, featureEtid) && GetTimeSinceTimer(player, UnlockTimer(featureEtid), now) >
                                                      std::chrono::ceil<std::chrono::seconds>(now - midnight).count();
}

bool HasSeenNewFeatureDialog(const Player& player, int featureEtid) {
    const auto& seen = player.ftue_unlocking_features_state().new_dialog_seen_count_by_feature_etid();
    const auto entry = seen.find(featureEtid);
    return entry != seen.end() && entry->second > 0;
}

PlayerCommand CreateMarkGenericNewFeatureDialogSeenCommand(int featureEtid) {
    MarkGenericNewFeatureDialogSeenCommand payload;
    payload.set_feature_entity_template_id(featureEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkGenericNewFeatureDialogSeenCommand& command, CommandScope& scope) {
    const int etid = command.feature_entity_template_id();
    unlockedLog.Info("Marking Generic New Feature Dialog Seen for feature {}", etid);
    auto& state = *scope.player.record.mutable_ftue_unlocking_features_state();
    ++(*state.mutable_new_dialog_seen_count_by_feature_etid())[etid];
    return OkResult();
}

bool IsNewFeature(const LivePlayer& player, int featureEtid) {
    const auto* feature = FindComponent<FeatureComponent>(player, featureEtid);
    return feature && ToUnixTime(ToTime(player.record.install_date())) < feature->release_timestamp();
}

void AddFeatureCommands(CommandTable& commands) {
    commands.Add<LogFeatureUnlockedCommand>();
    MarkAutomatic<LogFeatureUnlockedCommand>();
    commands.Add<MarkGenericNewFeatureDialogSeenCommand>(SavePolicy::Deferred);
}

} // namespace game

namespace client {

namespace {
const platform::Log featureLog("client.FeatureManager");
}

bool Feature::IsUnlocked(int featureEtid) {
    const auto& player = GameState::Player;
    if (!player || !game::CheckFeature(*player, featureEtid, GameTime::Now())) return false;
    if (!game::IsUnlockLogged(*player, featureEtid))
        platform::WrapErrors(Enqueue(game::CreateLogFeatureUnlockedCommand(featureEtid)));
    return true;
}

bool Feature::IsVisible(int featureEtid) {
    const auto& player = GameState::Player;
    return player && game::CheckFeatureVisibility(*player, featureEtid, GameTime::Now());
}

void Feature::MarkOpened(int featureEtid) {
    if (!GameState::Player || game::HasSeenNewFeatureDialog(GameState::Player->record, featureEtid)) return;
    platform::WrapErrors(Enqueue(game::CreateMarkGenericNewFeatureDialogSeenCommand(featureEtid)));
}

void FeatureManager::Init(const game::LivePlayer& player) {
    features.clear();
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Feature)) {
        const int etid = record->entity_template_id();
        if (game::FindComponent<game::FeatureComponent>(record))
            features.insert(etid);
        else
            featureLog.Error("{} had a feature tag but was not a feature", etid);
    }
    featureLog.Info("Completed loading features, loaded {} features", features.size());
}

bool FeatureManager::IsFeatureUnlocked(int featureEtid) const {
    const auto& player = GameState::Player;
    if (!player || !features.contains(featureEtid)) {
        featureLog.Error("Unknown feature {}", featureEtid);
        return false;
    }
    const auto* feature = game::FindComponent<game::FeatureComponent>(*player, featureEtid);
    return feature && game::CheckUnlock(game::RequirementsOf(*feature), *player, GameTime::Now());
}

} // namespace client
