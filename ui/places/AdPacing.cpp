#include "ui/places/AdPacing.h"

#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/AdRevenue.h"
#include "state/Flags.h"
#include "state/Requirements.h"
#include "ui/places/ForcedPresentations.h"

namespace game {

namespace {

constexpr int maxIntervalSeconds = 86'400; // maximum time between two prompts after several refusals

const AdTuningComponent& SelectTuning(const LivePlayer& player, const AdTuningComponent& defaultTuning, Time now) {
    const auto experimentalTuning =
        std::ranges::find_if(defaultTuning.experimental_tuning(), [&](const AdTuningComponent& tuning) {
            return bool(CheckRequirements(tuning.requirements(), player, now));
        });
    return experimentalTuning == defaultTuning.experimental_tuning().end() ? defaultTuning : *experimentalTuning;
}

const AdTuningOption* FindOption(const LivePlayer& player, const AdTuningComponent& tuning, Time now) {
    for (const AdTuningOption& option : tuning.tuning_options())
        if (CheckRequirements(option.requirements(), player, now)) return &option;
    return nullptr;
}

/// Whether the player has unlocked interstitials or the banner. Always true for other prompts.
bool IsUnlocked(const LivePlayer& player, int etid, Time now) {
    if (etid != KnownETs::InterstitialAdEtid && etid != KnownETs::MainAdBarEtid) return true;
    const auto* feature = FindComponent<FeatureComponent>(player, etid);
    return !feature || CheckUnlock(RequirementsOf(*feature), player, now);
}

/// Returns the number of seconds after which a prompt may open again. It can grow while the player keeps refusing.
int GetPromptInterval(const LivePlayer& player, const AdTuningComponent& tuning, int rejectStreak, Time now) {
    if (const AdTuningOption* option = FindOption(player, tuning, now)) return option->seconds_between_force();
    const int refusalsOverThreshold = rejectStreak - tuning.min_reject_streak_for_inc();
    if (!tuning.inc_seconds_between_force() || refusalsOverThreshold < 0) return tuning.seconds_between_force();
    return int(
        std::min<double>(maxIntervalSeconds, std::pow(2., refusalsOverThreshold + 1) * tuning.seconds_between_force()));
}

AdPromptResult CheckForcedPacing(const LivePlayer& player, const AdTuningComponent& tuning, int etid, Time now) {
    const auto& presentations = player.record.forced_presentations();
    const auto found = presentations.find(etid);
    const auto& state = found == presentations.end() ? ForcedPresentationState::default_instance() : found->second;
    if (!state.has_last_forced_interstitial()) return {true, "Showing ad since we never have for this user before"};
    const auto elapsed = now - ToTime(state.last_forced_interstitial());
    const double seconds = platform::Seconds(elapsed).count();
    if (elapsed < platform::TimeSpan() ||
        elapsed >= std::chrono::seconds(GetPromptInterval(player, tuning, state.reject_streak(), now)))
        return {true, fmt::format("Showing ad - has been {:.1f} seconds since we last forced an ad", seconds)};
    const int turns = state.turns_since_last_forced_interstitial(),
              levels = state.levels_since_last_forced_interstitial();
    if (tuning.min_turns_between_force() > 0 && turns >= tuning.min_turns_between_force())
        return {true, fmt::format("Showing ad - has been {} turns since we last forced", turns)};
    if (tuning.min_levels_between_force() > 0 && levels >= tuning.min_levels_between_force())
        return {true, fmt::format("Showing ad - has been {} levels since we last forced", levels)};
    return {false,
            fmt::format("Ad was not shown because it has been too recently shown to this player {:.1f}s", seconds)};
}

} // namespace

AdPromptResult ShouldShow(const LivePlayer& player, int etid, Time now, platform::Seconds sinceAppStart) {
    if (!player.Templates().GetEntityTemplateById(etid)) return {false, "Entity Template was null"};
    const auto* defaultTuning = FindComponent<AdTuningComponent>(player, etid);
    if (!defaultTuning) return {true, "No AdTuning Component, assume permissive"};
    const AdTuningComponent& tuning = SelectTuning(player, *defaultTuning, now);
    if (!tuning.is_internal()) {
        if (!client::GameConstants::AreAdsEnabled) return {false, "Ads aren't enabled by game constants"};
        if (AreAdsDisabled(player)) return {false, "Player had ads disabled"};
    }
    if (&tuning == defaultTuning && !IsUnlocked(player, etid, now)) return {false, "Player has not unlocked ads yet"};
    if (sinceAppStart < std::chrono::seconds(tuning.min_seconds_since_app_start()))
        return {false, "Player has not played enough yet to encounter it"};
    for (const auto& cooldown : tuning.shared_cooldowns()) {
        const std::string timer = GetTimerName(cooldown);
        const std::int64_t remainingSeconds =
            GetTimer(player, timer) + cooldown.seconds() - std::int64_t(ToUnixTime(now));
        // A remaining time that is longer than the whole cooldown comes from a wrong clock, so the timer is ignored.
        if (remainingSeconds > 0 && remainingSeconds <= cooldown.seconds())
            return {false, "Shared Cooldown timer is not yet up: " + timer};
    }
    if (!tuning.is_forced()) return {true, "Ad was not forced"};
    return CheckForcedPacing(player, tuning, etid, now);
}

int GetAdIntervalTimeSeconds(const LivePlayer& player, int etid, Time now) {
    const auto* defaultTuning = FindComponent<AdTuningComponent>(player, etid);
    if (!defaultTuning) return -1;
    const AdTuningComponent& tuning = SelectTuning(player, *defaultTuning, now);
    if (&tuning == defaultTuning && !IsUnlocked(player, etid, now)) return -1;
    const AdTuningOption* option = FindOption(player, tuning, now);
    return option ? option->seconds_between_force() : tuning.seconds_between_force();
}

} // namespace game

namespace client {

game::AdPromptResult ShouldShow(int etid) {
    return game::ShouldShow(*GameState::Player, etid, GameTime::Now(), platform::MainLoop::Get().RealTime());
}

} // namespace client
