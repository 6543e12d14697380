#pragma once

#include "platform/widgets/Button.h"

namespace platform {

/// On or off, changed by tapping.
class Toggle : public Button {
public:
    static void Describe(Description& d);

    bool IsOn() const { return isOn; }
    void SetIsOn(bool value);
    /// Sends the new value, whether the player or code has changed it.
    Signal<bool> changed;

    Ref<Node> onMark, offMark; ///< shown while it is on, or off

private:
    void OnCreated() override { ShowMarks(); }
    void OnTapped() override { SetIsOn(!isOn); }
    void ShowMarks();

    bool isOn = false;
};

} // namespace platform
