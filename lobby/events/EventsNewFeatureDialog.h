#pragma once

#include "ui/BaseDialog.h"

namespace client {

/// Tells once that there is a page of events, and leads there.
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
