#pragma once

#include "game/startup/DependencyExecutor.h"
#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Slider.h"

namespace client {

/// The loading screen: shows the current step of the start-up and its progress.
class MainLoadingScreen : public platform::Component {
public:
    /// The start-up that is shown; null while the screen is hidden.
    std::shared_ptr<ParallelDependencyExecutor> Executor;

    static void Describe(platform::Description& d);

    /// Runs the start-up, or simulates one to cover something else. Returns whether it succeeded.
    platform::Task<bool> BeginLoad(bool isFakeLoad);
    /// Keeps the loading screen until a new player's first match is open, if a lesson leads there before home.
    platform::Task<void> WaitForFirstMatch();
    /// Ends a simulated start-up after a delay.
    platform::Task<void> EndFakeLoad(std::chrono::milliseconds delay);
    void ShowAdLoadingText();

    // --- Covers the screen during a long operation. Both tasks complete once the fade is over.
    platform::Task<bool> DisplayLongOperation(std::string title, std::string body);
    platform::Task<bool> HideLongOperation();

private:
    void OnFrame() override;
    void OnProgress(const BaseDependencyAction& started, const DependencyExecutionResults& results);
    void LoadSequenceCompleted(const DependencyExecutionResults& results);
    void FadeOut();

    platform::Ref<platform::Text> StaticLoadingLabel, CurrentTaskLabel, PercentProgress, LoadingText, AdLoadingText,
        VersionLabel, LongOperationTitle, LongOperationBody;
    /// Pictures that dialogs use, drawn behind the sky. This preloads them, so that the first dialog opens without a
    /// hitch.
    platform::Ref<platform::Node> preloadedPictures;
    platform::Ref<platform::Slider> LoadingBar;
    platform::Ref<platform::OpacityGroup> MainCanvasGroup, LongOperationCanvasGroup;
    bool isWaitingForFirstMatch = false;
};

} // namespace client
