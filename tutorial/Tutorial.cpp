#include "tutorial/Tutorial.h"

#include "match/guides/TutorialDialogs.h"
#include "state/FeatureHooks.h"
#include "tutorial/QuibbletsTutorialView.h"
#include "tutorial/SingleTimeGrantDialog.h"
#include "tutorial/SkipTutorial.h"
#include "tutorial/TutorialCommands.h"
#include "tutorial/TutorialOverlay.h"
#include "tutorial/UXScriptManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

platform::Task<void> ShowRules() { co_await QuibbletsTutorialView::ShowTutorial(true); }
platform::Task<bool> RunTutorial(game::UxScriptContext context) {
    return ServiceLocator::UXScripts->RunTutorial({context});
}
platform::Task<bool> Skip(bool confirm) { co_return co_await SkipTutorial(confirm); }

} // namespace

void RegisterTutorial(Features& features) {
    game::AddTutorialCommands(*features.commands);
    features.Manager(ServiceLocator::UXScripts);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::UXScripts, &UXScriptManager::Update);
    features.At(LifecycleEvent::Restart, [] {
        if (ServiceLocator::UXScripts) ServiceLocator::UXScripts->LeaveLesson();
    });
    features.Widget<TutorialGesture>();
    features.Widget<TutorialTextLayout>();
    features.Layout<TutorialOverlay>("UI/FTUE/TutorialOverlay");
    features.Layout<QuibbletsTutorialView>("UI/FTUE/TutorialView");
    RegisterTutorialDialogs(features);
    features.Layout<SingleTimeGrantDialog>("UI/Dialogs/SingleTimeGrantDialog");
    game::FeatureHooks::RunTutorial = &RunTutorial;
    game::FeatureHooks::StartTutorial = [](int etid) { ServiceLocator::UXScripts->BeginUXScript(etid); };
    game::FeatureHooks::ShowRules = &ShowRules;
    game::FeatureHooks::SkipTutorial = &Skip;
    HomeEntries& home = HomeEntries::Get();
    home.isTutorialRunning = [] { return ServiceLocator::UXScripts && ServiceLocator::UXScripts->IsScriptActive(); };
    home.AddButton(SettingsRow::Rules,
                   {.icon = "Art/Icons/Puzzle", .textKey = "settings_rules", .open = [] { WrapErrors(ShowRules()); }});
    home.AddPrompt(HomePrompt::Lesson, [](HomeArrival) -> platform::Task<bool> {
        auto& lessons = *ServiceLocator::UXScripts;
        // If all steps of a lesson are skipped, the lesson ends immediately. In this case, try the next lesson.
        for (int tries = 0; tries < 10 && lessons.LookForAndStartScripts({game::UxScriptContext::HomeContext}); ++tries)
            if (lessons.IsScriptActive()) co_return true;
        co_return false;
    });
}

} // namespace client
