#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// How the points chest fills: what each tier brings, how far the next one is, and a way into a match.
class PointsChestDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPlayNowClicked();

    platform::Ref<platform::Text> bodyText;
    std::vector<platform::Ref<platform::Text>> pickTexts;       // a tier each
    std::vector<platform::Ref<platform::Node>> chestContainers; // the same
    platform::Ref<ProgressBar> progressBar;                     // stands below the next tier's chest
    platform::Ref<platform::Node> playButton, continueButton;
};

} // namespace client
