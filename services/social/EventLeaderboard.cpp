#include "services/social/EventLeaderboard.h"

namespace client {

std::optional<EventLeaderboard> EventLeaderboard::Parse(const json::object& raw, std::int64_t me) {
    const json::array* scores = SafeGetList(raw, "Scores");
    if (!scores) return std::nullopt;
    EventLeaderboard board;
    for (const json::value& entry : *scores) {
        if (!entry.is_object()) continue;
        const EventLeaderboardMember member{.PlayerId = SafeGetLong(entry.get_object(), "PlayerId"),
                                            .Rank = int(board.Members.size()),
                                            .Score = SafeGetInt(entry.get_object(), "Score")};
        board.Members.push_back(member);
        if (member.PlayerId == me) board.Me = member;
    }
    return board;
}

} // namespace client
