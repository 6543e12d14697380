#include "content/KnownETs.h"
#include "devtools/DeveloperTools.h"

namespace client {
namespace {

const DeveloperTools pickPrizeTools([](DeveloperTools& tools) {
    tools.Button("New game of pick a prize", [] { RunAction("ResetPickPrize"); });
    tools.Action("ResetPickPrize", [](const game::AdminCommand&, game::CommandScope& scope) {
        scope.player.record.mutable_pick_prize_states()->erase(game::KnownETs::FeaturePickPrize);
    });
});

} // namespace
} // namespace client
