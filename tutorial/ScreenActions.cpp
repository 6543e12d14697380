// Defines steps for lessons: showing a text, waiting for an event, and changing the player's record.
#include "app/ServiceLocator.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "tutorial/ScriptActions.h"
#include "tutorial/TutorialCommands.h"
#include "tutorial/TutorialOverlay.h"
#include "tutorial/UXScriptManager.h"

namespace client {

using game::UXScriptAction;

void AddScreenActions(ScriptActions& actions) {
    using Action = const UXScriptAction&;
    actions.Add(UXScriptAction::kTutorialOverlay,
                ScriptAction{.begin = [](UXScriptAction step) -> platform::Task<void> {
                                 TutorialOverlay::Display(step.tutorial_overlay());
                                 co_return;
                             },
                             .end = &TutorialOverlay::Hide});
    actions.Add(UXScriptAction::kHold, [](Action) {}); // only waits for the step's event, such as a tap
    actions.Add(UXScriptAction::kSetFlag,
                ScriptAction{.begin = [](UXScriptAction step) -> platform::Task<void> {
                                 const auto& flag = step.set_flag();
                                 co_await Enqueue(game::CreateSetFlagCommand(flag.flag_name(), flag.flag_value()));
                             },
                             .waitsForTask = true});
    actions.Add(UXScriptAction::kCompleteUxSeries, [](Action step) {
        const auto& series = step.complete_ux_series().series_ids();
        WrapErrors(ServiceLocator::UXScripts->CompleteAllScriptsInSeries({series.begin(), series.end()}));
    });
    actions.Add(UXScriptAction::kCustomVariantSetup,
                [](Action) { WrapErrors(Enqueue(game::CreateCustomFtueVariantSetupCommand())); });
}

} // namespace client
