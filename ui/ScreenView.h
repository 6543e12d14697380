#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class BaseScene;

/// Base class for the parameters of a screen.
struct BaseScreenViewParams {
    virtual ~BaseScreenViewParams() = default;
};

/// A full page of a scene that slides in from the right and back out again.
class ScreenView : public platform::Component {
public:
    virtual void Init(BaseScene& scene, std::string id);
    /// Releases the screen's resources. Called each time the screen is hidden, and when it is destroyed.
    virtual void CleanUp() {}

    // --- Called before and after the screen is shown or hidden
    virtual platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) { co_return; }
    virtual void OnShowing(bool back) {}
    virtual void OnShown(bool back);
    virtual void OnHidding(bool back) { CleanUp(); }
    virtual void OnHidden(bool back) {}

    /// Whether the screen is still processing input, such as a move. Do not open a dialog or a shop in the meantime.
    virtual bool IsProcessingInput() const { return false; }
    /// Handles the back key. Returns whether the key was handled.
    virtual bool OnEscapePressed();
    virtual void Back();
    /// Shows another screen of the scene. While the scene ignores input, for example while a screen slides in,
    /// ShowScreen and Back do nothing.
    void ShowScreen(std::string screenId, std::shared_ptr<BaseScreenViewParams> parameters = {});

    platform::Task<void> Show(platform::Ref<ScreenView> from, bool back, bool immediate);
    platform::Task<void> Hide(bool back, bool immediate);
    platform::Task<void> BackAsync(bool immediate);

    const std::string& Id() const { return id; }
    bool IsActive() const { return node->IsActive(); }
    BaseScene& Scene() const { return *scene; }

    static void Describe(platform::Description& d) { d.Optional<&ScreenView::Back>(); }

private:
    platform::Task<void> Transition(bool show, bool back, bool immediate);
    void OnDestroyed() override { CleanUp(); }

    platform::Ref<BaseScene> scene;
    std::string id;
    platform::Ref<ScreenView> fromView; // the screen to go back to
};

} // namespace client
