// Offers for players who have few coins. Players who have paid before are offered a coin package, and all others a
// video.
#include "ads/offers/AdOfferDialog.h"
#include "ads/offers/AdOffers.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/offers/OfferDialog.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

/// Name of the counter that holds the id of the package that was offered last.
constexpr const char* previousPackageCounter = "low_coins_prev_package";

void LogDeal(const char* type, bool isAccepted, StatsProps properties = {}) {
    properties[StatsProp::type] = std::string(type);
    properties[StatsProp::accepted] = isAccepted;
    Stats::Count(StatsAction::view_low_coins_deal, std::move(properties));
}

} // namespace

Task<bool> DisplayLowCoinsVideo() {
    const std::string choice = co_await AdOfferDialog::Display(
        {.Title = Loc::alize(game::General, "low_coins_title"),
         .Body = Loc::alize(game::General, "low_coins_body"),
         .Choices = {CreateVideoChoice("low_coins_rv", {CreateCoinGrant(10)}, game::GrantContextType::LowCoinsRV)},
         .Picture = "Art/Icons/CoinsSome",
         .IsSystemDialog = false});
    LogDeal("rv", !choice.empty());
    co_return !choice.empty();
}

Task<bool> DisplayLowCoins(int featureEtid) {
    const auto* deals = ET::Find<game::LowCoinsComponent>(featureEtid);
    if (!deals || deals->rotating_package_etids().empty()) {
        logger.Error("no rotating package etids for LowCoinsPayerDialog, not showing dialog");
        co_return false;
    }
    const auto& packages = deals->rotating_package_etids();
    const int previousPackageEtid = game::GetCounterValue(*GameState::Player, previousPackageCounter);
    const auto previousEntry = std::ranges::find(packages, previousPackageEtid);
    const int packageIndex =
        previousEntry == packages.end() ? 0 : int(previousEntry - packages.begin() + 1) % packages.size();
    const int package = packages[packageIndex];
    const auto& discounts = deals->rotating_package_percent_offs();
    const int percentOff = packageIndex < discounts.size() ? discounts[packageIndex] : 0;
    WrapErrors(Enqueue(game::CreateSetCounterCommand(previousPackageCounter, package)));

    const bool isPerfect = featureEtid == game::KnownETs::FeaturePerfectDeal02;
    const bool isBought = co_await OfferDialog::Display(package, isPerfect ? Offers::PerfectDeal : Offers::LowCoins,
                                                        "low_coins_dialog", percentOff);
    LogDeal("iap", isBought, {{StatsProp::entity_template_name, ET::GetName(package)}});
    if (isBought) WrapErrors(Enqueue(game::CreateSetTimerCommand("LOW_COINS_ACCEPT_TIMESTAMP", GameTime::Now())));
    co_return isBought;
}

} // namespace client
