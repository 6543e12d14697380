// An offer wall: players earn money by completing offers in this game and in partners' games, and can have it paid out.
#include "backend/Rewarded.h"

namespace backend {

namespace {

/// A player's balances, payouts and progress on offers. `state` has the format in which clients receive them.
class Wallet {
public:
    explicit Wallet(const Call& call) : call(call) {
        const auto storedState =
            call.Data().Find<std::string>("SELECT state FROM rewarded_user WHERE player = ?", call.caller.player);
        if (storedState) state = ParseStoredJson(call.Data(), *storedState).as_object();
    }
    void Save() const {
        call.Data().Run("INSERT OR REPLACE INTO rewarded_user (player, state) VALUES (?, ?)", call.caller.player,
                        json::serialize(state));
    }

    json::array& List(std::string_view name) {
        json::value& list = state[name];
        return list.is_array() ? list.get_array() : list.emplace_array();
    }
    json::object& Member(std::string_view name) { return EnsureObject(state, name); }
    /// Returns the record of an app's offers. `name` is "CompletedOffers", or "ExtendedOffers" for the offers that the
    /// player has seen.
    json::object& Offers(Id app, std::string_view name) {
        return EnsureObject(EnsureObject(Member("ProgressionState"), std::to_string(app)), name);
    }
    /// Returns when the player first saw the offer. Returns the current time if the player has not seen it yet.
    Int FirstSeenOn(Id offer) {
        const json::value* seen = Find("ExtendedOffers", offer);
        return seen ? NumberOf(seen->as_object(), "OfferedOn") : call.Now();
    }
    bool HasCompleted(Id offer) { return Find("CompletedOffers", offer); }
    /// Offers that the player has seen, but not completed.
    std::set<Id> UncompletedOffers() {
        std::set<Id> uncompleted;
        for (auto& [app, progress] : Member("ProgressionState")) {
            const json::object completed = EnsureObject(progress.as_object(), "CompletedOffers");
            for (const auto& [offer, seen] : EnsureObject(progress.as_object(), "ExtendedOffers"))
                if (!completed.contains(offer)) uncompleted.insert(std::stoll(offer));
        }
        return uncompleted;
    }
    Int Balance(std::string_view currency) {
        Int sum = 0;
        for (const json::value& grant : List(currency)) sum += NumberOf(grant.as_object(), "GrantAmount");
        return sum;
    }
    void Credit(std::string_view currency, std::string_view lifetime, Int amount, std::string_view source, Id app) {
        if (amount <= 0) return;
        List(currency).push_back(
            {{"GrantTime", call.Now()}, {"GrantAmount", amount}, {"GrantSource", source}, {"GrantSourceApp", app}});
        state[lifetime] = NumberOf(state, lifetime) + amount;
    }
    /// Spends the whole balance of a currency except for `remainder`. Moves the spent grants to the history.
    void SpendAllExcept(std::string_view currency, std::string_view history, Int remainder) {
        for (json::value& grant : std::exchange(List(currency), {})) List(history).push_back(std::move(grant));
        if (remainder > 0)
            List(currency).push_back({{"GrantTime", call.Now()}, {"GrantAmount", remainder}, {"GrantSource", "rest"}});
    }

