#pragma once

#include "platform/widgets/TextField.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/ScreenView.h"
#include "ui/tabs/TabContainer.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

class CosmeticEmojiEquiptWidget;
class PlayerProfilePic;

/// The wardrobe. The player chooses a picture, a frame, a name style, tiles and emojis, which other players see. A tap
/// on an item that the player owns equips it immediately.
class CosmeticsInventoryView : public ScreenView {
public:
    static constexpr const char* ScreenId = "CosmeticsInventoryView";
    struct Params : BaseScreenViewParams {
        std::string source; // the place from which the player comes, for analytics
        std::string tab;    // "AVATAR", "TILE", "EMOJI" or "PREMIUM"; if it is empty, the first tab is opened
    };

    void Init(BaseScene& scene, std::string id) override;
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    void ShowTab(const std::string& name);
    void UpdateAvatar();
    void OnNameChanged();
    void OnEndEditName();
    void OnReturnToDefaultClicked() { WrapErrors(ReturnToDefault()); }
    void OnTileShopClicked();
    void OnFreePicturesClicked() { WrapErrors(ChooseFreePicture()); }
    platform::Task<void> ReturnToDefault();
    platform::Task<void> ChooseFreePicture();
    platform::Task<void> ChangeName(std::string name);

    platform::Ref<TabContainer> tabContainer;
    platform::Ref<TabButton> emojiTab, premiumTab;
    platform::Ref<ScrollingGridView> gridView;
    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::TextField> playerNameInput;
    platform::Ref<CosmeticEmojiEquiptWidget> emojiEquiptWidget;
    platform::Ref<platform::Node> currentTile, returnToDefaultButton, freePicturesButton, moreTiles, tileShopButton;
    platform::Ref<platform::Text> moreTilesText;
    platform::Ref<ResourceWidget> coins, gems;
    bool isChangingName = false;
};

} // namespace client
