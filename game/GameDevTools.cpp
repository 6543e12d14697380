#include "devtools/DeveloperTools.h"
#include "game/MainGame.h"

namespace client {
namespace {

using ButtonGroup = DeveloperTools::ButtonGroup;

constexpr platform::Seconds shortSuspension(150), longSuspension(960);

std::vector<DeveloperRow> DescribeFrameRate() {
    const FPSTracker& frames = MainGame::Instance->GetFpsTracker();
    if (!frames.MinuteFPSAverage || !frames.MinuteFPSMin) return {};
    return {{fmt::format("FPS: {:.1f} avg, {:.1f} min", *frames.MinuteFPSAverage, *frames.MinuteFPSMin), {}}};
}

const DeveloperTools gameTools([](DeveloperTools& tools) {
    tools.Facts(&DescribeFrameRate);
    tools.Button("Soft Reload App", [] { MainGame::Instance->SimulateSuspension(shortSuspension); }, ButtonGroup::Rare);
    tools.Button("Hard Reload App", [] { MainGame::Instance->SimulateSuspension(longSuspension); }, ButtonGroup::Rare);
});

} // namespace
} // namespace client
