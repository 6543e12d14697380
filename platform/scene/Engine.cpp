#include "platform/scene/Engine.h"

#include "platform/core/Headless.h"
#include "platform/core/Memory.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Layout.h"
#include "platform/scene/Scene.h"

namespace platform {

namespace {
Engine* running = nullptr;
} // namespace

Engine& Engine::Get() {
    if (!running) throw std::logic_error("no engine is running");
    return *running;
}
bool Engine::IsRunning() { return running != nullptr; }
Scene& Scene::Get() { return *Engine::Get().scene; }

Engine::Engine(Options options) : options(options), scene(std::make_unique<Scene>()) {
    if (running) throw std::logic_error("another engine is already running");
    running = this;
    KeepFreedMemory();
    MainLoop::Get().SetErrorHandler([this](const std::string& error) { uncaughtError(error); });
    InstallPlatform(*this);
}

Engine::~Engine() {
    MainLoop::Get().SetErrorHandler({});
    MainLoop::Get().CancelAllWaits();
    scene->Clear();
    MainLoop::Get().CancelAllWaits(); // ends waits that components began in OnDisabled or OnDestroyed
    parts.clear();
    scene.reset();
    running = nullptr;
}

void Engine::Run(FramePhase phase, Seconds delta) {
    const auto [first, last] = phaseCallbacks.equal_range(phase);
    for (auto at = first; at != last; ++at) MainLoop::Get().RunGuarded("a frame callback", [&] { at->second(delta); });
}

void Engine::Step(Seconds delta) {
    MainLoop& loop = MainLoop::Get();
    if (!started) {
        started = true;
        if (start) loop.RunGuarded("the start callback", start);
    }
    loop.Advance(delta);
    loop.RunReady(); // runs all pending callbacks, including those from other threads
    Run(FramePhase::AppEvents, delta);
    Run(FramePhase::Input, delta);
    scene->RunFrameHooks();
    Run(FramePhase::Tweens, delta);
    loop.RunTimers();
    scene->RunFirstFrames();
    scene->DestroyMarked();
    scene->RunLayout();
    scene->RunLateFrames();
    for (int round = 0; round < 2; ++round) { // repeats this, since components may create nodes in OnResized
        scene->RunFirstFrames();
        scene->DestroyMarked();
        scene->RunLayout();
    }
    Run(FramePhase::Draw, delta);
    loop.RunEndOfFrame();
    if (std::exchange(restarting, false)) {
        Run(FramePhase::Restart, delta);
        loop.CancelAllWaits();
        scene->Clear();
        loop.CancelAllWaits(); // ends waits that components began in OnDisabled or OnDestroyed
        started = false;
    }
    scene->FreeDestroyed();
}

void Engine::StepAfter(Seconds gap) {
    // Maximum time by which one frame advances animations, so that they do not jump ahead after a long gap.
    constexpr Seconds maxFrame{.1};
    constexpr Seconds maxGap{10}; // after a longer gap, the computer must have been asleep
    const Seconds frame = std::min(maxFrame, gap);
    if (gap > maxGap) {
        Pause();
        Resume(gap - frame);
    } else {
        MainLoop::Get().AdvanceSuspended(gap - frame);
    }
    Step(frame);
}

bool Engine::RunUntilIdle(Seconds limit) {
    MainLoop& loop = MainLoop::Get();
    const Seconds end = loop.RealTime() + limit;
    do {
        Step();
        WaitForBackgroundThreads();
        const bool isBusy = restarting || !started || loop.HasTimers() || loop.HasBackgroundWork() ||
                            std::ranges::any_of(busyChecks, [](const auto& check) { return check(); });
        if (!isBusy) return true;
    } while (loop.RealTime() < end);
    return false;
}

void Engine::Pause() {
    if (std::exchange(paused, true)) return;
    scene->NotifyPaused(true);
}

void Engine::Resume(Seconds timeInBackground) {
    if (!std::exchange(paused, false)) return;
    tzset(); // the time zone may have changed
    MainLoop::Get().AdvanceSuspended(timeInBackground);
    scene->NotifyPaused(false);
}

void Engine::Quit() {
    if (std::exchange(quitting, true)) return;
    scene->NotifyQuitting();
}

void Engine::Restart() { restarting = true; }
void Engine::SetStart(std::function<void()> value) { start = std::move(value); }

// --- Screen

void Engine::SetScreenSize(Vec2 points) {
    options.screen = points;
    for (const Node* root : Roots())
        if (auto* canvas = root->Get<Canvas>()) canvas->FitScreen();
}

Vec2 Engine::WorldToScreen(Vec3 world) const {
    return options.screen / 2 + Vec2(world) * (options.screen.y / worldHeight);
}

Vec3 Engine::ScreenToWorld(Vec2 point) const { return (point - options.screen / 2) * (worldHeight / options.screen.y); }

std::optional<Vec2> Engine::ScreenToLocal(Vec2 point, const Node& node) const {
    // The scene is seen from the front and without perspective, so z coordinates are ignored.
    const Transform& space = node.ToWorld();
    const Vec2 from = Vec2(ScreenToWorld(point)) - Vec2(space.origin);
    const float area = space.x.x * space.y.y - space.x.y * space.y.x;
    if (std::abs(area) <= 1e-6f * space.x.Length() * space.y.Length()) return std::nullopt;
    return Vec2{from.x * space.y.y - from.y * space.y.x, from.y * space.x.x - from.x * space.x.y} / area;
}

// --- Scene

std::vector<Node*> Engine::Roots() const { return scene->root->Children(); }

void Engine::LayoutNow() {
    for (Node* root : Roots())
        if (root->IsActive()) Layout::Arrange(*root);
}

// --- Parts

void Engine::AddPhaseCallback(FramePhase phase, std::function<void(Seconds)> callback) {
    phaseCallbacks.emplace(phase, std::move(callback));
}
void Engine::AddBusyCheck(std::function<bool()> isBusy) { busyChecks.push_back(std::move(isBusy)); }

} // namespace platform
