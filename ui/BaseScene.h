#pragma once

#include "platform/core/Turn.h"
#include "ui/ScreenView.h"

namespace client {

/// What a scene is loaded with.
struct BaseSceneArguments {
    virtual ~BaseSceneArguments() = default;
};

/// The root component of a scene: one whole place of the game, with screens that slide in and out.
class BaseScene : public platform::Component {
public:
    /// A screen that is part of the scene's layout, or one that is made from its own when first asked for:
    ///     <HallScreen name="screenViews" self="screenView" id="hall"/>
    ///     <Node name="screenViews" id="attic" assetPath="UI/House/AtticScreen"/>
    struct ScreenViewInfo {
        std::string id;
        platform::Ref<ScreenView> screenView;
        std::string assetPath;
        static void Describe(platform::Description& d) {
            d.Bind<&ScreenViewInfo::id>();
            d.Optional<&ScreenViewInfo::screenView, &ScreenViewInfo::assetPath>();
        }
    };

    // --- Called by the loader, in this order.
    virtual platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments);
    virtual platform::Task<void> OnDisplayed() { co_return; }
    virtual platform::Task<void> CleanUp() { co_return; }

    virtual void OnEscapePressed();
    /// A screen went back and there was none before it.
    virtual platform::Task<void> HandleBackToNullScene() { co_return; }

    // --- Screens
    /// Beside those that the layout names.
    void AddScreen(std::string id, std::string assetPath) {
        screenViews.push_back({std::move(id), {}, std::move(assetPath)});
    }
    /// The screen of that id, made if necessary; empty when there is none.
    platform::Ref<ScreenView> GetScreenView(std::string_view id);
    ScreenView* GetActiveScreenView() const;
    /// Slides the screen in, and the present one out; after the slide that is still going on, if there is one.
    platform::Task<void> ShowScreenAsync(platform::Ref<ScreenView> screen, bool immediate = false, bool back = false);
    /// Gives the screen, or nothing for an unknown id.
    platform::Task<platform::Ref<ScreenView>> ShowScreenAsync(std::string id, bool immediate = false,
                                                              bool back = false);
    /// Lets the screen prepare first. Fails for an unknown id.
    platform::Task<void> BeginShowScreenAsync(std::string id, std::shared_ptr<BaseScreenViewParams> parameters = {});
    /// For buttons: ignored while the input is off.
    void ShowScreen(std::string id);

    /// While something slides or is prepared, touches go nowhere: see InputLock.
    bool InputEnabled() const { return !ClickCatch || !ClickCatch->IsActive(); }

    static void Describe(platform::Description& d);

private:
    friend class InputLock;
    friend class ScreenView;
    void LockInput(int by);
    std::vector<ScreenViewInfo> screenViews;
    platform::Turn::Queue slides;
    platform::Ref<platform::Node> ClickCatch;
    int inputLocks = 0;
};

/// Keeps fingers off the scene while it exists, also when something goes wrong meanwhile. Several may overlap.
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
