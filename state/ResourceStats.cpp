#include "state/ResourceStats.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"

namespace game {

using client::StatsAction;
using client::StatsProp;

namespace {
using namespace KnownETs;
constexpr std::array followed{Coins,
                              ResourceGems,
                              ResourceXp,
                              PowerUpTimeExtend,
                              PowerUpSwap,
                              PowerUpSuperSwap,
                              PowerUpHint,
                              SoloPowerupRevealLetters5,
                              SoloPowerupRevealLetters10,
                              SoloPowerupRevealHint,
                              SoloPowerupRevealWrong,
                              CollectionEventResource005,
                              CollectionEventResource006,
                              CollectionEventResource007};
} // namespace

void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& why,
                        bool isExpiring) {
    if (change == 0 || !client::Contains(followed, etid)) return;
    client::StatsProps& properties = *why.additionalStatsProps;
    properties[StatsProp::entity_template_name] =
        (isExpiring ? "expiring_" : "") + player.Templates().GetEntityTemplateName(etid);
    properties[StatsProp::source] = why.GetStatString();
    properties[StatsProp::quantity] = std::abs(change);
    properties[StatsProp::new_value] = newValue;
    client::Stats::Count(change > 0 ? StatsAction::econ_resource_earned : StatsAction::econ_resource_spent, properties);
}

} // namespace game
