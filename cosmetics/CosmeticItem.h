#pragma once

#include "platform/draw/Text.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

struct CosmeticItemData : GridCellData {
    enum class Option {
        Empty,
        Cosmetic,       // a content record, or 0 for the usual
        CannedAvatar,   // one of the game's
        CustomUrl,      // from an address
        ProfilePicture, // uploaded
        SetProfilePicture
    };
    Option What = Option::Empty;
    game::CosmeticKind Kind = game::CosmeticType_Unset;
    int Etid = 0;
    std::function<void()> OnChanged; // after it was bought or put on
};

/// One thing to wear in a grid: a tap puts it on, or buys it first.
class CosmeticItem : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClicked();
    std::string FindState() const;
    void ShowPicture();
    void ShowPrice();
    bool IsUsed() const;

    /// While they wait, the cell may come to show something else.
    platform::Task<void> Use(CosmeticItemData item);
    platform::Task<void> Buy(CosmeticItemData item);
    platform::Task<void> SetPicture();

    platform::Ref<StateSwitch> stateSwitch; // empty, custom_set, selected, notselected, notowned
    platform::Ref<platform::Node> iconContainer, ltoContainer, freeLabel;
    platform::Ref<TextLabel> nameLabel; // wears the name style that it offers
    platform::Ref<CurrencyButton> price;
    platform::Ref<TimeLeftLabel> ltoTimeLabel;
};

/// A letter in that style, 0 for the usual one.
void ShowTileStyle(platform::Node& place, int etid);

/// Grids of three: the last row is filled up, so that it does not look torn off.
void FillLastRow(GridItems& items);

/// What is offered of one kind, in the order of the content; of emojis and letters first the player's own, as he got
/// them.
std::vector<int> FindOfferedCosmetics(game::CosmeticKind kind);

} // namespace client
