#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Shows the chest's tiers and progress, and offers to play a match.
class PointsChestDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPlayNowClicked();

    platform::Ref<platform::Text> bodyText;
    std::vector<platform::Ref<platform::Text>> pickTexts;       // for each tier: how many rewards the player may pick
    std::vector<platform::Ref<platform::Node>> chestContainers; // picture of the chest for each tier
    /// Show() moves this bar to the chest of the next tier. The bar is hidden if no tier is left, and during the
    /// cooldown.
    platform::Ref<ProgressBar> progressBar;
    platform::Ref<platform::Node> playButton, continueButton;
};

} // namespace client
