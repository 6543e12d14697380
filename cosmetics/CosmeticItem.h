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
        Cosmetic,       // a content record; 0 for the default
        CannedAvatar,   // one of the pictures that the game offers for free
        CustomUrl,      // a picture from a URL
        ProfilePicture, // an uploaded picture
        SetProfilePicture
    };
    Option Type = Option::Empty;
    game::CosmeticKind Kind = game::CosmeticType_Unset;
    int Etid = 0;
    std::function<void()> OnChanged; // called after the item was bought or equipped
};

/// A cosmetic in a grid: a tap equips it, or buys it first.
class CosmeticItem : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClicked();
    std::string GetStateName() const;
    void ShowPicture();
    void ShowPrice();
    bool IsEquipped() const;

    /// These take copies, because the cell may show another item before they are done.
    platform::Task<void> Equip(CosmeticItemData item);
    platform::Task<void> Buy(CosmeticItemData item);
    platform::Task<void> SetPicture();

    platform::Ref<StateSwitch> stateSwitch; // empty, custom_set, selected, notselected, notowned
    platform::Ref<platform::Node> iconContainer, ltoContainer, freeLabel;
    platform::Ref<TextLabel> nameLabel; // uses the name style that the item offers
    platform::Ref<CurrencyButton> price;
    platform::Ref<TimeLeftLabel> ltoTimeLabel;
};

/// Shows a sample letter in the tile style `etid`; 0 for the default style.
void ShowTileStyle(platform::Node& place, int etid);

/// Fills the last row of a grid, which has three columns, with empty cells.
void FillLastRow(GridItems& items);

/// Returns the cosmetics of one kind that are owned or offered, in the order of the content. Owned emojis and tiles
/// come first, in the order in which the player got them.
std::vector<int> FindOfferedCosmetics(game::CosmeticKind kind);

} // namespace client
