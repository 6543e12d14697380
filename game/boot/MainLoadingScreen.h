#pragma once

#include "game/startup/DependencyExecutor.h"
#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Slider.h"

namespace client {

/// The loading screen at the start of the game. Shows the current startup step and the progress.
class MainLoadingScreen : public platform::Component {
public:
    /// The executor that runs the startup steps. Null while the loading screen is hidden.
    std::shared_ptr<ParallelDependencyExecutor> Executor;

    static void Describe(platform::Description& d);

    platform::Task<bool> BeginLoad(bool isFakeLoad);
    /// If a new player goes directly to the first match, keeps the loading screen until the match is open, but at most
    /// for ten seconds. Otherwise does nothing.
    platform::Task<void> WaitForFirstMatch();
    /// Ends the simulated loading that BeginLoad(true) has started, after this delay.
    platform::Task<void> EndFakeLoad(std::chrono::milliseconds delay);
    void ShowAdLoadingText();

    // --- Show and hide the loading screen during a long operation. The tasks complete after the fade animation.
    platform::Task<bool> DisplayLongOperation(std::string title, std::string body);
    platform::Task<bool> HideLongOperation();

private:
    void OnFrame() override;
    void OnProgress(const BaseDependencyAction& started, const DependencyExecutionResults& results);
    void LoadSequenceCompleted(const DependencyExecutionResults& results);
    void FadeOut();

    platform::Ref<platform::Text> StaticLoadingLabel, CurrentTaskLabel, PercentProgress, LoadingText, AdLoadingText,
        VersionLabel, LongOperationTitle, LongOperationBody;
    platform::Ref<platform::Node> preloadedPictures;
    platform::Ref<platform::Slider> LoadingBar;
    platform::Ref<platform::OpacityGroup> MainCanvasGroup, LongOperationCanvasGroup;
    bool isWaitingForFirstMatch = false;
};

} // namespace client
