#pragma once

#include "ui/BaseDialog.h"

namespace client {

/// Announces the events page, and opens that page when the dialog is closed. Shown once.
class EventsNewFeatureDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static void SetSeen();
    static platform::Task<void> Display();
    static void Describe(platform::Description& d);

private:
    void OnConfirmClicked() { CloseWith(true); }
};

} // namespace client
