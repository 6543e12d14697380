#pragma once

#include "analytics/Stats.h"
#include "platform/scene/Signal.h"
#include "rewarded/play/RewardedCatalog.h"
#include "rewarded/play/RewardedRequests.h"
#include "rewarded/play/RewardedUser.h"

namespace client {

struct Features;

/// Some players are paid for playing: this game and its partners' games offer money for certain tasks. The service
/// keeps the accounts; this class holds its last answer. Outside the experiment nothing is requested.
class RewardedPlayManager : public platform::Object {
public:
    /// Returns whether the service has accepted the player.
    platform::Task<bool> Init();
    platform::Task<bool> RefreshData();

    /// Applies an answer of the service: the player's account, and with `hasOffers` the offers. Returns false and
    /// changes nothing if the offers are invalid.
    bool ApplyAnswer(const json::object& answer, bool hasOffers);

    /// Returns null until the service has answered.
    const RewardedUser* Me() const { return me ? &*me : nullptr; }
    const RewardedCatalog& Catalog() const { return catalog; }
    const RewardedPlayConfig& Config() const { return config; }
    /// Raised when the balance or the offers have changed.
    platform::Signal<> changed;

    /// Returns the content's settings for this game's own offers; null if there are none.
    static const game::RewardedAppComponent* Content();
    static int MinCashout();
    /// Whether the balance is high enough for a payout.
    bool CanCashOut() const { return me && me->Pennies > 0 && me->Pennies >= MinCashout(); }
    /// Returns the offers that the player can see, including completed ones.
    std::vector<RewardedOffer> VisibleOffers() const;
    int PenniesFor(const RewardedOffer& offer) const { return config.PenniesFor(offer.Coins); }

    /// Opens the page of a partner's game, with a link that identifies the player.
    void ClickOnRewardedApp(std::int64_t app) const;

    /// Reports the offers that the player sees for the first time. That starts their time limits.
    platform::Task<bool> TrackNewlyVisibleOffers(std::vector<std::int64_t> offers);
    platform::Task<bool> CollectOffer(std::int64_t offer, std::int64_t app);
    /// Exchanges coins for cents. Returns the number of cents; none if the exchange failed.
    platform::Task<std::optional<int>> Cashout();
    /// The answer to a payout of the whole balance, as a gift card or by a campaign.
    struct Withdrawal {
        bool RequiresApproval = false;
        std::string OrderId;
    };
    platform::Task<std::optional<Withdrawal>> Withdraw(std::string email, std::string fullName, std::string campaignId,
                                                       std::string productId);

    // Completed tasks of this game's offers are stored until the service has confirmed them.
    /// Completes the offer for reaching a level, counted from 0.
    platform::Task<void> TryCelebrateLevelUp(int level);
    /// Completes the offers for a purchase at this price.
    platform::Task<void> TryCelebrateIap(int pennies);
    static int CountEarnedOffers();
    /// Reports the stored tasks to the service, and celebrates them. Returns whether it showed anything.
    platform::Task<bool> CelebrateEarnedOffers();
    /// The payments for a full bar, and for the next one.
    struct BarReward {
        int Pennies = 0, NextPennies = 0;
    };
    /// Reports one of this game's offers as complete, and celebrates it. Returns false if the player cannot complete
    /// the offer, or if the service does not confirm it.
    platform::Task<bool> ForceCompleteAndCelebrateOffer(std::int64_t offer, std::optional<BarReward> bar = {});
    /// Shows the queued progress of the bars.
    platform::Task<void> FlushRewardedProgressiveQueuedEvents();

    /// Sends a developer command. Returns the service's text, which may be empty; none if it was refused.
    platform::Task<std::optional<std::string>> DevAction(std::string action, json::object members);

private:
    /// Sends a request and applies the answer. None if it was not accepted.
    platform::Task<std::optional<json::object>> SendRequest(RewardedAction action, json::object members);
    bool ReadOffers(const json::object& answer);
    const RewardedOffer* FindOfferOfThisGame(std::int64_t offer) const;
    bool CanComplete(std::int64_t offer) const;
    /// Marks this game's offers that match as earned, `maxOffers` at most, and reports them.
    platform::Task<void> MarkEarnedAndCelebrate(std::function<bool(const game::RewardedAppOfferData&)> isMatch,
                                                int maxOffers = INT_MAX);
    platform::Task<void> Celebrate(RewardedOffer offer);

    std::optional<RewardedUser> me;
    RewardedCatalog catalog;
    RewardedPlayConfig config;
    bool isCelebrating = false;
};

/// Runs when the game starts. Sends requests only for players in the experiment.
platform::Task<void> StartRewardedPlay();
/// Reports the player's account to analytics.
void DescribeRewardedPlay(const std::function<void(StatsUserProp, json::value)>& set);
void RegisterRewardedPlay(Features& features);

} // namespace client
