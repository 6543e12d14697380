#pragma once

#include "platform/core/Task.h"

namespace client {

/// The implementation of one kind of lesson step.
struct ScriptAction {
    /// Completes when the step's work is done. A step with a view event lasts until that event.
    std::function<platform::Task<void>(game::UXScriptAction)> begin;
    /// Called when the step is over, even after a failure.
    std::function<void()> end;
    /// Whether the step lasts until `begin` completes.
    bool advancesItself = false;
};

/// The implementations of all steps, by the case of the action's payload.
class ScriptActions {
public:
    static ScriptActions& All();
    void Add(game::UXScriptAction::ActionCase kind, ScriptAction action) { actions[kind] = std::move(action); }
    /// Adds a step that is complete immediately.
    void Add(game::UXScriptAction::ActionCase kind, std::function<void(const game::UXScriptAction&)> run);
    const ScriptAction* Find(game::UXScriptAction::ActionCase kind) const;
    /// Functions that undo the changes of an unfinished lesson, on the board and elsewhere.
    std::vector<void (*)()> restore;

private:
    std::map<game::UXScriptAction::ActionCase, ScriptAction> actions;
};

void AddBoardActions(ScriptActions& actions);
void AddLobbyActions(ScriptActions& actions);
void AddScreenActions(ScriptActions& actions);

} // namespace client
