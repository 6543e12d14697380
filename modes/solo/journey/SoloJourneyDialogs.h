#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Announces the solo journey. Shown only once.
class SoloJourneyNewFeatureDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static bool HasSeen();
    static void SetSeen();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnConfirmClicked() { CloseWith(true); }
};

/// Reminds the player of the running journey, at most every four hours.
class SoloJourneyReminderDialog : public AnswerDialog<bool> {
public:
    /// Whether the reminder is due. The first call for each journey returns false and starts the four-hour timer.
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    static void ResetTimer();
    void Show() override;
    void OnConfirmClicked() { CloseWith(true); }

    platform::Ref<platform::Text> progress;
};

class SoloJourneyTutorialDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d) { AnswerDialog::Describe(d); }
};

/// Shows the announcement of the journey or a reminder on the home screen, if one is due. If the player accepts, opens
/// the journey. Returns whether a dialog was shown.
platform::Task<bool> PromptSoloJourney(HomeArrival arrival);

} // namespace client
