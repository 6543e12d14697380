#include "state/Deeds.h"

namespace game {

std::map<int, bool>& KnownDeeds() {
    static std::map<int, bool> deeds;
    return deeds;
}

bool IsDeed(const PlayerCommand& command, CommandMark mark) {
    const auto known = KnownDeeds().find(CurrentCase(command)->number());
    return known == KnownDeeds().end() ? mark != CommandMark::Counted : known->second;
}

} // namespace game
