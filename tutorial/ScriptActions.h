#pragma once

#include "platform/core/Task.h"

namespace client {

/// The functions that implement one type of step in a lesson.
struct ScriptAction {
    /// Starts the step. The task completes when the work of the step is done.
    std::function<platform::Task<void>(game::UXScriptAction)> begin;
    /// Called when the step has ended, even if it has failed.
    std::function<void()> end;
    /// Whether the lesson waits for the task of `begin` before it continues.
    bool waitsForTask = false;
};

/// The functions that implement each type of step in a lesson. An ActionCase identifies the type.
class ScriptActions {
public:
    static ScriptActions& All();
    void Add(game::UXScriptAction::ActionCase kind, ScriptAction action) { actions[kind] = std::move(action); }
    /// Adds a type of step whose work is done as soon as `run` returns.
    void Add(game::UXScriptAction::ActionCase kind, std::function<void(const game::UXScriptAction&)> run);
    const ScriptAction* Find(game::UXScriptAction::ActionCase kind) const;
    /// Functions that undo the changes of a lesson that has ended early.
    std::vector<void (*)()> restore;

private:
    std::map<game::UXScriptAction::ActionCase, ScriptAction> actions;
};

void AddBoardActions(ScriptActions& actions);
void AddLobbyActions(ScriptActions& actions);
void AddScreenActions(ScriptActions& actions);

} // namespace client
