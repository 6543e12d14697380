#pragma once

#include "platform/draw/Text.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

struct CosmeticItemData : GridCellData {
    enum class CellContent {
        Empty,
        Cosmetic,       // a cosmetic from the content; `Etid` is 0 for the default look
        CannedAvatar,   // the player's current picture, if it is one of the game's free pictures
        CustomUrl,      // the player's picture from another provider, such as a social network
        ProfilePicture, // the picture that the player has uploaded
        SetProfilePicture
    };
    CellContent Content = CellContent::Empty;
    game::CosmeticKind Kind = game::CosmeticType_Unset;
    int Etid = 0;
    std::function<void()> OnChanged; // called after the player has bought or equipped the item
};

/// A cosmetic in a grid. A tap equips it. If the player does not own it, the tap first offers to buy it.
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

    /// Equip and Buy work on a copy of the item, since the cell may be reused for another item meanwhile.
    platform::Task<void> Equip(CosmeticItemData item);
    platform::Task<void> Buy(CosmeticItemData item);
    platform::Task<void> SetPicture();

    platform::Ref<StateSwitch> stateSwitch; // states: "empty", "custom_set", "selected", "notselected", "notowned"
    platform::Ref<platform::Node> iconContainer, ltoContainer, freeLabel;
    platform::Ref<TextLabel> nameLabel; // shows the player's name in a name style; hidden for other cosmetics
    platform::Ref<CurrencyButton> price;
    platform::Ref<TimeLeftLabel> ltoTimeLabel;
};

/// Shows a sample letter in a tile style. `etid` is the style's entity template id; 0 shows the default style.
void ShowTileStyle(platform::Node& container, int etid);

/// Adds empty cells until the last row of the grid is complete. The grid has three columns.
void FillLastRow(GridItems& items);

std::vector<int> FindOfferedCosmetics(game::CosmeticKind kind);

} // namespace client
