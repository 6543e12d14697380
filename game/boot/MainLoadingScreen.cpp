#include "game/boot/MainLoadingScreen.h"

#include "analytics/AnalyticsManager.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/ApplicationVersion.h"
#include "game/boot/OfflinePlay.h"
#include "game/boot/StartupSteps.h"
#include "lobby/home/HomePrompts.h"
#include "platform/core/Memory.h"
#include "platform/scene/Description.h"
#include "platform/scene/PreloadLayouts.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/PlayerStats.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

void MainLoadingScreen::Describe(platform::Description& d) {
    d.Bind<&MainLoadingScreen::StaticLoadingLabel, &MainLoadingScreen::CurrentTaskLabel,
           &MainLoadingScreen::PercentProgress, &MainLoadingScreen::AdLoadingText, &MainLoadingScreen::VersionLabel,
           &MainLoadingScreen::LongOperationTitle, &MainLoadingScreen::LongOperationBody,
           &MainLoadingScreen::LoadingBar, &MainLoadingScreen::MainCanvasGroup,
           &MainLoadingScreen::LongOperationCanvasGroup>();
    d.Optional<&MainLoadingScreen::LoadingText, &MainLoadingScreen::preloadedPictures>();
}

Task<bool> MainLoadingScreen::BeginLoad(bool isFakeLoad) {
    AdLoadingText->node->SetActive(isFakeLoad);
    MainCanvasGroup->opacity = 1;
    node->SetActive(true);

    if (isFakeLoad)
        Executor = std::make_shared<FakeDependencyExecutor>();
    else
        Executor = std::make_shared<ParallelDependencyExecutor>();
    AddStartupSteps(*Executor);
    const auto results = co_await Executor->Execute(
        [this](const BaseDependencyAction& currentStep, const auto& progress) { OnProgress(currentStep, progress); });
    if (isFakeLoad)
        FadeOut();
    else
        LoadSequenceCompleted(*results);
    co_return results->ExecutionSucceeded;
}

Task<void> MainLoadingScreen::EndFakeLoad(std::chrono::milliseconds delay) {
    if (const auto fake = std::dynamic_pointer_cast<FakeDependencyExecutor>(Executor))
        co_await fake->EndFakeLoad(delay);
}

void MainLoadingScreen::ShowAdLoadingText() { AdLoadingText->node->SetActive(true); }

void MainLoadingScreen::OnProgress(const BaseDependencyAction& currentStep, const DependencyExecutionResults& results) {
    // The language is known once the first step is complete.
    const bool knowsLanguage = !results.SuccessfulActions.empty();
    if (knowsLanguage && StaticLoadingLabel->GetText().empty()) {
        StaticLoadingLabel->SetText(Loc::alize(game::System, "loading_title_main"));
        if (LoadingText) LoadingText->SetText(Loc::alize(game::System, "loading_text_ellipsis"));
        AdLoadingText->SetText(Loc::alize(game::System, "loading_text_app_open_ad"));
        SafeSetActive(preloadedPictures, true);
    }
    CurrentTaskLabel->SetText(currentStep.GetDescription());
    PercentProgress->SetText(fmt::format("{:.0f}%", results.PercentageComplete() * 100));
    LoadingBar->SetValue(results.PercentageComplete());
}

void MainLoadingScreen::OnFrame() {
    if (const auto executor = Executor) executor->Update();
    std::string version;
    if (const auto& environment = Environment::Current; environment && environment->AppVersion) {
        version = ToVersionString(*environment->AppVersion);
        if (GameState::GameAccountId) version += fmt::format(" - {}", GameState::GameAccountId);
    }
    VersionLabel->SetText(std::move(version));
    const bool hasStarted = !StaticLoadingLabel->GetText().empty();
    if (hasStarted)
        // Preloads layouts for at most 4 ms per frame, so that the home screen moves smoothly while the loading screen
        // fades out.
        platform::PreloadLayouts(4ms);
}

void MainLoadingScreen::LoadSequenceCompleted(const DependencyExecutionResults& results) {
    if (ServiceLocator::Sound) ServiceLocator::Sound->FadeBMG();
    Trace::Log(fmt::format("Load sequence completed in {:.0f}ms", results.TotalTime.count() * 1000));
    Stats::Count(StatsAction::load_complete, {{StatsProp::load_time, int(results.TotalTime.count())}});
    if (!results.ExecutionSucceeded && RestartOffline(results.Failure)) return;
    if (!results.ExecutionSucceeded) return Panic(results.Failure);
    ServiceLocator::Analytics->LogMilestone("load_complete");
    const game::LivePlayer& player = *GameState::Player;
    isWaitingForFirstMatch = FTUEExperiments::DeferAccountSetup() &&
                             game::ShouldGetFtueBoard(player, GameState::CurrentGameDifficulty()) &&
                             game::CountStartedMatches(player) == 0;
    if (!isWaitingForFirstMatch) FadeOut();
}

Task<void> MainLoadingScreen::WaitForFirstMatch() {
    if (!std::exchange(isWaitingForFirstMatch, false)) co_return;
    const auto isMatchOpening = [] {
        const BaseScene* scene = ServiceLocator::UI->ActiveScene();
        return scene && !ServiceLocator::UI->IsDialogOpen() &&
               (!scene->InputEnabled() || HomePrompts::Get().IsRunning());
    };
    constexpr Seconds minIdleTime(.3); // the screen fades out once isMatchOpening() has been false for this long
    constexpr Seconds timeout(10);     // after this time, the loading screen fades out in any case
    const auto now = [] { return platform::MainLoop::Get().RealTime(); };
    const auto start = now();
    for (auto idleSince = start; now() - idleSince < minIdleTime && now() - start < timeout;
         co_await platform::NextFrame())
        if (isMatchOpening()) idleSince = now();
    FadeOut();
}

void MainLoadingScreen::FadeOut() {
    SafeSetActive(preloadedPictures, false); // hide these pictures, which would be visible through the fading screen
    constexpr int megabytesOfAScreen = 24;
    platform::PreallocateMemory(megabytesOfAScreen);
    platform::FadeTo(*MainCanvasGroup, 0, {1s}).OnComplete([this] {
        Executor.reset();
        node->SetActive(false);
    });
}

// --- Covering long operations

Task<bool> MainLoadingScreen::DisplayLongOperation(std::string title, std::string body) {
    LongOperationTitle->SetText(std::move(title));
    LongOperationBody->SetText(std::move(body));
    LongOperationCanvasGroup->opacity = 0;
    LongOperationCanvasGroup->node->SetActive(true);
    platform::FadeTo(*LongOperationCanvasGroup, 1, {.25s});
    co_await platform::Wait(500ms);
    co_return true;
}

Task<bool> MainLoadingScreen::HideLongOperation() {
    platform::FadeTo(*LongOperationCanvasGroup, 0, {.25s});
    co_await platform::Wait(500ms);
    LongOperationCanvasGroup->node->SetActive(false);
    co_return true;
}

} // namespace client
