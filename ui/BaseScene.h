#pragma once

#include "platform/core/TaskLock.h"
#include "ui/ScreenView.h"

namespace client {

/// Base class of the arguments with which a scene is loaded.
struct BaseSceneArguments {
    virtual ~BaseSceneArguments() = default;
};

/// The root component of a scene. Its screens slide in and out.
class BaseScene : public platform::Component {
public:
    /// A screen that is part of the scene's layout, or one that is created from `assetPath` on first use.
    struct ScreenViewInfo {
        std::string id;
        platform::Ref<ScreenView> screenView;
        std::string assetPath;
        static void Describe(platform::Description& d) {
            d.Bind<&ScreenViewInfo::id>();
            d.Optional<&ScreenViewInfo::screenView, &ScreenViewInfo::assetPath>();
        }
    };

    // --- Called by the scene loader, in this order.
    virtual platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments);
    virtual platform::Task<void> OnDisplayed() { co_return; }
    virtual platform::Task<void> CleanUp() { co_return; }

    virtual void OnEscapePressed();
    /// Called when the player goes back from a screen that has no previous screen. Scenes override it to show their
    /// main screen.
    virtual platform::Task<void> HandleBackToNullScene() { co_return; }

    // --- Screens
    /// Adds a screen that is not in the scene's layout. It is created from `assetPath` on first use.
    void AddScreen(std::string id, std::string assetPath) {
        screenViews.push_back({std::move(id), {}, std::move(assetPath)});
    }
    /// Returns the screen with this id and creates it if necessary. Returns an empty reference for an unknown id.
    platform::Ref<ScreenView> GetScreenView(std::string_view id);
    ScreenView* GetActiveScreenView() const;
    /// Slides the screen in and the current one out. If another slide is still running, waits for its end first.
    platform::Task<void> ShowScreenAsync(platform::Ref<ScreenView> screen, bool immediate = false, bool back = false);
    /// Shows the screen with this id and returns it. Returns an empty reference for an unknown id.
    platform::Task<platform::Ref<ScreenView>> ShowScreenAsync(std::string id, bool immediate = false,
                                                              bool back = false);
    /// Prepares the screen with these parameters, then shows it. If the player first has to confirm leaving a duel and
    /// declines, does nothing.
    platform::Task<void> BeginShowScreenAsync(std::string id, std::shared_ptr<BaseScreenViewParams> parameters = {});
    /// Shows the screen with this id. Does nothing while input is disabled.
    void ShowScreen(std::string id);

    /// Whether the scene accepts touches. False while an InputLock exists, for example while a screen slides in.
    bool InputEnabled() const { return !ClickCatch || !ClickCatch->IsActive(); }

    static void Describe(platform::Description& d);

private:
    friend class InputLock;
    friend class ScreenView;
    void LockInput(int change);
    std::vector<ScreenViewInfo> screenViews;
    platform::TaskLock::Queue slideQueue;
    platform::Ref<platform::Node> ClickCatch;
    int inputLocks = 0;
};

/// Blocks touches on the scene while it exists. Locks may overlap.
class InputLock {
public:
    explicit InputLock(BaseScene& locked) : scene(locked) { scene->LockInput(1); }
    ~InputLock() {
        if (scene) scene->LockInput(-1);
    }
    InputLock(const InputLock&) = delete;
    InputLock& operator=(const InputLock&) = delete;

private:
    platform::Ref<BaseScene> scene;
};

} // namespace client
