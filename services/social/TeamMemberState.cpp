#include "services/social/TeamMemberState.h"

namespace client {

TeamMemberState TeamMemberState::Parse(const json::object& raw) {
    TeamMemberState state;
    const json::object* requests = SafeGetDict(raw, "RequestState");
    const json::object* types = requests ? SafeGetDict(*requests, "Types") : nullptr;
    for (const auto& [type, value] : types ? *types : json::object())
        if (const json::object* history = value.if_object())
            state.StateByType[type] = {.RecentSends = SafeGetPidList(*history, "RecentSends"),
                                       .RecentClicks = SafeGetPidList(*history, "RecentClicks")};
    return state;
}

} // namespace client