    json::object state;

private:
    const json::value* Find(std::string_view list, Id offer) {
        for (auto& [app, progress] : Member("ProgressionState"))
            if (const json::value* found = EnsureObject(progress.as_object(), list).if_contains(std::to_string(offer)))
                return found;
        return nullptr;
    }
    static json::object& EnsureObject(json::object& parent, std::string_view name) {
        json::value& member = parent[name];
        return member.is_object() ? member.get_object() : member.emplace_object();
    }
    const Call& call;
};

const json::object& Config(const Call& call) { return call.context.settings.rewarded.at("Config").as_object(); }

struct Offer {
    Id app = 0;
    Int coins = 0;
    Int seconds = 0;        ///< time limit in seconds, counted from when the player first saw the offer
    bool isOwn = false;     ///< the offer is for this game, not for a partner's
    json::object clientApp; ///< the offer's app as clients receive it, but with only this offer
};

/// Returns the offer as it was at `time`; none if it did not exist then. Its coins are converted to the current value
/// of a coin.
std::optional<Offer> FindOfferAt(const Call& call, Int time, Id id) {
    const auto rules = call.context.ruleHistory.At("Rewarded", time);
    if (!rules) return {};
    const Int coinsPerPenny = NumberOf(Config(call), "CoinsPerPenny"),
              formerCoinsPerPenny = NumberOf(rules->at("Config").as_object(), "CoinsPerPenny");
    for (const json::value& app : rules->at("AllApps").as_array())
        for (const json::value& offer : app.at("Offers").as_array()) {
            if (NumberOf(offer.as_object(), "OfferId") != id) continue;
            json::object clientApp = app.as_object(), offerCopy = offer.as_object();
            const Int coins = NumberOf(offerCopy, "GrantAmount") * (formerCoinsPerPenny > 0 ? coinsPerPenny : 1) /
                              std::max(formerCoinsPerPenny, Int(1));
            const Int seconds = NumberOf(offerCopy, "DurationSeconds");
            offerCopy["GrantAmount"] = coins;
            clientApp["Offers"] = json::array{std::move(offerCopy)};
            const bool isOwn = clientApp.contains("TarnwickAppId") && NumberOf(clientApp, "TarnwickAppId") == call.app;
            return Offer{NumberOf(clientApp, "AppId"), coins, seconds, isOwn, std::move(clientApp)};
        }
    return {};
}

/// Returns the offer with the terms that applied when the player first saw it. If these have expired, returns the offer
/// with its current terms.
std::optional<Offer> FindOffer(const Call& call, Wallet& wallet, Id id) {
    constexpr Int graceTime = week; // extra time, since the player may have completed the offer offline
    const Int firstSeen = wallet.FirstSeenOn(id);
    auto offer = FindOfferAt(call, firstSeen, id);
    const bool isStillValid = offer && (wallet.HasCompleted(id) || call.Now() < firstSeen + offer->seconds + graceTime);
    return isStillValid ? std::move(offer) : FindOfferAt(call, call.Now(), id);
}

Answer AnswerWithWallet(const Call& call, Id) {
    Wallet wallet(call);
    json::object me = std::move(wallet.state);
    for (const char* name : {"PlayerId", "RewardedUserId"}) me[name] = call.caller.player;
    me["AppId"] = call.app;
    return json::object{{"Me", std::move(me)}};
}

Answer AnswerWithOffers(const Call& call, Id) {
    Answer answer = AnswerWithWallet(call, 0);
    for (const char* part : {"AllApps", "Config"}) answer->emplace(part, call.context.settings.rewarded.at(part));
    Wallet wallet(call);
    json::array& apps = answer->at("AllApps").as_array();
    auto removedOffers = wallet.UncompletedOffers(); // the loop below erases the offers that still exist
    for (json::value& app : apps)
        for (json::value& offer : app.at("Offers").as_array()) {
            const Id id = NumberOf(offer.as_object(), "OfferId");
            if (const auto shownOffer = FindOffer(call, wallet, id))
                offer.as_object()["GrantAmount"] = shownOffer->coins;
            removedOffers.erase(id);
        }
    for (const Id id : removedOffers)
        if (auto shownOffer = FindOffer(call, wallet, id)) apps.push_back(std::move(shownOffer->clientApp));
    return answer;
}

ChangeResult InitWallet(const Call& call) {
    Wallet wallet(call);
    wallet.state.emplace("InstallDate", call.Now());
    wallet.Save();
    return 0;
}

ChangeResult MarkOffersSeen(const Call& call) {
    Wallet wallet(call);
    for (const Id id : call.Numbers("Offers"))
        if (const auto offer = FindOffer(call, wallet, id))
            wallet.Offers(offer->app, "ExtendedOffers")
                .emplace(std::to_string(id), json::object{{"OfferedOn", call.Now()}});
    wallet.Save();
    return 0;
}

/// Marks an offer as completed. Changes nothing if the player has already completed it.
ChangeResult CompleteOffer(const Call& call, Id id) {
    Wallet wallet(call);
    const auto offer = FindOffer(call, wallet, id);
    if (!offer) return Refuse(Refusal::Unknown);
    wallet.Offers(offer->app, "CompletedOffers").emplace(std::to_string(id), json::object{{"Ready", true}});
    wallet.Save();
    return id;
}

ChangeResult CollectOffer(const Call& call) {
    const Id id = call.Number("OfferId");
    Wallet wallet(call);
    const auto offer = FindOffer(call, wallet, id);
    json::value* completion =
        offer ? wallet.Offers(offer->app, "CompletedOffers").if_contains(std::to_string(id)) : nullptr;
    if (!completion || !FlagOf(completion->as_object(), "Ready")) return Refuse(Refusal::Unknown);
    if (!FlagOf(completion->as_object(), "Collected")) {
        *completion = {
            {"Ready", true}, {"Collected", true}, {"CollectedOn", call.Now()}, {"CollectedAmount", offer->coins}};
        wallet.Credit("SoftCurrency", "SoftCurrencyLifetimeEarnings", offer->coins, "offer", offer->app);
        wallet.state["LastCollection"] = call.Now();
    }
    wallet.Save();
    return id;
}

/// Completes an offer that is for this game itself, and credits the money. Trusts the client, because the operator of
/// the service approves every payout.
ChangeResult CompleteOwnOffer(const Call& call, Id id, const Offer& offer) {
    Wallet wallet(call);
    json::object& completed = wallet.Offers(offer.app, "CompletedOffers");
    const Int coinsPerPenny = NumberOf(Config(call), "CoinsPerPenny");
    if (!completed.contains(std::to_string(id))) {
        completed.emplace(std::to_string(id), json::object{{"Ready", true},
                                                           {"Collected", true},
                                                           {"CollectedOn", call.Now()},
                                                           {"CollectedAmount", offer.coins}});
        wallet.Credit("USDPennies", "USDPenniesLifetimeEarnings", coinsPerPenny > 0 ? offer.coins / coinsPerPenny : 0,
                      "offer", offer.app);
    }
    wallet.Save();
    return id;
}

/// Completes an offer without proof, and pays its reward. For partners' offers, this is possible only while the service
/// runs as a trial.
ChangeResult CompleteOfferDirectly(const Call& call) {
    const Id id = call.Number("OfferId");
    Wallet wallet(call);
    const auto offer = FindOffer(call, wallet, id);
    if (offer && offer->isOwn) return CompleteOwnOffer(call, id, *offer);
    if (!call.context.settings.isTrial) return Refuse(Refusal::Unknown);
    const ChangeResult completed = CompleteOffer(call, id);
    return completed ? CollectOffer(call) : completed;
}

/// Exchanges coins for cents, and returns the cents.
ChangeResult CashOut(const Call& call) {
    const Int coinsPerPenny = NumberOf(Config(call), "CoinsPerPenny");
    Wallet wallet(call);
    const Int coins = wallet.Balance("SoftCurrency"), pennies = coinsPerPenny > 0 ? coins / coinsPerPenny : 0;
    if (pennies == 0) return 0;
    wallet.SpendAllExcept("SoftCurrency", "SoftCurrencyHistory", coins - pennies * coinsPerPenny);
    wallet.Credit("USDPennies", "USDPenniesLifetimeEarnings", pennies, "cashout", 0);
    wallet.List("CashoutHistory")
        .push_back({{"CashoutTime", call.Now()},
                    {"SoftCurrencyWithdraw", pennies * coinsPerPenny},
                    {"USDPenniesGrant", pennies}});
    wallet.Save();
    return pennies;
}

Answer AnswerCashOut(const Call& call, Int pennies) {
    Answer answer = AnswerWithWallet(call, 0);
    answer->insert({{"CoinsConsumed", pennies * NumberOf(Config(call), "CoinsPerPenny")},
                    {"USDPenniesGenerated", pennies},
                    {"LimitHit", false}});
    return answer;
}

/// Returns the minimum payment for the chosen method, in cents; none if the method is not offered.
std::optional<Int> MinPayment(const Call& call) {
    const json::object& methods = Config(call).at("GiftCardConfig").as_object();
    const std::string product = call.Text("ProductId"), campaign = call.Text("CampaignId");
    for (const auto& [id, minValue] : {std::pair("MultiProductCampaignId", "MultiProductRewardMinValuePennies"),
                                       std::pair("DonationProductCampaignId", "DonationProductRewardMinValuePennies")})
        if (product.empty() && !campaign.empty() && campaign == TextOf(methods, id)) return NumberOf(methods, minValue);
    for (const auto& [key, text] : methods.at("IndividualProductDetails").as_object()) {
        const json::value details = json::parse(text.as_string());
        if (TextOf(details.at("product").as_object(), "id") != product || product.empty()) continue;
        return std::max(100L, std::lround(details.at("product").at("skus").at(0).at("min").to_number<double>() * 100));
    }
    return {};
}

/// Stores an order to pay out the player's balance. The operator of the service has to approve each order and make the
/// payment by hand.
ChangeResult Withdraw(const Call& call) {
    Wallet wallet(call);
    const Int pennies = wallet.Balance("USDPennies");
    const auto minPayment = MinPayment(call);
    if (!minPayment || pennies < std::max(Int(1), *minPayment) || !call.Text("Email").contains('@'))
        return Refuse(Refusal::Unknown);
    const Id order = Int(wallet.List("PendingOrders").size()) + 1;
    wallet.SpendAllExcept("USDPennies", "USDPenniesGrantHistory", 0);
    wallet.List("PendingOrders")
        .push_back({{"PendingOrderId", order},
                    {"USDPenniesGrant", pennies},
                    {"CreatedOnTime", call.Now()},
                    {"EmailRecipient", call.Text("Email", 200)},
                    {"FullName", call.Text("FullName", 200)},
                    {"ProductId", call.Text("ProductId")},
                    {"CampaignId", call.Text("CampaignId")}});
    wallet.Save();
    return order;
}

Answer AnswerWithdraw(const Call& call, Id order) {
    Answer answer = AnswerWithWallet(call, 0);
    answer->insert({{"RequiresApproval", true}, {"OrderId", fmt::format("{}-{}", call.caller.player, order)}});
    return answer;
}

ChangeResult RunDeveloperAction(const Call& call) {
    if (!call.context.settings.isTrial) return Refuse(Refusal::Unknown);
    const std::string action = call.Text("DevAction"), offer = TextOf(call.Object("DevParams"), "OfferId");
    if (action == "CompleteOffer") return CompleteOffer(call, std::atoll(offer.c_str()));
    if (action == "SetExperimentOverrides") {
        Wallet wallet(call);
        wallet.Member("ExperimentOverrides") = call.Object("Overrides");
        wallet.Save();
    }
    return 0;
}

Answer AnswerDeveloper(const Call& call, Id) {
    Answer answer = AnswerWithWallet(call, 0);
    const json::object& parameters = call.Object("DevParams");
    if (call.Text("DevAction") == "GenerateCompleteOfferUrl")
        answer->emplace("ResponseString",
                        fmt::format("{}/Rewarded?Action=DevAdmin&OfferId={}", call.context.ServiceUrl("http"),
                                    TextOf(parameters, "OfferId", 20)));
    return answer;
}

} // namespace

void AddRewardedActions(Actions& actions) {
    actions["Rewarded/Init"] = {Needs::Player, InitWallet, AnswerWithOffers};
    actions["Rewarded/Refresh"] = {Needs::Player, {}, AnswerWithOffers};
    actions["Rewarded/MarkOffersExtended"] = {Needs::Player, MarkOffersSeen, AnswerWithWallet};
    actions["Rewarded/CollectOffer"] = {Needs::Player, CollectOffer, AnswerWithWallet};
    actions["Rewarded/DirectCompleteOffer"] = {Needs::Player, CompleteOfferDirectly, AnswerWithWallet};
    actions["Rewarded/Cashout"] = {Needs::Player, CashOut, AnswerCashOut};
    actions["Rewarded/Withdraw"] = {Needs::Player, Withdraw, AnswerWithdraw};
    actions["Rewarded/DevAdmin"] = {Needs::Player, RunDeveloperAction, AnswerDeveloper};
}

} // namespace backend
