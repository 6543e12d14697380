#pragma once

#include "analytics/Stats.h"
#include "platform/scene/Signal.h"
#include "rewarded/play/RewardedCatalog.h"
#include "rewarded/play/RewardedRequests.h"
#include "rewarded/play/RewardedUser.h"

namespace client {

struct Features;

/// Manages rewarded play: players in an experiment earn money by completing offers.
class RewardedPlayManager : public platform::Object {
public:
    /// Loads the player's account and the offers. If the player has no account yet, the service creates one. Returns
    /// whether the request has succeeded.
    platform::Task<bool> Init();
    platform::Task<bool> RefreshData();

    /// Stores the account from a response of the service, and the offers if `hasOffers` is true. If the offers are
    /// invalid, changes nothing and returns false.
    bool ApplyResponse(const json::object& response, bool hasOffers);

    /// Returns the player's account; null until the service has answered.
    const RewardedUser* Me() const { return me ? &*me : nullptr; }
    const RewardedCatalog& Catalog() const { return catalog; }
    const RewardedPlayConfig& Config() const { return config; }
    /// Raised after each valid response of the service, since it may have changed the balance or the offers.
    platform::Signal<> changed;

    /// Returns the content record with this game's offers and the minimum payout; null if there is none.
    static const game::RewardedAppComponent* Content();
    static int MinCashout();
    /// Whether the balance is high enough for a payout.
    bool CanCashOut() const { return me && me->Pennies > 0 && me->Pennies >= MinCashout(); }
    /// Returns the offers that the player can see, including completed ones.
    std::vector<RewardedOffer> VisibleOffers() const;
    int PenniesFor(const RewardedOffer& offer) const { return config.PenniesFor(offer.Coins); }

    /// Opens the page of a partner's game in the browser. The link identifies the player.
    void ClickOnRewardedApp(std::int64_t app) const;

    /// Tells the service that the player now sees these offers for the first time. The time limits of the offers start
    /// then.
    platform::Task<bool> TrackNewlyVisibleOffers(std::vector<std::int64_t> offers);
    platform::Task<bool> CollectOffer(std::int64_t offer, std::int64_t app);
    /// Exchanges the player's coins for money. Returns the amount in cents; none if the exchange failed.
    platform::Task<std::optional<int>> Cashout();
    /// The service's answer to a payout of the whole balance.
    struct Withdrawal {
        bool RequiresApproval = false;
        std::string OrderId;
    };
    platform::Task<std::optional<Withdrawal>> Withdraw(std::string email, std::string fullName, std::string campaignId,
                                                       std::string productId);

    /// Completes the offer for reaching this level, if there is one. `level` is the index of the level: 4 for level 5.
    platform::Task<void> TryCelebrateLevelUp(int level);
    /// Completes each offer that asks for a purchase, if the player has paid at least the offer's minimum price.
    /// `pennies` is the price paid, in cents.
    platform::Task<void> TryCelebrateIap(int pennies);
    static int CountEarnedOffers();
    /// Reports completed offers to the service, and shows the payments to the player. Returns whether a payment was
    /// shown.
    platform::Task<bool> CelebrateEarnedOffers();
    /// The payment for a progress bar that the player has filled, and the payment for the next bar.
    struct BarReward {
        int Pennies = 0, NextPennies = 0;
    };
    /// Completes the offer at the service, and shows the payment. Returns false if the player cannot complete the
    /// offer, or if the service does not confirm it.
    platform::Task<bool> ForceCompleteAndCelebrateOffer(std::int64_t offer, std::optional<BarReward> bar = {});
    /// Shows the progress towards cash rewards that was queued during play, and completes the offer of each progress
    /// bar that became full.
    platform::Task<void> FlushRewardedProgressiveQueuedEvents();

    /// Sends a developer command to the service. Returns the text of the answer; none if the request failed.
    platform::Task<std::optional<std::string>> DevAction(std::string action, json::object members);

private:
    /// Sends a request, applies the answer and returns it. Returns none if the request failed.
    platform::Task<std::optional<json::object>> SendRequest(RewardedAction action, json::object members);
    bool ReadOffers(const json::object& response);
    const RewardedOffer* FindOfferOfThisGame(std::int64_t offer) const;
    bool CanComplete(std::int64_t offer) const;
    /// Completes up to `maxOffers` of this game's offers for which `isMatch` returns true.
    platform::Task<void> MarkEarnedAndCelebrate(std::function<bool(const game::RewardedAppOfferData&)> isMatch,
                                                int maxOffers = INT_MAX);
    platform::Task<void> Celebrate(RewardedOffer offer);

    std::optional<RewardedUser> me;
    RewardedCatalog catalog;
    RewardedPlayConfig config;
    bool isCelebrating = false;
};

/// Sets up rewarded play when the game starts. Sends requests only if the player is in the experiment.
platform::Task<void> StartRewardedPlay();
/// Adds the player's earnings in rewarded play to the analytics properties.
void AddRewardedPlayProperties(const std::function<void(StatsUserProp, json::value)>& set);
void RegisterRewardedPlay(Features& features);

} // namespace client
