#include "cosmetics/CosmeticItem.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUse.h"
#include "platform/scene/Assets.h"
#include "services/social/SocialManager.h"
#include "social/profile/PictureUpload.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/profile/ScreenName.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "state/ProfileMetadata.h"
#include "state/Requirements.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/Icons.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;
using CellContent = CosmeticItemData::CellContent;

namespace {

constexpr int cellsInRow = 3, maxEmojis = 3;

const game::CosmeticComponent* FindCosmetic(int etid) {
    return etid > 0 ? ET::Find<game::CosmeticComponent>(etid) : nullptr;
}

std::optional<ResourcePrice> PriceOf(const CosmeticItemData& item) {
    const auto* cosmetic = FindCosmetic(item.Etid);
    if (!cosmetic || game::OwnsCosmetic(GameState::Player->record, item.Kind, item.Etid)) return {};
    const auto price = game::GetCosmeticPrice(*cosmetic, *GameState::Player, GameTime::Now());
    return ResourcePrice{price.Amount, price.Etid};
}

/// Reports the name of the chosen avatar to analytics. Pictures without a content record are reported as "default".
void LogAvatar(int etid) {
    const auto* cosmetic = FindCosmetic(etid);
    StatsProps properties{{StatsProp::avatar_id, etid ? ET::GetName(etid) : "default"}};
    if (cosmetic) properties[StatsProp::limited_time] = cosmetic->is_lto();
    Stats::Count(StatsAction::tap_new_avatar, std::move(properties));
}

int GetOwnershipOrder(const game::Player& player, game::CosmeticKind kind, int etid) {
    if (kind != game::CosmeticType_Emoji && kind != game::CosmeticType_Tile) return 0;
    if (!game::OwnsCosmetic(player, kind, etid)) return std::numeric_limits<int>::max();
    if (kind == game::CosmeticType_Tile) return game::GetTileNumber(player, etid);
    const auto& ownedEmojis = player.cosmetic_state().emoji_state().owned_emojis();
    return int(std::ranges::find(ownedEmojis, etid) - ownedEmojis.begin());
}

} // namespace

void ShowTileStyle(platform::Node& container, int etid) {
    for (platform::Node* old : container.Children()) platform::Destroy(old);
    if (etid > 0)
        SetIcon(platform::Ref(container), etid);
    else
        platform::Assets::Get().Create("UI/Widgets/UsualTile", &container);
}

void FillLastRow(GridItems& items) {
    while (items.size() % cellsInRow) items.push_back(std::make_shared<CosmeticItemData>());
}

std::vector<int> FindOfferedCosmetics(game::CosmeticKind kind) {
    const game::LivePlayer& player = *GameState::Player;
    std::vector<int> found;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Cosmetic)) {
        const auto& cosmetic = record->components().cosmetic();
        const int etid = record->entity_template_id();
        const bool isOffered =
            cosmetic.can_purchase_in_inventory() || kind == game::CosmeticType_Frame || kind == game::CosmeticType_Name;
        if (cosmetic.type() == kind &&
            (game::OwnsCosmetic(player.record, kind, etid) ||
             (isOffered && game::CheckRequirements(cosmetic.requirements(), player, GameTime::Now()))))
            found.push_back(etid);
    }
    std::ranges::sort(found, {}, [&](int etid) {
        return std::tuple(GetOwnershipOrder(player, kind, etid), -FindCosmetic(etid)->display_order(), -etid);
    });
    return found;
}

void CosmeticItem::Describe(platform::Description& d) {
    d.Bind<&CosmeticItem::stateSwitch, &CosmeticItem::iconContainer, &CosmeticItem::OnClicked>();
    d.Optional<&CosmeticItem::nameLabel, &CosmeticItem::price, &CosmeticItem::freeLabel, &CosmeticItem::ltoContainer,
               &CosmeticItem::ltoTimeLabel>();
}

