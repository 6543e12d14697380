#pragma once

#include "platform/draw/Text.h"
#include "platform/input/ScreenKeyboard.h"
#include "ui/BaseDialog.h"

namespace client {

struct KeyboardEntryResult {
    bool DidSubmit = false;
    std::string TextEntry;
};

/// Lets the player type a text over everything else. The done key, the back key and the button hand it in; a tap beside
/// it gives up.
class FullScreenKeyboardDialog : public AnswerDialog<KeyboardEntryResult> {
public:
    /// The type is what a phone's keyboard should offer, the length a number of characters, 0 for any.
    static platform::Task<KeyboardEntryResult> Display(std::string initialText = {}, int type = 0, int maxLength = 0);
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void OnFrame() override;
    void OnSubmitClicked() { Close(); }
    void OnUnderlayClicked();

    platform::Ref<platform::Text> Text;
    std::shared_ptr<platform::ScreenKeyboard> keyboard;
    bool didCancel = false;
};

} // namespace client
