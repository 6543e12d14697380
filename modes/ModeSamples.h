#pragma once

#include "app/TimeManager.h"
#include "modes/brain_challenge/BrainRules.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "state/PuzzleDates.h"

namespace client {

/// Unlocks the features that need at most `turns` turns. Marks all features as seen, so that no announcement covers the
/// sample.
inline void UnlockFeatures(game::LivePlayer& player, int turns) {
    game::IncTurnsCompletedForFeatures(player, turns);
    auto& seen =
        *player.record.mutable_ftue_unlocking_features_state()->mutable_new_dialog_seen_count_by_feature_etid();
    for (const auto* feature : player.Templates().GetEntityTemplatesByTag(game::Feature))
        seen[feature->entity_template_id()] = 1;
    (*player.record.mutable_flags())[game::BrainStartSeenFlag] = 1;
    for (const int message : {1010, 1011, 1020, 1021, 1030, 1031}) player.record.add_seen_motds(message);
    /// Suppresses today's event announcements.
    (*player.record.mutable_flags())["event_told_on_day"] = game::LocalDayNumber(GameTime::Now());
}
inline void UnlockAllFeatures(game::LivePlayer& player) { UnlockFeatures(player, 1000); }

} // namespace client
