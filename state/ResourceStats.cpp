#include "state/ResourceStats.h"

#include "content/KnownETs.h"
#include "state/Resources.h"

namespace game {

using client::StatsAction;
using client::StatsProp;

namespace {

struct TrackedResource {
    int etid;
    StatsProp walletProperty;
};

using namespace KnownETs;
constexpr std::array trackedResources{
    TrackedResource{Coins, StatsProp::coins},
    TrackedResource{ResourceGems, StatsProp::gems},
    TrackedResource{ResourceXp, StatsProp::xp},
    TrackedResource{PowerUpTimeExtend, StatsProp::powerup_time_extend},
    TrackedResource{PowerUpSwap, StatsProp::powerup_swap},
    TrackedResource{PowerUpSuperSwap, StatsProp::powerup_super_swap},
    TrackedResource{PowerUpHint, StatsProp::powerup_hint},
    TrackedResource{SoloPowerupRevealLetters5, StatsProp::solo_powerup_letters5},
    TrackedResource{SoloPowerupRevealLetters10, StatsProp::solo_powerup_letters10},
    TrackedResource{SoloPowerupRevealHint, StatsProp::solo_powerup_hint},
    TrackedResource{SoloPowerupRevealWrong, StatsProp::solo_powerup_wrong},
    TrackedResource{CollectionEventResource005, StatsProp::collection_currency_005},
    TrackedResource{CollectionEventResource006, StatsProp::collection_currency_006},
    TrackedResource{CollectionEventResource007, StatsProp::collection_currency_007},
};

} // namespace

void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& context,
                        bool isExpiring) {
    if (change == 0 || std::ranges::find(trackedResources, etid, &TrackedResource::etid) == trackedResources.end())
        return;
    client::StatsProps& properties = *context.additionalStatsProps;
    properties[StatsProp::entity_template_name] =
        (isExpiring ? "expiring_" : "") + player.Templates().GetEntityTemplateName(etid);
    properties[StatsProp::source] = context.GetStatString();
    properties[StatsProp::quantity] = std::abs(change);
    properties[StatsProp::new_value] = newValue;
    for (auto& [property, value] : CurrentActivity::Describe()) properties[property] = value;
    client::Stats::Count(change > 0 ? StatsAction::econ_resource_earned : StatsAction::econ_resource_spent, properties);
}

void LogInventory(const LivePlayer& player, Time now) {
    client::StatsProps wallet;
    for (const auto& [etid, property] : trackedResources) wallet[property] = GetResourceValue(player, etid, now);
    client::Stats::Count(StatsAction::econ_wallet, std::move(wallet));
}

} // namespace game
