#include "lobby/feature_unlock/FeatureUnlocks.h"

#include "lobby/login_calendar/LoginCalendar.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"

namespace game {

namespace {

int CalendarVariant() { return client::GetExperimentVariant(ExperimentNames::FeatureDailyLoginCalendar); }

} // namespace

std::int64_t UnlockDayOf(const FeatureUnlockConfig& config) {
    switch (CalendarVariant()) {
    case 3: return config.days_unlock_variant_3();
    case 4: return config.days_unlock_variant_4();
    case 5: return config.days_unlock_variant_5();
    case 6: return config.days_unlock_variant_6();
    default: return config.days_unlock();
    }
}

bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid) {
    const EntityTemplate* record = player.Templates().GetEntityTemplateById(featureEtid);
    if (!record) {
        logger.Error("Tried to check ftue feature unlocked requirement for null et: {}, returning false", featureEtid);
        return false;
    }
    const auto* feature = FindComponent<FeatureComponent>(record);
    if (!feature || !feature->has_feature_unlock_config()) {
        logger.Error("Tried to check ftue feature unlocked requirement with no unlock config: {}, returning true",
                     player.Templates().GetEntityTemplateName(featureEtid));
        return true;
    }
    const FeatureUnlockConfig& config = feature->feature_unlock_config();
    const std::int64_t days = UnlockDayOf(config);
    return GetTurnsCompletedForFeatures(player) >= config.turns_unlock() ||
           (days > 0 && player.record.daily_login_calendar_state().claimed_day() >= days) ||
           WasFeatureUnlocked(player, featureEtid);
}

int TurnsUntilUnlocked(const LivePlayer& player, int featureEtid) {
    const auto* feature = FindComponent<FeatureComponent>(player, featureEtid);
    const int turns = feature ? feature->feature_unlock_config().turns_unlock() : 0;
    return std::max(0, turns - GetTurnsCompletedForFeatures(player));
}

bool UnlocksTomorrow(const LivePlayer& player, int featureEtid, Time now) {
    const auto* feature = FindComponent<FeatureComponent>(player, featureEtid);
    return feature && HasLoginCalendar(player.record) && CalendarVariant() > 0 &&
           !IsNextCalendarDayDue(player.record, now) &&
           UnlockDayOf(feature->feature_unlock_config()) ==
               player.record.daily_login_calendar_state().claimed_day() + 1;
}

} // namespace game
