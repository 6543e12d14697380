#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "progression/achievements/ClaimButton.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A goal in one row: what there is to do, how far the player is, what it pays. While something waits it has a button
/// that fetches it, else one that leads to where the goal is earned.
///
///     <AchievementRow name="row"/>      row->Setup(*achievement);
class AchievementUI : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Setup(const game::EntityTemplate& achievement);
    /// Shows the achievement anew, because something has changed.
    void Refresh();
    int Etid() const { return etid; }

    /// Where the row stands, for analytics of what it leads to.
    std::string source = "achievements_view";
    platform::Ref<ClaimButton> Claim;
    /// Set by who wants to claim more than this goal, or to show it otherwise. Before Setup.
    ClaimButton::Claim claimInstead;
    ClaimButton::Celebration celebrate;
    /// Hears where the button leads that the player has tapped.
    std::function<void(const std::string& way)> leaving;

private:
    void ShowPoints(int points);
    void OnActionButtonClicked();
    void ShowRewards(const game::EntityTemplate& achievement, int tier);

    int etid = 0;
    platform::Ref<StateSwitch> rowState; // normal, claim, complete
    platform::Ref<platform::Node> iconImage, newBanner, actionButton;
    platform::Ref<platform::Text> nameText, descriptionText, tierText, actionButtonText;
    platform::Ref<ProgressBar> goalBar;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    std::vector<platform::Ref<platform::Node>> tierBanners;
    platform::Ref<platform::Node> tierProgress; // in place of the bar, where the record wants that
    std::vector<platform::Ref<CarouselDot>> tierDots;
};

} // namespace client
