#include "ui/places/ForcedPresentations.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/Flags.h"

namespace game {

std::string GetTimerName(const AdTuningSharedCooldown& cooldown) { return "AdTunSC_" + cooldown.name(); }

PlayerCommand CreateRecordForcedInterstitialViewedCommand(const Player& player, std::string placementId, int etid) {
    RecordForcedInterstitialViewedCommand command;
    command.set_placement_id(std::move(placementId));
    command.set_entity_template_id(etid);
    command.set_ads_step_count(player.turns_completed());
    return Command(std::move(command));
}

PlayerCommand CreateRecordForcedInterstitialResultCommand(int etid, bool accepted) {
    RecordForcedInterstitialResultCommand command;
    command.set_entity_template_id(etid);
    command.set_result(accepted);
    return Command(std::move(command));
}

PlayerCommandResult ExecuteCommand(const RecordForcedInterstitialViewedCommand& command, CommandScope& scope) {
    const int etid = command.entity_template_id();
    Player& player = scope.player.record;
    const auto now = ToTimestamp(scope.now);
    logger.Info("Recording player viewed a forced interstitial {}", command.placement_id());

    auto& history = *player.mutable_player_history();
    if (etid == KnownETs::InterstitialAdEtid) {
        history.set_forced_interstitials_seen(history.forced_interstitials_seen() + 1);
        player.set_ads_last_forced_step_count(command.ads_step_count());
        *player.mutable_ads_last_forced_timestamp() = now;
        player.set_ads_daily_interstitial_count(player.ads_daily_interstitial_count() + 1);
    } else if (etid == KnownETs::HighCpmInterstitialAdEtid) {
        history.set_forced_interstitials_seen(history.forced_interstitials_seen() + 1);
        player.set_highcpm_ads_last_forced_step_count(command.ads_step_count());
        *player.mutable_highcpm_ads_last_forced_timestamp() = now;
    }
    auto& presentation = (*player.mutable_forced_presentations())[etid];
    presentation.set_levels_since_last_forced_interstitial(0);
    presentation.set_turns_since_last_forced_interstitial(0);
    *presentation.mutable_last_forced_interstitial() = now;

    if (!scope.player.Templates().GetEntityTemplateById(etid)) {
        logger.Error("RecordForcedInterstitialViewedCommand - failed to look up etid, won't log shared cooldown: {}",
                     etid);
    } else if (const auto* tuning = FindComponent<AdTuningComponent>(scope.player, etid)) {
        for (const auto& cooldown : tuning->shared_cooldowns())
            SetTimer(scope.player, GetTimerName(cooldown), std::int64_t(ToUnixTime(scope.now)));
    }
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const RecordForcedInterstitialResultCommand& command, CommandScope& scope) {
    logger.Info("Executing RecordForcedInterstitialResult command.");
    auto& presentation = (*scope.player.record.mutable_forced_presentations())[command.entity_template_id()];
    presentation.set_reject_streak(command.result() ? 0 : presentation.reject_streak() + 1);
    return OkResult();
}

void AddForcedPresentationCommands(CommandTable& commands) {
    commands.Add<RecordForcedInterstitialViewedCommand>(SavePolicy::Deferred);
    commands.Add<RecordForcedInterstitialResultCommand>(SavePolicy::Deferred);
}

} // namespace game
