#include "modes/solo/journey/SoloJourneyDialogs.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/journey/SoloJourneyView.h"
#include "platform/core/Dates.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

constexpr const char *featureFlag = "has_seen_solo_journey_new_feature",
                     *tutorialFlag = "has_seen_solo_journey_tutorial",
                     *reminderTimer = "SoloJourneyReminderDialog_timer",
                     *reminderEventFlag = "SoloJourneyReminderDialog_event";
constexpr auto reminderInterval = std::chrono::hours(4);

const game::Player& Record() { return GameState::Player->record; }

Task<bool> DisplayLayout(const char* layout) {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = layout;
    return ShowForAnswer(std::move(parameters));
}

} // namespace

// --- The introduction

bool SoloJourneyNewFeatureDialog::HasSeen() { return game::CheckFlag(Record(), featureFlag); }
bool SoloJourneyNewFeatureDialog::ShouldDisplay() { return IsSoloJourneyActive() && !HasSeen(); }
void SoloJourneyNewFeatureDialog::SetSeen() {
    if (!HasSeen()) WrapErrors(Enqueue(game::CreateSetFlagCommand(featureFlag, 1)));
}
Task<bool> SoloJourneyNewFeatureDialog::Display() {
    SetSeen();
    return DisplayLayout("UI/SoloJourney/SoloJourneyNewFeatureDialog");
}
void SoloJourneyNewFeatureDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloJourneyNewFeatureDialog::OnConfirmClicked>();
}

// --- The reminder

bool SoloJourneyReminderDialog::ShouldDisplay() {
    if (!IsSoloJourneyActive() || !SoloJourneyNewFeatureDialog::HasSeen() || ServiceLocator::SoloJourney->IsComplete())
        return false;
    const int eventId = ServiceLocator::SoloJourney->GetEventInstance()->Id32();
    if (game::GetFlag(Record(), reminderEventFlag, -1) == eventId)
        return platform::ToUnixTime(GameTime::Now()) >= double(game::GetTimer(Record(), reminderTimer));
    WrapErrors(Enqueue(game::CreateSetFlagCommand(reminderEventFlag, eventId)));
    ResetTimer();
    return false;
}
void SoloJourneyReminderDialog::ResetTimer() {
    WrapErrors(Enqueue(game::CreateSetTimerCommand(reminderTimer, GameTime::Now() + reminderInterval)));
}
Task<bool> SoloJourneyReminderDialog::Display() {
    ResetTimer();
    return DisplayLayout("UI/SoloJourney/SoloJourneyReminderDialog");
}
void SoloJourneyReminderDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloJourneyReminderDialog::progress, &SoloJourneyReminderDialog::OnConfirmClicked>();
}

void SoloJourneyReminderDialog::Show() {
    if (!IsSoloJourneyActive()) return; // the journey ended before the dialog opened
    auto& journey = *ServiceLocator::SoloJourney;
    const int levels = int(journey.GetLevels().size());
    SafeSetText(progress, game::General, "solo_journey_reminder_body",
                {{"level", std::to_string(std::min(journey.GetState().progress() + 1, levels))},
                 {"levels", std::to_string(levels)},
                 {"time", FormatTimeLeft(journey.GetCurSoloJourneyEvent()->endsOn - GameTime::Now(), 2)}});
}

// --- The rules

bool SoloJourneyTutorialDialog::ShouldDisplay() {
    return IsSoloJourneyActive() && !game::CheckFlag(Record(), tutorialFlag);
}
Task<bool> SoloJourneyTutorialDialog::Display() {
    if (!game::CheckFlag(Record(), tutorialFlag)) WrapErrors(Enqueue(game::CreateSetFlagCommand(tutorialFlag, 1)));
    return DisplayLayout("UI/SoloJourney/SoloJourneyTutorialDialog");
}

Task<bool> PromptSoloJourney(HomeArrival) {
    bool isAccepted = false;
    if (SoloJourneyNewFeatureDialog::ShouldDisplay())
        isAccepted = co_await SoloJourneyNewFeatureDialog::Display();
    else if (SoloJourneyReminderDialog::ShouldDisplay())
        isAccepted = co_await SoloJourneyReminderDialog::Display();
    else
        co_return false;
    if (isAccepted) co_await SoloJourneyView::Open("popup");
    co_return true;
}

} // namespace client
