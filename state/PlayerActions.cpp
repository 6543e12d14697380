#include "state/PlayerActions.h"

namespace game {

std::map<int, std::function<bool(const PlayerCommand&)>>& ActionRules() {
    static std::map<int, std::function<bool(const PlayerCommand&)>> rules;
    return rules;
}

bool IsPlayerAction(const PlayerCommand& command, SavePolicy savePolicy) {
    const auto rule = ActionRules().find(CurrentCase(command)->number());
    return rule == ActionRules().end() ? savePolicy != SavePolicy::Deferred : rule->second(command);
}

} // namespace game
