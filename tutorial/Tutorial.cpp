#include "tutorial/Tutorial.h"

#include "lobby/HomeEntries.h"
#include "tutorial/TutorialCommands.h"
#include "tutorial/TutorialOverlay.h"
#include "tutorial/UXScriptManager.h"

namespace client {

void RegisterTutorial(Features& features) {
    game::AddTutorialCommands(*features.commands);
    features.Manager(ServiceLocator::UXScripts);
    features.Widget<TutorialGesture>();
    features.Widget<TutorialTextLayout>();
    features.Layout<TutorialOverlay>("UI/FTUE/TutorialOverlay");
    HomeEntries::Get().Prompt(HomePrompt::Lesson, [](HomeArrival) -> platform::Task<bool> {
        co_return ServiceLocator::UXScripts->LookForAndStartScripts(game::UxScriptContext::HomeContext);
    });
}

} // namespace client
