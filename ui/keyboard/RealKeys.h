#pragma once

#include "platform/input/PointerEvents.h"

namespace client {

/// Takes what is typed on a desk's keyboard as long as it is in sight, unless somebody wants that for a text or a
/// dialog lies above.
class RealKeys : public platform::Component, public platform::TypingHandler {
public:
    void OnSelected(bool) override {}
    bool TakesLatinLetters() const override { return true; } // the words are English, whoever plays

protected:
    void OnFrame() override;
    void OnDisabled() override;
    /// By a dialog, which real keys reach through: what is typed then is not meant for what lies below.
    static bool IsCovered();
};

} // namespace client
