#include "cosmetics/CosmeticsInventoryView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticEmojiEquipt.h"
#include "cosmetics/CosmeticItem.h"
#include "cosmetics/CosmeticsManager.h"
#include "services/social/SocialManager.h"
#include "social/profile/EditPlayerProfileDialog.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/profile/ScreenName.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/ProfileMetadata.h"
#include "ui/Loc.h"
#include "ui/PlayerIcons.h"

namespace client {

using platform::Task;
using CellContent = CosmeticItemData::CellContent;

namespace {

/// Up to this number of tiles (one row of the grid), the tab shows a hint on how to get more.
constexpr std::size_t maxTilesForHint = 3;

std::string MyName() { return ServiceLocator::Social->Me().ScreenNameWithoutSuffix(); }

/// Returns the types of pictures that the player can choose in addition to the avatars in the content.
std::vector<CellContent> FindPictureOptions() {
    const PlayerProfile& me = ServiceLocator::Social->Me();
    std::vector<CellContent> found;
    // Not offered while offline, since the service could not show the picture to other players.
    if (!ServiceLocator::Social->IsOffline() && (game::CanSetCustomProfilePicture(GameState::Player->record) ||
                                                 Feature::IsUnlocked(game::KnownETs::FeatureProfilePictureBundle)))
        found.push_back(CellContent::SetProfilePicture);
    if (me.CanUseUploadedProfilePicture()) found.push_back(CellContent::ProfilePicture);
    if (HasProviderPicture()) found.push_back(CellContent::CustomUrl);
    if (!ToPicture(me).CannedAvatarIcon().empty()) found.push_back(CellContent::CannedAvatar);
    return found;
}

std::vector<game::CosmeticKind> KindsOf(const std::string& tab) {
    if (tab == "TILE") return {game::CosmeticType_Tile};
    if (tab == "PREMIUM") return {game::CosmeticType_Frame, game::CosmeticType_Name};
    return {game::CosmeticType_Avatar};
}

} // namespace

void CosmeticsInventoryView::Describe(platform::Description& d) {
    using View = CosmeticsInventoryView;
    ScreenView::Describe(d);
    d.Bind<&View::tabContainer, &View::emojiTab, &View::premiumTab, &View::gridView, &View::playerProfile,
           &View::currentTile, &View::playerNameInput, &View::emojiEquiptWidget, &View::returnToDefaultButton,
           &View::OnReturnToDefaultClicked, &View::freePicturesButton, &View::OnFreePicturesClicked, &View::moreTiles,
           &View::moreTilesText, &View::tileShopButton, &View::OnTileShopClicked, &View::coins, &View::gems>();
}

void CosmeticsInventoryView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    gridView->Init();
    coins->Init(game::KnownETs::Coins);
    gems->Init(game::KnownETs::ResourceGems);
    tabContainer->OnActiveTabChanged = [this](TabButton& tab) { ShowTab(tab.TabName); };
    playerNameInput->focusGained.Add(*this, [this] {
        // Empties the field if the name was generated, since the player wants to replace it.
        if (!ServiceLocator::Social->Me().HasCustomScreenName) playerNameInput->SetText("");
    });
    playerNameInput->submitted.Add(*this, [this](const std::string&) { OnNameChanged(); });
    playerNameInput->editingEnded.Add(*this, [this](const std::string&) { OnEndEditName(); });
}

Task<void> CosmeticsInventoryView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto* params = dynamic_cast<const Params*>(parameters.get());
    Stats::Count(StatsAction::view_profile, {{StatsProp::source, params ? params->source : "unknown"}});
    emojiTab->SetVisible(Feature::IsUnlocked(game::KnownETs::FeatureCosmeticEmojis));
    premiumTab->SetVisible(CosmeticsManager::IsCosmeticFramesEnabled());
    tabContainer->Init();
    if (params && !params->tab.empty()) tabContainer->SetTabActive(params->tab);
    co_return;
}

void CosmeticsInventoryView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    UpdateAvatar();
    ShowTab(tabContainer->ActiveTab() ? tabContainer->ActiveTab()->TabName : "AVATAR");
    WrapErrors(Enqueue(game::CreateSetFlagCommand(ET::GetName(game::KnownETs::FeatureCosmeticAvatars) + "_seen", 1)));
}

