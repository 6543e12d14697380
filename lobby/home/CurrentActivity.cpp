#include "lobby/home/CurrentActivity.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "match/QuibbletsGameboard.h"
#include "match/turn/TurnRecords.h"
#include "modes/solo/SoloModeManager.h"
#include "state/PuzzleDates.h"
#include "state/ResourceStats.h"
#include "ui/UIManager.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

static StatsProps DescribeActivity() {
    if (const auto board = ShownBoard()) return board->node->Get<TurnRecords>()->GetMatchProperties();
    const auto* scene = ServiceLocator::UI ? ServiceLocator::UI->ActiveScene() : nullptr;
    const auto* screen = scene ? scene->GetActiveScreenView() : nullptr;
    const std::string id = screen ? screen->Id() : "";
    if (id == "WordlyGameScreen") return {{StatsProp::game_mode, std::string("wordly")}};
    const auto& solo = ServiceLocator::SoloModeManager;
    if (id != "SoloGameScreen" || !solo) return {};
    return {{StatsProp::game_mode, std::string("quibblets_solo")},
            {StatsProp::difficulty,
             boost::to_lower_copy(solo->GetDifficultyForDay(game::LocalDayNumber(GameTime::Now())))}};
}

void RegisterCurrentActivity(Features&) { game::CurrentActivity::Describe = &DescribeActivity; }

} // namespace client
