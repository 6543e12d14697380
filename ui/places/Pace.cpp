#include "ui/places/Pace.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/places/AdPacing.h"
#include "ui/places/ForcedPresentations.h"

namespace client {

static constexpr const char* eventAnnouncedFlag = "event_told_on_day";

/// Returns the id of the content record for this kind of prompt. The records are in data/templates/pace.
static int GetRecordId(PromptKind kind) { return game::KnownETs::FirstPromptKind + int(kind); }

bool MayOpenPrompt(PromptKind kind) {
    // Tests and screenshots turn tutorials off, and then prompts may open at any time.
    return GameState::Player &&
           (kind == PromptKind::Due || game::FeatureHooks::AreTutorialsAndLimitsOff || ShouldShow(GetRecordId(kind)));
}

void RecordPrompt(PromptKind kind, bool wasAccepted) {
    if (!GameState::Player) return;
    // Records accepted help as PromptKind::Due, which has no cooldown. Only refused help starts the cooldown of
    // PromptKind::Help.
    const int recordId = GetRecordId(kind == PromptKind::Help && wasAccepted ? PromptKind::Due : kind);
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialViewedCommand(GameState::Player->record, "", recordId)));
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialResultCommand(GetRecordId(kind), wasAccepted)));
}

bool HasPromptOpenedRecently() {
    constexpr std::int64_t recentSeconds = 60;
    // This timer stores when a prompt last opened automatically. It is defined in data/templates/pace.
    const auto lastPromptTime = game::GetTimer(*GameState::Player, "AdTunSC_unasked");
    const auto elapsedSeconds = std::int64_t(platform::ToUnixTime(GameTime::Now())) - lastPromptTime;
    return elapsedSeconds >= 0 && elapsedSeconds < recentSeconds;
}

int MaxNewsBadges() {
    if (!GameState::Player || game::FeatureHooks::AreTutorialsAndLimitsOff) return std::numeric_limits<int>::max();
    // Allows one badge for each recent day of play, so new players see only a few. The list contains the days before
    // today, so 1 is added for today.
    const int days = 1 + GameState::Player->record.recent_days_turns_played_size();
    return days - int(HasPromptOpenedRecently());
}

static int GetTodayNumber() { return game::LocalDayNumber(GameTime::Now()); }

bool MayOpenEventPrompt() {
    return MayOpenPrompt(PromptKind::News) &&
           game::IsNewDay(GetTodayNumber(), game::GetFlag(GameState::Player->record, eventAnnouncedFlag, -9));
}

bool HasStartedRecently(platform::Time startTime) { return GameTime::Now() - startTime < std::chrono::days(3); }

void RecordEventPrompt() {
    RecordPrompt(PromptKind::News);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(eventAnnouncedFlag, GetTodayNumber())));
}

} // namespace client
