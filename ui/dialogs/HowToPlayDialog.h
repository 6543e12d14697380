#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Explains something. Each explanation has a layout of its own with its text and pictures.
class HowToPlayDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player pressed the layout's button; a button that only closes does not count.
    static platform::Task<bool> Display(std::string layout);
    struct Options {
        std::string layout;
        std::string buttonText;      // empty for the layout's own
        bool isSystemDialog = false; // above all others
    };
    static platform::Task<bool> Display(Options options);
    /// Shows the dialog only once per player. The flag records that.
    static platform::Task<void> DisplayOnce(std::string layout, std::string flag);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }

    platform::Ref<platform::Text> ButtonText;
};

} // namespace client
