#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Explains something. What it says and shows stands in the layout, one for each thing that is explained.
class HowToPlayDialog : public AnswerDialog<bool> {
public:
    /// Whether the player pressed its button, where it has one that says more than "close".
    static platform::Task<bool> Display(std::string layout);
    struct Look {
        std::string layout;
        std::string buttonText;      // empty: that of the layout
        bool isSystemDialog = false; // above all others
    };
    static platform::Task<bool> Display(Look look);
    /// Only for a player who has not seen it: the flag remembers that.
    static platform::Task<void> DisplayOnce(std::string layout, std::string flag);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }

    platform::Ref<platform::Text> ButtonText;
};

} // namespace client
