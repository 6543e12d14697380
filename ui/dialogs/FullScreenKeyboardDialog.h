#pragma once

#include "platform/draw/Text.h"
#include "platform/input/ScreenKeyboard.h"
#include "ui/BaseDialog.h"

namespace client {

struct KeyboardEntryResult {
    bool DidSubmit = false;
    std::string TextEntry;
};

/// A text input above everything else. The done key, the back key and the button submit the text; a tap outside
/// cancels.
class FullScreenKeyboardDialog : public AnswerDialog<KeyboardEntryResult> {
public:
    /// `type` is the type of the phone's keyboard. `maxLength` is a number of characters, 0 for no limit.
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
