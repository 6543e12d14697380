// Developer tools: restarts the game as after a suspension.
#include "devtools/DeveloperTools.h"
#include "game/MainGame.h"

namespace client {
namespace {

using Place = DeveloperTools::Place;

constexpr platform::Seconds shortBreak(150), longBreak(960);

std::vector<DeveloperRow> Frames() {
    const FPSTracker& frames = MainGame::Instance->Frames();
    if (!frames.MinuteFPSAverage || !frames.MinuteFPSMin) return {};
    return {{fmt::format("FPS: {:.1f} avg, {:.1f} min", *frames.MinuteFPSAverage, *frames.MinuteFPSMin), {}}};
}

const DeveloperTools gameTools([](DeveloperTools& tools) {
    tools.Facts(&Frames);
    tools.Button("Soft Reload App", [] { MainGame::Instance->PretendSuspension(shortBreak); }, Place::Rare);
    tools.Button("Hard Reload App", [] { MainGame::Instance->PretendSuspension(longBreak); }, Place::Rare);
});

} // namespace
} // namespace client
