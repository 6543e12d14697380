#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Tells once that there are journeys.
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

/// Reminds of a journey that runs, every four hours at most.
class SoloJourneyReminderDialog : public AnswerDialog<bool> {
public:
    /// The first time for each journey it only begins to wait.
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    static void ResetTimer();
    void Show() override;
    void OnConfirmClicked() { CloseWith(true); }

    platform::Ref<platform::Text> progress;
};

/// Explains journeys.
class SoloJourneyTutorialDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d) { AnswerDialog::Describe(d); }
};

/// For arrivals at home: introduces the journey, or reminds of it.
platform::Task<bool> PromptSoloJourney(HomeArrival arrival);

} // namespace client
