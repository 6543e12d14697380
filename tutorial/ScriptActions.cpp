#include "tutorial/ScriptActions.h"

namespace client {

namespace {

platform::Task<void> RunInstantAction(std::function<void(const game::UXScriptAction&)> run,
                                      game::UXScriptAction action) {
    run(action);
    co_return;
}

} // namespace

ScriptActions& ScriptActions::All() {
    static ScriptActions all = [] {
        ScriptActions actions;
        AddBoardActions(actions);
        AddLobbyActions(actions);
        AddScreenActions(actions);
        return actions;
    }();
    return all;
}

void ScriptActions::Add(game::UXScriptAction::ActionCase kind, std::function<void(const game::UXScriptAction&)> run) {
    Add(kind,
        ScriptAction{.begin = [run](game::UXScriptAction action) { return RunInstantAction(run, std::move(action)); }});
}

const ScriptAction* ScriptActions::Find(game::UXScriptAction::ActionCase kind) const {
    const auto found = actions.find(kind);
    return found == actions.end() ? nullptr : &found->second;
}

} // namespace client
