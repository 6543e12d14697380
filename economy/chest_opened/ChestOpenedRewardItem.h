#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ListCells.h"

namespace client {

/// One reward: its picture, amount and duration.
class ChestOpenedRewardItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the reward. Returns false if there is nothing to show for this grant.
    bool Render(const game::Grant& grant);
    static bool CanShow(const game::Grant& grant);

    /// Fills a row of items. Skips rewards that cannot be shown, and hides the items left over.
    static void PopulateItemsFromGrants(std::span<const platform::Ref<ChestOpenedRewardItem>> items,
                                        std::span<const game::Grant> grants);

private:
    platform::Ref<platform::Text> headerText, amountText, discountText, timerText;
    platform::Ref<platform::Image> iconImage;
    platform::Ref<platform::Node> discountContainer, normalBackground, timeLimitedBackground, timerContainer, boostIcon;
};

struct ChestOpenedRewardListItemData : ListCellData {
    game::Grant Grant;
};

/// A reward out of a chest, as a row of a scrolling list.
class ChestOpenedRewardListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    platform::Ref<ChestOpenedRewardItem> RewardItem;
};

} // namespace client
