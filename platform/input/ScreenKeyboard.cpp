#include "platform/input/ScreenKeyboard.h"

#include "platform/input/Input.h"

namespace platform {

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::Open(Options options) {
    auto keyboard = std::make_shared<ScreenKeyboard>();
    keyboard->edit.maxLength = options.maxLength;
    keyboard->edit.isMultiline = options.isMultiline;
    keyboard->edit.Set(std::move(options.text));
    Input::Get().keyboard = keyboard.get();
    return keyboard;
}

bool ScreenKeyboard::IsOpen() const { return Input::Get().keyboard == this; }

void ScreenKeyboard::Close() {
    if (IsOpen()) Input::Get().keyboard = nullptr;
}

void ScreenKeyboard::OnKey(Key key) {
    if (key != Key::Enter) {
        edit.Press(key);
        return;
    }
    done = true;
    Close();
}

} // namespace platform
