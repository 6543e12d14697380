#pragma once

#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"

namespace client {

/// Base class of dialogs that sell shop items. Implements the purchases.
class ItemSeller : public AnswerDialog<game::ShopPurchaseResult> {
public:
    /// Buys an item for coins or gems. If the player does not have enough of them, offers to buy more.
    platform::DetachedTask<void> BeginPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Buys an item for real money. If a running offer contains this item and alternatives to it, opens the offer
    /// instead.
    platform::DetachedTask<void> BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Offers the weekly, monthly and annual subscription, or only the product named `forcedProduct`.
    platform::DetachedTask<void> BeginSubscription(std::string forcedProduct = {});
    /// Tells the player that there are not enough coins or gems, and offers to buy more.
    platform::DetachedTask<void> OfferMissingCurrency(int currencyEtid);

    /// Updates the items. Shop cards call this function when the player has bought or claimed something in a dialog
    /// that the card has opened.
    void Refresh() { Rebuild(); }
    /// Call this when the player has used the ad ladder, a series of rewards for videos. Otherwise the game may offer
    /// the ladder when the shop closes.
    void OnAdLadderInteract() { answer.DidInteractAdLadder = true; }
    void Close() override;
    void OnFirstFrame() override;

protected:
    /// Updates the items after a purchase, or when an offer begins.
    virtual void Rebuild() {}
    virtual void ShowShelfFor(game::ShoppingContext context) = 0;
    virtual const char* Source() const = 0; // name of this shop, for analytics

private:
    platform::DetachedTask<void> Celebrate(std::vector<game::Grant> rewards);
    void ShowCurrencyShelf(int currencyEtid);
    bool isBusy = false;
};

} // namespace client
