#include "services/social/EventLeaderboard.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"

namespace client {

std::optional<EventLeaderboard> EventLeaderboard::Parse(const json::object& raw, std::int64_t me) {
    const json::array* scores = SafeGetList(raw, "Scores");
    if (!scores) return std::nullopt;
    EventLeaderboard leaderboard{.LoadedOn = ServiceLocator::Time ? GameTime::Now() : platform::Time()};
    for (const json::value& entry : *scores) {
        if (!entry.is_object()) continue;
        const EventLeaderboardMember member{.PlayerId = SafeGetLong(entry.get_object(), "PlayerId"),
                                            .Rank = int(leaderboard.Members.size()),
                                            .Score = SafeGetLong(entry.get_object(), "Score")};
        leaderboard.Members.push_back(member);
        if (member.PlayerId == me) leaderboard.Me = member;
    }
    if (const int place = SafeGetInt(raw, "MyPosition", -1); !leaderboard.Me && place >= 0)
        leaderboard.Me = {.PlayerId = me, .Rank = place, .Score = SafeGetLong(raw, "MyScore")};
    return leaderboard;
}

} // namespace client
