#pragma once

#include "game/startup/DependencyExecutor.h"
#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Slider.h"

namespace client {

/// What the player sees while the game starts: which step runs, and how far it is.
class MainLoadingScreen : public platform::Component {
public:
    /// The run that it shows; none while it is hidden.
    std::shared_ptr<ParallelDependencyExecutor> Executor;

    static void Describe(platform::Description& d);

    /// Runs the start-up, or only plays it to cover something else. Whether it succeeded.
    platform::Task<bool> BeginLoad(bool isFakeLoad);
    /// Somebody new sees his first match before he sees home, if a lesson leads him there: until then the screen stays.
    platform::Task<void> WaitForFirstMatch();
    /// Lets a played start-up end, after a pause.
    platform::Task<void> EndFakeLoad(std::chrono::milliseconds delay);
    void ShowAdLoadingText();

    // --- Covers the screen while something takes long. Both end when the change is done.
    platform::Task<bool> DisplayLongOperation(std::string title, std::string body);
    platform::Task<bool> HideLongOperation();

private:
    void OnFrame() override;
    void OnProgress(const BaseDependencyAction& started, const DependencyExecutionResults& results);
    void LoadSequenceCompleted(const DependencyExecutionResults& results);
    void FadeOut();

    platform::Ref<platform::Text> StaticLoadingLabel, CurrentTaskLabel, PercentProgress, LoadingText, AdLoadingText,
        VersionLabel, LongOperationTitle, LongOperationBody;
    /// Behind the sky: pictures of which dialogs are made. Once drawn they are ready, and the first dialog comes
    /// without a hitch.
    platform::Ref<platform::Node> drawnAhead;
    platform::Ref<platform::Slider> LoadingBar;
    platform::Ref<platform::OpacityGroup> MainCanvasGroup, LongOperationCanvasGroup;
    bool isWaitingForFirstMatch = false;
};

} // namespace client
