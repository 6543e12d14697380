#include "ui/dialogs/FullScreenKeyboardDialog.h"

namespace client {

namespace {
struct FullScreenKeyboardDialogParams : AnswerDialogParams<KeyboardEntryResult> {
    platform::ScreenKeyboard::Options options;
};
} // namespace

void FullScreenKeyboardDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&FullScreenKeyboardDialog::Text, &FullScreenKeyboardDialog::OnSubmitClicked,
           &FullScreenKeyboardDialog::OnUnderlayClicked>();
}

platform::Task<KeyboardEntryResult> FullScreenKeyboardDialog::Display(std::string initialText, int type,
                                                                      int maxLength) {
    auto parameters = std::make_shared<FullScreenKeyboardDialogParams>();
    parameters->AssetName = "UI/Dialogs/FullScreenKeyboardDialog";
    parameters->IsSystemDialog = true;
    parameters->options = {std::move(initialText), type, maxLength, true};
    return ShowForAnswer(std::move(parameters));
}

void FullScreenKeyboardDialog::Show() {
    keyboard = platform::ScreenKeyboard::Open(ParametersAs<FullScreenKeyboardDialogParams>().options);
}

void FullScreenKeyboardDialog::OnFrame() {
    if (!keyboard) return;
    Text->SetText(keyboard->Text() + (keyboard->IsOpen() ? "|" : ""));
    if (!keyboard->IsOpen()) Close();
}

void FullScreenKeyboardDialog::OnUnderlayClicked() {
    didCancel = true;
    Close();
}

void FullScreenKeyboardDialog::Close() {
    if (keyboard) {
        answer = {!didCancel, keyboard->Text()};
        keyboard->Close();
    }
    AnswerDialog::Close();
}

} // namespace client
