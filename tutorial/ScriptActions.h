#pragma once

#include "platform/core/Task.h"

namespace client {

/// What a kind of step does. Each is registered by whoever drives the thing that it changes.
struct ScriptAction {
    /// Ends when the step's work is done; a step that waits for something on screen goes on when that happens.
    std::function<platform::Task<void>(game::UXScriptAction)> begin;
    /// When the step is over, however it ends.
    std::function<void()> end;
    /// The step lasts as long as its work.
    bool advancesItself = false;
};

/// By the case of the action's payload.
class ScriptActions {
public:
    static ScriptActions& All();
    void Add(game::UXScriptAction::ActionCase kind, ScriptAction action) { actions[kind] = std::move(action); }
    /// For steps that are over at once.
    void Add(game::UXScriptAction::ActionCase kind, std::function<void(const game::UXScriptAction&)> act);
    const ScriptAction* Find(game::UXScriptAction::ActionCase kind) const;
    /// Puts back what an unfinished lesson has changed, on the board and elsewhere.
    std::vector<void (*)()> restore;

private:
    std::map<game::UXScriptAction::ActionCase, ScriptAction> actions;
};

void AddBoardActions(ScriptActions& actions);
void AddLobbyActions(ScriptActions& actions);
void AddScreenActions(ScriptActions& actions);

} // namespace client
