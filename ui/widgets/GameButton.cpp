#include "ui/widgets/GameButton.h"

#include "app/SoundManager.h"
#include "app/ViewEventBus.h"
#include "platform/input/Input.h"
#include "platform/scene/Description.h"

namespace client {

void GameButton::Describe(platform::Description& d) {
    Button::Describe(d);
    d.Optional<&GameButton::EventButtonID, &GameButton::PlayClickSound, &GameButton::OverrideButtonSound>();
}

void GameButton::OnTapped() {
    platform::Input::Get().Select(nullptr); // takes the focus from the text field, which ends text input
    if (PlayClickSound) PlayClip(OverrideButtonSound.empty() ? "ButtonClick" : OverrideButtonSound);
    if (EventButtonID.empty()) return;
    game::ButtonClickedViewEvent clicked;
    clicked.set_button_id(EventButtonID);
    RaiseViewEvent(std::move(clicked));
}

} // namespace client
