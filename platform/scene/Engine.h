#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

#include <functional>
#include <optional>
#include <typeindex>

namespace platform {

/// The phases of a frame, in this order. The components' OnFrame runs between Input and Tweens. The phase Restart runs
/// only if the game restarts.
enum class FramePhase { AppEvents, Input, Tweens, Draw, Restart };

/// The running program: the scene, the frames and the app's events. Only one exists at a time; tests create their own.
class Engine {
public:
    struct Options {
        /// Size of the game's screen in points. It does not depend on the number of pixels in the window.
        Vec2 screen{1242, 2688};
    };

    explicit Engine(Options options);
    Engine() : Engine(Options()) {}
    ~Engine();
    static Engine& Get();
    static bool IsRunning();

    // --- Frames
    /// Runs a frame of that length.
    void Step(Seconds delta = Seconds(1. / 60));
    /// Runs one frame. `gap` is the real time since the last frame. A gap of more than 10 s means that the computer was
    /// asleep. In this case, first pauses and resumes the game.
    void StepAfter(Seconds gap);
    /// Runs frames until no timer, background work or tween is left; endless tweens do not count. Returns false if
    /// `limit` is reached first. The limit is in simulated time: each frame takes 1/60 s.
    bool RunUntilIdle(Seconds limit = Seconds(60));

    // --- The app
    void Pause();
    void Resume(Seconds timeInBackground = Seconds(0));
    bool IsPaused() const { return paused; }
    void Quit();
    bool IsQuitting() const { return quitting; }
    /// Maximum number of frames per second. Has an effect only if the game runs in a window.
    int frameRate = 60;

    /// At the end of the frame, cancels all waits, destroys every root node that is not flagged to survive, and starts
    /// again.
    void Restart();
    /// Sets the function that runs in the first frame and after each restart. It creates the first screen.
    void SetStart(std::function<void()> start);

    Signal<> lowMemory;
    /// Sent with the message of each exception that a callback did not catch.
    Signal<const std::string&> uncaughtError;

    // --- Screen. The world is 10 high, its origin is the middle of the screen; points count from the lower left.
    Vec2 ScreenSize() const { return options.screen; }
    void SetScreenSize(Vec2 points);
    Vec2 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec2 point) const;
    /// Converts a point of the screen to the node's space. Returns none if the node is scaled to 0 or seen from its
    /// edge.
    std::optional<Vec2> ScreenToLocal(Vec2 point, const Node& node) const;

    // --- Scene
    /// The nodes without a parent.
    std::vector<Node*> Roots() const;
    /// Updates the layout of the whole scene immediately.
    void LayoutNow();

    // --- Parts of the platform
    /// Runs `work` in this phase of every frame from now on.
    void AddPhaseCallback(FramePhase phase, std::function<void(Seconds delta)> work);
    /// Adds a check for running work: RunUntilIdle continues while any check returns true.
    void AddBusyCheck(std::function<bool()> isBusy);
    /// Returns the engine's instance of T, which is created on first use and destroyed with the engine.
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
    void Run(FramePhase phase, Seconds delta);

    Options options;
    std::unique_ptr<class Scene> scene;
    std::map<std::type_index, std::shared_ptr<void>> parts;
    std::multimap<FramePhase, std::function<void(Seconds)>> phaseCallbacks;
    std::vector<std::function<bool()>> busyChecks;
    std::function<void()> start;
    bool started = false, paused = false, quitting = false, restarting = false;
};

/// Registers the parts of the platform that run in every frame, and its component classes.
void InstallPlatform(Engine& engine);

} // namespace platform