bool CosmeticItem::IsEquipped() const {
    const auto& item = DataAs<CosmeticItemData>();
    const game::CosmeticState& cosmetics = MyCosmetics();
    switch (item.Kind) {
    case game::CosmeticType_Tile: return cosmetics.tile_style_etid() == item.Etid;
    case game::CosmeticType_Frame: return CosmeticsManager::UsingCosmeticFrameEtid() == item.Etid;
    case game::CosmeticType_Name: return CosmeticsManager::UsingCosmeticNameEtid() == item.Etid;
    case game::CosmeticType_Emoji: return Contains(cosmetics.emoji_state().using_etids(), item.Etid);
    default: break;
    }
    if (item.Content == CellContent::Cosmetic) return cosmetics.avatar_state().avatar_etid() == item.Etid;
    if (cosmetics.avatar_state().avatar_etid()) return false;
    const PlayerProfile& me = ServiceLocator::Social->Me();
    switch (item.Content) {
    case CellContent::CannedAvatar: return !ToPicture(me).CannedAvatarIcon().empty();
    case CellContent::CustomUrl: return me.AvatarUrl == me.CustomAvatarUrl;
    case CellContent::ProfilePicture: return me.AvatarUrl == "profile_picture";
    default: return false;
    }
}

std::string CosmeticItem::GetStateName() const {
    const auto& item = DataAs<CosmeticItemData>();
    if (item.Content == CellContent::Empty) return "empty";
    if (item.Content == CellContent::SetProfilePicture) return "custom_set";
    if (IsEquipped()) return "selected";
    const bool isOwned = !item.Etid || game::CanUseCosmetic(*GameState::Player, item.Kind, item.Etid, GameTime::Now());
    return isOwned ? "notselected" : "notowned";
}

void CosmeticItem::OnNewDataReceived() {
    const std::string state = GetStateName();
    stateSwitch->SetState(state);
    SafeSetActive(ltoContainer, false);
    if (ltoTimeLabel) ltoTimeLabel->Stop();
    if (state == "empty" || state == "custom_set") return;
    ShowPicture();
    if (state == "notowned") ShowPrice();
}

void CosmeticItem::ShowPicture() {
    const auto& item = DataAs<CosmeticItemData>();
    for (platform::Node* old : iconContainer->Children()) platform::Destroy(old);
    const bool isName = item.Kind == game::CosmeticType_Name;
    if (nameLabel) {
        nameLabel->node->SetActive(isName);
        nameLabel->ResetFont();
        if (isName) {
            nameLabel->SetText(GetDisplayName(ServiceLocator::Social->Me()));
            nameLabel->UseCosmeticName(item.Etid);
        }
    }
    if (isName) return;
    if (item.Kind == game::CosmeticType_Frame) {
        platform::Node& face = CreatePictureNode(*iconContainer);
        face.SetAnchors({.1f, .1f}, {.9f, .9f});
        WrapErrors(LoadPlayerProfileIcon(GetMyPicture(), face));
        LoadCosmeticFrame(item.Etid, CreatePictureNode(*iconContainer));
        return;
    }
    if (item.Content == CellContent::Cosmetic) return ShowTileStyle(*iconContainer, item.Etid);
    PlayerPicture picture = GetMyPicture();
    if (item.Content == CellContent::CustomUrl) picture.AvatarUrl = ServiceLocator::Social->Me().CustomAvatarUrl;
    if (item.Content == CellContent::ProfilePicture) picture.AvatarUrl = "profile_picture";
    WrapErrors(LoadPlayerProfileIcon(std::move(picture), CreatePictureNode(*iconContainer), true));
}

void CosmeticItem::ShowPrice() {
    const auto& item = DataAs<CosmeticItemData>();
    const auto resourcePrice = PriceOf(item);
    if (!resourcePrice) return;
    SafeSetActive(freeLabel, resourcePrice->Amount <= 0);
    if (price) {
        price->node->SetActive(resourcePrice->Amount > 0);
        if (resourcePrice->Amount > 0) price->SetCurrency(resourcePrice->Etid, resourcePrice->Amount);
        price->ShowAsUnaffordable(!CanPay(*resourcePrice));
    }
    const auto end = CosmeticsManager::LimitedAvatarsEnd();
    if (!FindCosmetic(item.Etid)->is_lto() || !end || !ltoTimeLabel) return;
    SafeSetActive(ltoContainer, true);
    ltoTimeLabel->Show({.End = *end, .Format = &TimeLeftLabel::TwoParts});
}

