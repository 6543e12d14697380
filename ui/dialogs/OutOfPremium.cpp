#include "ui/dialogs/OutOfPremium.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "state/ET.h"
#include "state/Resources.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

Task<bool> DisplayOutOfPremium(std::vector<game::Requirement> failedRequirements, int currencyEtid) {
    int needed = -1; // missing amount of the currency; negative if none is missing, so no package is offered
    const int owned = GameState::Player ? game::GetResourceValue(*GameState::Player, currencyEtid, GameTime::Now()) : 0;
    for (const game::Requirement& requirement : failedRequirements)
        if (requirement.requirement_type() == game::ResourceRequirement &&
            requirement.check_subject_id() == currencyEtid)
            needed = std::max(needed, requirement.check_amount() - owned);
    return DisplayOutOfPremium(needed, currencyEtid);
}

Task<bool> DisplayOutOfPremium(int additionalPremiumRequired, int currencyEtid, bool skipOffer) {
    const auto package = skipOffer || !OfferPremiumPackage
                             ? std::nullopt
                             : GetSufficientPremiumPackage(additionalPremiumRequired, currencyEtid);
    if (package) {
        co_await OfferPremiumPackage(*package);
        co_return false;
    }
    const std::string keySuffix = currencyEtid == game::KnownETs::ResourceGems ? "_gems" : "";
    co_return co_await AlertDialog::Display(Loc::alize(game::General, "oor_header" + keySuffix),
                                            Loc::alize(game::General, "oor_body" + keySuffix),
                                            Loc::alize(game::General, "oor_button"), true);
}

std::optional<int> GetSufficientPremiumPackage(int additionalPremiumRequired, int currencyEtid) {
    const auto* catalog = ET::Find<game::ShopCatalog>(game::KnownETs::PremiumCurrencyCatalog);
    if (!catalog || additionalPremiumRequired < 0) return {};
    std::optional<int> cheapest;
    int lowestPrice = 0;
    for (const game::ShopItem& item : catalog->contents()) {
        if (!item.iap_entity_template_id()) continue; // skips headings, which have no product
        const auto* package = ET::Find<game::IAPComponent>(item.iap_entity_template_id());
        if (!package || (cheapest && package->msrp_pennies() >= lowestPrice)) continue;
        const bool covers = std::ranges::any_of(package->grants(), [&](const game::Grant& grant) {
            return grant.grant_type() == game::ResourceGrant && grant.grant_subject_id() == currencyEtid &&
                   grant.grant_amount() >= additionalPremiumRequired;
        });
        if (!covers) continue;
        cheapest = item.iap_entity_template_id();
        lowestPrice = package->msrp_pennies();
    }
    return cheapest;
}

} // namespace client
