#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

#include <functional>
#include <optional>
#include <typeindex>

namespace platform {

/// The moments of a frame at which other parts of the platform do their work, in this order. Between Input and Tweens
/// run the components' OnFirstFrame and OnFrame; after Tweens come due waits, the sweep, the layout and OnLateFrame.
/// Restart comes before the scene is cleared, at the end of a frame that asked for it.
enum class Moment { AppEvents, Input, Tweens, Draw, Restart };

/// The running program: the scene, the frame and the app's events. One at a time; tests make their own.
class Engine {
public:
    struct Options {
        /// The screen as the game sees it, in points, whatever the size of the window.
        Vec2 screen{1242, 2688};
    };

    explicit Engine(Options options);
    Engine() : Engine(Options()) {}
    ~Engine();
    static Engine& Get();
    static bool IsRunning();

    // --- Frames
    /// One frame that lasts so long.
    void Step(Seconds delta = Seconds(1. / 60));
    /// One frame so much real time after the last one.
    void StepAfter(Seconds gap);
    /// Frames until nothing moves or waits any more, or the time (of the game) is over. Whether it came to rest.
    bool RunUntilIdle(Seconds limit = Seconds(60));

    // --- The app
    void Pause();
    /// After so much real time in the background.
    void Resume(Seconds away = Seconds(0));
    bool IsPaused() const { return paused; }
    void Quit();
    bool IsQuitting() const { return quitting; }
    /// How many frames a second a window shows at most.
    int frameRate = 60;

    /// Ends all waits, destroys every node at the root that is not flagged to survive, and starts anew at the end of
    /// the frame.
    void Restart();
    /// What to do at the start and after each restart: usually open the boot asset.
    void SetStart(std::function<void()> start);

    Signal<> lowMemory;
    /// What a hook, a handler or a task threw and nobody caught.
    Signal<const std::string&> uncaughtError;

    // --- Screen. The world is 10 high, its origin is the middle of the screen; points count from the lower left.
    Vec2 ScreenSize() const { return options.screen; }
    void SetScreenSize(Vec2 points);
    Vec2 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec2 point) const;
    /// None for a node that is scaled to nothing or seen from its edge.
    std::optional<Vec2> ScreenToLocal(Vec2 point, const Node& node) const;

    // --- Scene
    /// The nodes without a parent.
    std::vector<Node*> Roots() const;
    /// All arrangers of the whole scene, at once.
    void LayoutNow();

    // --- Parts of the platform
    /// Does something in every frame from now on.
    void At(Moment moment, std::function<void(Seconds delta)> work);
    /// Says that something still moves, so that RunUntilIdle goes on.
    void AddBusyCheck(std::function<bool()> isBusy);
    /// The engine's one T, made on first use and gone with the engine.
    template <class T> T& Part() {
        auto& part = parts[typeid(T)];
        if (!part) {
            if constexpr (std::constructible_from<T, Engine&>)
                part = std::make_shared<T>(*this);
            else
                part = std::make_shared<T>();
        }
        return *static_cast<T*>(part.get());
    }

private:
    friend class Scene;
    void Run(Moment moment, Seconds delta);

    Options options;
    std::unique_ptr<class Scene> scene;
    std::map<std::type_index, std::shared_ptr<void>> parts;
    std::multimap<Moment, std::function<void(Seconds)>> work;
    std::vector<std::function<bool()>> busyChecks;
    std::function<void()> start;
    bool started = false, paused = false, quitting = false, restarting = false;
};

/// Adds the parts of the platform that work in every frame, and its component classes.
void InstallPlatform(Engine& engine);

} // namespace platform
