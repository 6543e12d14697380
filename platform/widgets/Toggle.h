#pragma once

#include "platform/widgets/Button.h"

namespace platform {

/// A switch that is on or off. A tap changes it.
class Toggle : public Button {
public:
    static void Describe(Description& d);

    bool IsOn() const { return isOn; }
    void SetIsOn(bool value);
    /// Emitted with the new value, whether the player or the code has changed it.
    Signal<bool> changed;

    Ref<Node> onMark, offMark; ///< `onMark` is shown while the toggle is on, `offMark` while it is off

private:
    void OnCreated() override { ShowMarks(); }
    void OnTapped() override { SetIsOn(!isOn); }
    void ShowMarks();

    bool isOn = false;
};

} // namespace platform
