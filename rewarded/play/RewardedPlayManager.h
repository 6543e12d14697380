#pragma once

#include "analytics/Stats.h"
#include "platform/scene/Signal.h"
#include "rewarded/play/RewardedCatalog.h"
#include "rewarded/play/RewardedRequests.h"
#include "rewarded/play/RewardedUser.h"

namespace client {

struct Features;

/// Some players are paid for playing: this game's partners, and this game itself, offer money for what they do there.
/// The service keeps the books; here lies its last answer. Without the experiment nothing is asked of it.
class RewardedPlayManager : public platform::Object {
public:
    /// Whether the service has let him in.
    platform::Task<bool> Init();
    platform::Task<bool> RefreshData();

    /// What the service has answered: the player's account, and what is on offer where that was asked. Whether all of
    /// it could be read; else everything stays as it was.
    bool Take(const json::object& answer, bool hasOffers);

    /// None until the service has answered.
    const RewardedUser* Me() const { return me ? &*me : nullptr; }
    const RewardedCatalog& Catalog() const { return catalog; }
    const RewardedPlayConfig& Config() const { return config; }
    /// The balance or an offer is another one now.
    platform::Signal<> changed;

    /// What the game itself says of its offers. Null where the content has nothing.
    static const game::RewardedAppComponent* Content();
    static int MinCashout();
    /// Whether he can have his balance paid out.
    bool CanCashOut() const { return me && me->Pennies > 0 && me->Pennies >= MinCashout(); }
    /// What the player can see now, in its order: completed ones as well.
    std::vector<RewardedOffer> VisibleOffers() const;
    int PenniesFor(const RewardedOffer& offer) const { return config.PenniesFor(offer.Coins); }

    /// Leads to a partner's game, by a link that tells him who came.
    void ClickOnRewardedApp(std::int64_t app) const;

    /// Tells the service which offers the player sees now: their time begins with it.
    platform::Task<bool> TrackNewlyVisibleOffers(std::vector<std::int64_t> offers);
    platform::Task<bool> CollectOffer(std::int64_t offer, std::int64_t app);
    /// Turns coins into cents. How many; none when it failed.
    platform::Task<std::optional<int>> Cashout();
    /// Has the whole balance paid out, as a card or by a campaign. What the service answers.
    struct Withdrawal {
        bool RequiresApproval = false;
        std::string OrderId;
    };
    platform::Task<std::optional<Withdrawal>> Withdraw(std::string email, std::string fullName, std::string campaignId,
                                                       std::string productId);

    // What he has done is kept until the service has heard of it.
    /// He has reached a level, counted from 0.
    platform::Task<void> TryCelebrateLevelUp(int level);
    /// He has bought something at this price.
    platform::Task<void> TryCelebrateIap(int pennies);
    static int CountEarnedOffers();
    /// Has those paid that the service has not heard of yet. Whether there was anything to see.
    platform::Task<bool> CelebrateEarnedOffers();
    /// A bar is full: what it pays, and what the next one would.
    struct BarReward {
        int Pennies = 0, NextPennies = 0;
    };
    /// Tells the service that he has done what one of this game's offers asks for, and celebrates it. False when it is
    /// not his to do, or was done already.
    platform::Task<bool> ForceCompleteAndCelebrateOffer(std::int64_t offer, std::optional<BarReward> bar = {});
    /// Shows what his turns have moved in the bars.
    platform::Task<void> FlushRewardedProgressiveQueuedEvents();

    /// For developers, where the service believes them. Its text, if it has one.
    platform::Task<std::optional<std::string>> DevAction(std::string action, json::object members);

private:
    /// The new account, if the service has accepted it.
    platform::Task<std::optional<json::object>> Ask(RewardedAction action, json::object members);
    bool TakeOffers(const json::object& answer);
    const RewardedOffer* FindOwnOffer(std::int64_t offer) const;
    bool CanComplete(std::int64_t offer) const;
    /// The first of this game's offers that are meant, at most so many.
    platform::Task<void> Earn(std::function<bool(const game::RewardedAppOfferData&)> isMeant, int most = INT_MAX);
    platform::Task<void> Celebrate(RewardedOffer offer);

    std::optional<RewardedUser> me;
    RewardedCatalog catalog;
    RewardedPlayConfig config;
    bool isCelebrating = false;
};

/// When the game starts: for players of the experiment alone.
platform::Task<void> BeginRewardedPlay();
/// What analytics know of his account there.
void DescribeRewardedPlay(const std::function<void(StatsUserProp, json::value)>& set);
void RegisterRewardedPlay(Features& features);

} // namespace client