void CosmeticItem::OnClicked() {
    const std::string state = GetStateName();
    if (state == "custom_set")
        WrapErrors(SetPicture());
    else if (state == "notowned")
        WrapErrors(Buy(DataAs<CosmeticItemData>()));
    else if (state == "notselected")
        WrapErrors(Equip(DataAs<CosmeticItemData>()));
}

Task<void> CosmeticItem::SetPicture() {
    const CosmeticItemData item = DataAs<CosmeticItemData>();
    const bool isAllowed = game::CanSetCustomProfilePicture(GameState::Player->record);
    if (!isAllowed && !co_await game::FeatureHooks::OfferCustomPicture("avatar_ui")) co_return;
    if (!co_await PickAndUploadImage()) co_return;
    Stats::Count(StatsAction::custom_avatar_upload,
                 {{StatsProp::is_facebook_connected,
                   game::CheckFlag(GameState::Player->record, game::Flag_CustomProfilePicUnlockedFB)}});
    if (item.OnChanged) item.OnChanged();
}

Task<void> CosmeticItem::Buy(CosmeticItemData item) {
    if (!co_await ConfirmSpendDialog::ConfirmCosmeticPurchase(PriceOf(item).value_or(ResourcePrice()), item.Etid))
        co_return;
    const auto purchase =
        co_await Pay({.Price = [item] { return PriceOf(item); },
                      .Buy =
                          [item](ResourcePrice price) {
                              game::CosmeticCosts costs;
                              if (price.Amount > 0) costs[price.Etid] = price.Amount;
                              std::vector<game::PlayerCommand> commands;
                              commands.push_back(game::CreateCosmeticUnlockCommand(item.Kind, item.Etid, costs));
                              return commands;
                          },
                      .OpenShop = [] { return game::FeatureHooks::OpenShop(game::ShoppingContext::PremiumCurrency); }});
    if (item.Kind == game::CosmeticType_Avatar)
        Stats::Count(StatsAction::buy_new_avatar, {{StatsProp::avatar_id, ET::GetName(item.Etid)},
                                                   {StatsProp::transaction_completed, bool(purchase)},
                                                   {StatsProp::limited_time, FindCosmetic(item.Etid)->is_lto()}});
    if (!purchase) co_return;
    if (item.Kind == game::CosmeticType_Emoji)
        Stats::Count(StatsAction::emoji_buy, {{StatsProp::emoji_id, ET::GetName(item.Etid)}});
    co_await Equip(std::move(item));
}

Task<void> CosmeticItem::Equip(CosmeticItemData item) {
    const auto& cosmetics = ServiceLocator::CosmeticsManager;
    const bool isFull =
        item.Kind == game::CosmeticType_Emoji && MyCosmetics().emoji_state().using_etids_size() >= maxEmojis;
    if (item.Content == CellContent::CustomUrl || item.Content == CellContent::ProfilePicture)
        if (!co_await ChangeScreenName("", item.Content == CellContent::CustomUrl
                                               ? ServiceLocator::Social->Me().CustomAvatarUrl
                                               : "profile_picture"))
            co_return;
    if (isFull)
        WrapErrors(AlertDialog::Display(Loc::alize("wardrobe_emojis_header"), Loc::alize("emojis_full")));
    else
        // For the player's own photo, `Etid` is 0, which removes the cosmetic avatar.
        co_await cosmetics->UseCosmetic(item.Etid, item.Kind);
    if (item.Kind == game::CosmeticType_Avatar) LogAvatar(item.Etid);
    if (item.OnChanged) item.OnChanged();
}

} // namespace client
