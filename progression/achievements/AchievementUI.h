#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "progression/achievements/ClaimButton.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A row that shows an achievement with its task, progress and rewards.
///
///     <AchievementRow name="row"/>      row->Setup(*achievement);
class AchievementUI : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Setup(const game::EntityTemplate& achievement);
    /// Updates the row after the achievement's progress has changed.
    void Refresh();
    int Etid() const { return etid; }

    /// Where the row is shown, for analytics.
    std::string source = "achievements_view";
    platform::Ref<ClaimButton> Claim;
    /// Functions that replace the usual claim and the usual display of the claimed rewards. Set them before calling
    /// Setup.
    ClaimButton::Claim customClaim;
    ClaimButton::Celebration celebrate;
    /// Called when the player taps the button that opens the screen `destination`.
    std::function<void(const std::string& destination)> onDestinationOpened;

private:
    void ShowPoints(int points);
    void OnActionButtonClicked();
    void ShowRewards(const game::EntityTemplate& achievement, int tier);

    int etid = 0;
    platform::Ref<StateSwitch> rowState; // states: "normal", "claim", "complete"
    platform::Ref<platform::Node> iconImage, newBanner, actionButton;
    platform::Ref<platform::Text> nameText, descriptionText, tierText, actionButtonText;
    platform::Ref<ProgressBar> goalBar;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    std::vector<platform::Ref<platform::Node>> tierBanners;
    /// Shows a dot for each tier, in place of the progress bar, if the content sets `display_completed_tiers`.
    platform::Ref<platform::Node> tierProgress;
    std::vector<platform::Ref<CarouselDot>> tierDots;
};

} // namespace client