void CosmeticsInventoryView::UpdateAvatar() {
    WrapErrors(playerProfile->InitAsMe());
    ShowTileStyle(*currentTile, MyCosmetics().tile_style_etid());
    if (!isChangingName) playerNameInput->SetText(MyName());
}

void CosmeticsInventoryView::ShowTab(const std::string& tab) {
    const bool isEmojis = tab == "EMOJI";
    // Hides the button while offline, since the free pictures are loaded from the service.
    freePicturesButton->SetActive(tab == "AVATAR" && !ServiceLocator::Social->IsOffline());
    emojiEquiptWidget->node->SetActive(isEmojis);
    gridView->node->SetActive(!isEmojis);
    returnToDefaultButton->SetActive(
        tab == "PREMIUM" && (CosmeticsManager::UsingCosmeticFrameEtid() || CosmeticsManager::UsingCosmeticNameEtid()));
    moreTiles->SetActive(false);
    if (isEmojis) return emojiEquiptWidget->UpdateEmojis();

    GridItems items;
    const auto add = [&](CellContent content, game::CosmeticKind kind, int etid = 0) {
        const auto item = std::make_shared<CosmeticItemData>();
        item->Content = content;
        item->Kind = kind;
        item->Etid = etid;
        item->OnChanged = [this, tab, content] {
            UpdateAvatar();
            const TabButton* shown = tabContainer->ActiveTab();
            // After a change of the profile picture, rebuilds the whole tab, since the tab may now offer other
            // pictures.
            if (content != CellContent::Cosmetic && shown) return ShowTab(shown->TabName);
            returnToDefaultButton->SetActive(tab == "PREMIUM");
            gridView->Refresh();
        };
        items.push_back(item);
    };
    const auto kinds = KindsOf(tab);
    for (const game::CosmeticKind kind : kinds) {
        const std::size_t first = items.size();
        if (kind == game::CosmeticType_Avatar)
            for (const CellContent picture : FindPictureOptions()) add(picture, kind);
        // Adds the default letters, which have no content record.
        if (kind == game::CosmeticType_Tile) add(CellContent::Cosmetic, kind);
        for (const int etid : FindOfferedCosmetics(kind)) add(CellContent::Cosmetic, kind, etid);
        if (kinds.size() > 1 && items.size() > first)
            items[first]->Heading = Loc::alize(kind == game::CosmeticType_Name ? "wardrobe_names" : "wardrobe_frames");
        FillLastRow(items);
    }
    if (tab == "TILE" && items.size() <= maxTilesForHint) { // adds a hint that tells the player how to get more tiles
        const bool areSold = Feature::IsUnlocked(game::KnownETs::FeatureCosmetics) &&
                             Feature::IsUnlocked(game::KnownETs::FeatureShopTile);
        moreTiles->SetActive(true);
        tileShopButton->SetActive(areSold);
        moreTilesText->SetText(Loc::alize(areSold ? "wardrobe_tiles_shop" : "wardrobe_tiles_later"));
    }
    gridView->Populate(std::move(items));
}

void CosmeticsInventoryView::OnTileShopClicked() {
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Tiles));
}

Task<void> CosmeticsInventoryView::ReturnToDefault() {
    co_await ServiceLocator::CosmeticsManager->UseCosmetic(0, game::CosmeticType_Name);
    co_await ServiceLocator::CosmeticsManager->UseCosmetic(0, game::CosmeticType_Frame);
    UpdateAvatar();
    ShowTab("PREMIUM");
}

Task<void> CosmeticsInventoryView::ChooseFreePicture() {
    co_await EditPlayerProfileDialog::Display();
    UpdateAvatar();
    ShowTab("AVATAR");
}

void CosmeticsInventoryView::OnEndEditName() {
    if (!isChangingName) playerNameInput->SetText(MyName());
}

void CosmeticsInventoryView::OnNameChanged() {
    const std::string name(Trim(playerNameInput->GetText()));
    if (!isChangingName && name != MyName()) WrapErrors(ChangeName(name));
}

Task<void> CosmeticsInventoryView::ChangeName(std::string name) {
    isChangingName = true;
    // An empty second argument keeps the current picture.
    co_await ChangeScreenName(name, "");
    isChangingName = false;
    UpdateAvatar();
}

} // namespace client
