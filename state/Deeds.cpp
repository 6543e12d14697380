#include "state/Deeds.h"

namespace game {

std::map<int, std::function<bool(const PlayerCommand&)>>& KnownDeeds() {
    static std::map<int, std::function<bool(const PlayerCommand&)>> deeds;
    return deeds;
}

bool IsPlayerAction(const PlayerCommand& command, CommandMark mark) {
    const auto known = KnownDeeds().find(CurrentCase(command)->number());
    return known == KnownDeeds().end() ? mark != CommandMark::Counted : known->second(command);
}

} // namespace game
