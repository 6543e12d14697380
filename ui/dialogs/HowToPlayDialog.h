#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Explains a game mode or a feature. Each explanation has a layout of its own with its text and pictures.
class HowToPlayDialog : public AnswerDialog<bool> {
public:
    /// Returns true if the player pressed the layout's main button, false if the player only closed the dialog.
    static platform::Task<bool> Display(std::string layout);
    struct Options {
        std::string layout;
        std::string buttonText;      // if empty, the text from the layout is used
        bool isSystemDialog = false; // shown above all other dialogs
    };
    static platform::Task<bool> Display(Options options);
    /// Shows the dialog only once per player. `flag` is the name under which the player's record stores that it was
    /// shown.
    static platform::Task<void> DisplayOnce(std::string layout, std::string flag);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }

    platform::Ref<platform::Text> ButtonText;
};

} // namespace client
