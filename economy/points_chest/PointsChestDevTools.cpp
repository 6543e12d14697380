#include "devtools/DeveloperTools.h"
#include "economy/points_chest/PointsChestManager.h"

namespace client {
namespace {

const DeveloperTools pointsChestTools([](DeveloperTools& tools) {
    tools.Button("Fill points chest", [] { RunAction("FillPointsChest"); });
    tools.Action("FillPointsChest", [](const game::AdminCommand&, game::CommandScope& scope) {
        const auto* content = PointsChestManager::Content();
        if (!content || content->tiers().empty()) return;
        auto& chest = *scope.player.record.mutable_points_chest_state();
        chest = {};
        chest.set_points(content->tiers().rbegin()->points_needed());
        chest.set_reward_picks_left(content->tiers().rbegin()->reward_picks());
    });
});

} // namespace
} // namespace client
