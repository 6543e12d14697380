#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Sends an invitation to the game, in the way that the player prefers.
class ShareDialog : public AnswerDialog<bool> {
public:
    /// True once it is closed. The source says what led here, for analytics.
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void OnTextOptionClicked();
    void OnEmailOptionClicked();
    void OnMoreOptionClicked();

    std::string clickedOn;
};

void RegisterHelp(Features& features);

} // namespace client
