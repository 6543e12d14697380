#include "platform/widgets/Toggle.h"

#include "platform/scene/Description.h"

namespace platform {

void Toggle::Describe(Description& d) {
    Button::Describe(d);
    d.Event<&Toggle::changed>("changed");
    d.Optional<&Toggle::isOn, &Toggle::onMark, &Toggle::offMark>();
}

void Toggle::SetIsOn(bool value) {
    if (value == isOn) return;
    isOn = value;
    ShowMarks();
    changed(value);
}

void Toggle::ShowMarks() {
    if (onMark) onMark->SetActive(isOn);
    if (offMark) offMark->SetActive(!isOn);
}

} // namespace platform
