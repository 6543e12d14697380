#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Covers the screen while the game loads something. A single call of Hide closes it, even after several calls of
/// Display.
class LoadingScreen : public platform::Component {
public:
    static constexpr const char* Asset = "SceneElements/LoadingScreen";

    /// Shows the loading screen and completes when it covers everything.
    static platform::Task<void> Display(std::string title = {}, std::string body = {}, std::string assetPath = Asset);
    /// Closes the loading screen and completes when it has disappeared.
    static platform::Task<void> Hide();
    /// Shows or hides the loading screen temporarily, without closing it.
    static void SetVisible(bool visible);
    static bool IsShowing() { return bool(instance); }
    static bool IsShowingAndVisible();

    static void Describe(platform::Description& d);

protected:
    virtual platform::Task<void> DisplayInstance(std::string title, std::string body);
    virtual platform::Task<void> HideInstance();

    platform::Ref<platform::OpacityGroup> LoadingScreenCanvasGroup;
    platform::Ref<platform::Text> LoadingScreenTitle, LoadingScreenBody;

private:
    void FadeTo(float opacity);
    void SetTexts(const std::string& title, const std::string& body);

    static inline platform::Ref<LoadingScreen> instance;
};

} // namespace client
