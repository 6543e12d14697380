#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Covers the screen while the game waits for something. There is one at a time, ended by one Hide however often it
/// was asked for; the back key does nothing meanwhile.
class LoadingScreen : public platform::Component {
public:
    static constexpr const char* Asset = "SceneElements/LoadingScreen";

    /// Ends once it covers the screen. Empty texts are general ones. If it is there already, only its texts change.
    static platform::Task<void> Display(std::string title = {}, std::string body = {}, std::string assetPath = Asset);
    /// Ends once it is gone.
    static platform::Task<void> Hide();
    /// Makes way for something for a while.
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
