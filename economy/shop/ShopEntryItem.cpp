#include "economy/shop/ShopEntryItem.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "economy/offers/OfferDialog.h"
#include "economy/shop/ItemSeller.h"
#include "rewarded/freecash/Freecash.h"
#include "social/account/NetworkConnect.h"
#include "state/Grants.h"
#include "state/Tuning.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

platform::Task<bool> SignUpWithPartner() {
    co_await FreecashSignUpFlow("shop");
    co_return true;
}

platform::Task<bool> ConnectWithSocialNetwork() { co_return co_await ConnectForReward(); }

struct Destination {
    const char* name;
    /// Opens the dialog. Returns whether the shop must update its items afterwards.
    platform::Task<bool> (*open)();
    /// Returns the reward to show on the card; none if there is no reward.
    std::optional<game::Grant> (*reward)() = [] { return std::optional<game::Grant>(); };
};
constexpr Destination destinations[] = {
    {"partner", &SignUpWithPartner,
     [] { return std::optional(game::Tuning(*GameState::Player).freecash_sign_up_shop_reward()); }},
    {"social_network", &ConnectWithSocialNetwork,
     [] {
         return std::optional(game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins,
                                              game::Tuning(*GameState::Player).fb_connect_coins_rewarded()));
     }},
    {"starter_bundle", &DisplayStarterBundle},
};

const Destination* FindDestination(const std::string& name) {
    const auto found = std::ranges::find(destinations, name, &Destination::name);
    return found == std::end(destinations) ? nullptr : found;
}

} // namespace

void ShopEntryItem::Describe(platform::Description& d) {
    d.Bind<&ShopEntryItem::leadsTo, &ShopEntryItem::OnGoClicked>();
    d.Optional<&ShopEntryItem::rewardLabel, &ShopEntryItem::rewardIcon>();
}

void ShopEntryItem::Render(std::shared_ptr<const game::ShopItem> item) {
    SetShopItem(std::move(item));
    const Destination* destination = FindDestination(leadsTo);
    const auto reward = destination ? destination->reward() : std::nullopt;
    const auto look = reward ? LookOf(*reward) : std::nullopt;
    if (!look) return;
    SafeSetText(rewardLabel, look->Text);
    if (rewardIcon) look->ShowIcon(rewardIcon);
}

platform::DetachedTask<void> ShopEntryItem::Open() {
    const Destination* destination = FindDestination(leadsTo);
    if (!destination || !co_await destination->open() || !node) co_return;
    if (auto* shop = node->GetUpwards<ItemSeller>()) shop->Refresh();
}

} // namespace client
