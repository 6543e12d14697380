#pragma once

#include "platform/widgets/Button.h"

namespace platform {

/// On or off, changed by tapping.
class Toggle : public Button {
public:
    static void Describe(Description& d);

    bool IsOn() const { return isOn; }
    void SetIsOn(bool value);
    /// Tells the new value, however it changed.
    Signal<bool> changed;

    Ref<Node> onMark, offMark; ///< shown while it is on, or off

private:
    void OnCreated() override { ShowMarks(); }
    void OnTapped() override { SetIsOn(!isOn); }
    void ShowMarks();

    bool isOn = false;
};

} // namespace platform
