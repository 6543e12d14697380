#pragma once

#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"

namespace client {

/// A dialog in which things are for sale, whatever shows them. Buying is the same everywhere.
class ItemSeller : public AnswerDialog<game::ShopPurchaseResult> {
public:
    /// For coins or gems. Who has too little is offered what covers it, or told so and led to more.
    platform::Errand<void> BeginPurchase(std::shared_ptr<const game::ShopItem> item);
    /// For money.
    platform::Errand<void> BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item);
    /// All lengths of the subscription, or the one product of that name.
    platform::Errand<void> BeginSubscription(std::string forcedProduct = {});
    /// Tells the player that he has too little, and leads him to more.
    platform::Errand<void> OfferMore(int currencyEtid);

    /// For cards that changed what is for sale.
    void Refresh() { Rebuild(); }
    /// He has climbed the ladder of gifts from here.
    void OnAdLadderInteract() { answer.DidInteractAdLadder = true; }
    void Close() override;
    void OnFirstFrame() override;

protected:
    /// Shows what is for sale now that something was bought or an offer has begun.
    virtual void Rebuild() {}
    virtual void TurnTo(game::ShoppingContext context) = 0;
    virtual const char* Source() const = 0; // for analytics

private:
    platform::Errand<void> Celebrate(std::vector<game::Grant> given);
    void TurnToMore(int currencyEtid);
    bool isBusy = false;
};

} // namespace client
