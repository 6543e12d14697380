#include "app/Environment.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "devtools/DeveloperTools.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "rewarded/progressive_ltv/ProgressiveLtv.h"
#include "ui/dialogs/AlertDialog.h"

namespace client {
namespace {

/// Assigns the player to a variant of one of the service's experiments. An empty `variant` restores the original one.
void SetVariant(const char* experiment, std::optional<int> variant) {
    const auto& manager = ServiceLocator::RewardedPlay;
    if (!manager || !manager->Me()) return;
    json::object overrides; // contains all overrides, since the service deletes those that are not sent
    for (const auto& [name, value] : manager->Me()->ExperimentOverrides) overrides[name] = value;
    overrides.erase(experiment);
    if (variant) overrides[experiment] = *variant;
    WrapErrors(manager->DevAction("SetExperimentOverrides", {{"Overrides", std::move(overrides)}}));
}

/// Sends a request as if it came from a partner. `action` is "CompleteOffer" or "GenerateCompleteOfferUrl".
platform::Task<void> ReportAsPartner(const char* action, std::int64_t offer) {
    PlayClip("AdminAction");
    json::object parameters{{"OfferId", std::to_string(offer)}, {"Platform", "Android"}};
    for (const char* id : {"adid", "advertising_id"}) parameters[id] = Environment::Current->AdvertisingId();
    const auto response =
        co_await ServiceLocator::RewardedPlay->DevAction(action, {{"DevParams", std::move(parameters)}});
    if (response && !response->empty()) co_await AlertDialog::Display(action, *response);
}

const DeveloperTools rewardedTools([](DeveloperTools& tools) {
    tools.Action("IncrementRewardedProgressiveLtvBar", [](const game::AdminCommand&, game::CommandScope& scope) {
        game::FillProgressiveBarExceptLastTurn(scope.player, scope.now);
    });
    tools.Button(
        "Rewarded bar: one turn left", [] { RunAction("IncrementRewardedProgressiveLtvBar"); },
        DeveloperTools::ButtonGroup::Rare);
    tools.Action("CountRewardedProgressiveTurn", [](const game::AdminCommand&, game::CommandScope& scope) {
        game::IncrementProgressiveLtv(scope.player, scope.now);
    });
    tools.Button(
        "Rewarded bar: a turn",
        [] {
            RunAction("CountRewardedProgressiveTurn");
            if (const auto& manager = ServiceLocator::RewardedPlay)
                WrapErrors(manager->FlushRewardedProgressiveQueuedEvents());
        },
        DeveloperTools::ButtonGroup::Rare);
    tools.Page(
        "Rewarded play",
        [] {
            std::vector<DeveloperRow> rows;
            const auto& manager = ServiceLocator::RewardedPlay;
            const RewardedUser* me = manager ? manager->Me() : nullptr;
            if (!me) return std::vector<DeveloperRow>{{"This player has no access to rewarded play", {}}};
            rows.push_back({fmt::format("Balance {}, pending payout {}", FormatPennies(me->Pennies),
                                        FormatPennies(me->PendingPennies)),
                            {}});
            for (const char* experiment : {RewardedExperiments::LtvPayouts, RewardedExperiments::ProgressiveLtv})
                rows.push_back({fmt::format("{}: {}", experiment, me->GetExperimentVariant(experiment)),
                                {{"0", [experiment] { SetVariant(experiment, 0); }},
                                 {"1", [experiment] { SetVariant(experiment, 1); }},
                                 {"No override", [experiment] { SetVariant(experiment, std::nullopt); }}}});
            for (const RewardedOffer& offer : manager->VisibleOffers())
                rows.push_back(
                    {offer.Description,
                     {{"Complete",
                       [id = offer.Id] {
                           WrapErrors(ServiceLocator::RewardedPlay->ForceCompleteAndCelebrateOffer(id));
                       }},
                      {"As partner", [id = offer.Id] { WrapErrors(ReportAsPartner("CompleteOffer", id)); }},
                      {"Link", [id = offer.Id] { WrapErrors(ReportAsPartner("GenerateCompleteOfferUrl", id)); }},
                      {"Visit", [app = offer.AppId] { ServiceLocator::RewardedPlay->ClickOnRewardedApp(app); }}}});
            return rows;
        },
        DeveloperTools::ButtonGroup::Rare);
});

} // namespace
} // namespace client
