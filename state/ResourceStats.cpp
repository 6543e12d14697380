#include "state/ResourceStats.h"

#include "content/KnownETs.h"
#include "state/Resources.h"

namespace game {

using client::StatsAction;
using client::StatsProp;

namespace {

struct FollowedResource {
    int etid;
    StatsProp inWallet;
};

using namespace KnownETs;
constexpr std::array followed{
    FollowedResource{Coins, StatsProp::coins},
    FollowedResource{ResourceGems, StatsProp::gems},
    FollowedResource{ResourceXp, StatsProp::xp},
    FollowedResource{PowerUpTimeExtend, StatsProp::powerup_time_extend},
    FollowedResource{PowerUpSwap, StatsProp::powerup_swap},
    FollowedResource{PowerUpSuperSwap, StatsProp::powerup_super_swap},
    FollowedResource{PowerUpHint, StatsProp::powerup_hint},
    FollowedResource{SoloPowerupRevealLetters5, StatsProp::solo_powerup_letters5},
    FollowedResource{SoloPowerupRevealLetters10, StatsProp::solo_powerup_letters10},
    FollowedResource{SoloPowerupRevealHint, StatsProp::solo_powerup_hint},
    FollowedResource{SoloPowerupRevealWrong, StatsProp::solo_powerup_wrong},
    FollowedResource{CollectionEventResource005, StatsProp::collection_currency_005},
    FollowedResource{CollectionEventResource006, StatsProp::collection_currency_006},
    FollowedResource{CollectionEventResource007, StatsProp::collection_currency_007},
};

} // namespace

void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& why,
                        bool isExpiring) {
    if (change == 0 || std::ranges::find(followed, etid, &FollowedResource::etid) == followed.end()) return;
    client::StatsProps& properties = *why.additionalStatsProps;
    properties[StatsProp::entity_template_name] =
        (isExpiring ? "expiring_" : "") + player.Templates().GetEntityTemplateName(etid);
    properties[StatsProp::source] = why.GetStatString();
    properties[StatsProp::quantity] = std::abs(change);
    properties[StatsProp::new_value] = newValue;
    for (auto& [property, value] : CurrentActivity::Describe()) properties[property] = value;
    client::Stats::Count(change > 0 ? StatsAction::econ_resource_earned : StatsAction::econ_resource_spent, properties);
}

void LogInventory(const LivePlayer& player, Time now) {
    client::StatsProps wallet;
    for (const auto& [etid, property] : followed) wallet[property] = GetResourceValue(player, etid, now);
    client::Stats::Count(StatsAction::econ_wallet, std::move(wallet));
}

} // namespace game
