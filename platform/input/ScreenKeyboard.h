#pragma once

#include "platform/input/TextEdit.h"

namespace platform {

/// Text entry without a text field, with a phone's on-screen keyboard or a desktop's keys. An open ScreenKeyboard
/// receives everything that is typed. Opening a second one closes the first.
class ScreenKeyboard : public Object {
public:
    struct Options {
        std::string text;
        int kind = 0; ///< keyboard type on a phone, such as letters, numbers or e-mail addresses
        int maxLength = 0;
        bool isMultiline = false;
    };

    static std::shared_ptr<ScreenKeyboard> Open(Options options);

    const std::string& Text() const { return edit.text; }
    void SetText(std::string text) { edit.Set(std::move(text)); }
    bool IsOpen() const;
    /// Whether the player closed the keyboard with its done key.
    bool IsDone() const { return done; }
    void Close();

private:
    friend class Input;
    void OnKey(Key key);
    void OnTyped(const std::string& text) { edit.Type(text); }

    TextEdit edit;
    bool done = false;
};

} // namespace platform
