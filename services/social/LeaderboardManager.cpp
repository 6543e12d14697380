#include "services/social/LeaderboardManager.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"

namespace client::Leaderboards {

using platform::Task;

namespace {

const platform::Log logger("client.LeaderboardManager");
using Members = std::vector<EventLeaderboardMember>;

/// Two lists of the same length, in the order of the places.
std::optional<Members> ReadMembers(const json::object& answer) {
    const json::object* queries = SafeGetDict(answer, "Queries");
    const json::object* result = queries ? SafeGetDict(*queries, "board") : nullptr;
    const json::array *players = result ? SafeGetList(*result, "PlayerIds") : nullptr,
                      *scores = result ? SafeGetList(*result, "Scores") : nullptr;
    if (!players || !scores || players->size() != scores->size()) return std::nullopt;
    Members members;
    for (std::size_t place = 0; place < players->size(); ++place) {
        const auto player = (*players)[place].if_int64(), score = (*scores)[place].if_int64();
        if (!player || !score) return std::nullopt;
        members.push_back({.PlayerId = *player, .Rank = int(place), .Score = *score});
    }
    return members;
}

Task<std::optional<Members>> Query(std::string board, int count, const char* type) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!social || social->IsOffline()) co_return std::nullopt;
    const json::object query{{"LeaderboardName", board}, {"LeaderboardParams", nullptr},
                             {"QueryType", type},        {"QueryRangeMin", 0},
                             {"QueryRangeMax", 0},       {"QueryRangeScore", 0},
                             {"QueryRangeSize", count},  {"GeneratedLeaderboardName", nullptr}};
    const ServiceAnswer answer = co_await social->PostCommand("Query", {{"Queries", {{"board", query}}}});
    auto members = answer.Successful ? ReadMembers(answer.Members) : std::nullopt;
    if (!members) logger.Error("Failed to query leaderboard {}", board);
    co_return members;
}

} // namespace

Task<std::optional<Members>> QueryTop(std::string board, int count) {
    return Query(std::move(board), count, "QueryTop");
}
Task<std::optional<Members>> QueryNeighborhood(std::string board, int count) {
    return Query(std::move(board), count, "QueryNeighborhood");
}

Task<bool> UpdateScores(std::vector<LeaderboardUpdate> updates) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!social || social->IsOffline()) co_return false;
    json::array scores;
    for (const LeaderboardUpdate& update : updates)
        scores.push_back({{"LeaderboardName", update.LeaderboardName},
                          {"LeaderboardScore", update.LeaderboardScore},
                          {"LeaderboardParams", nullptr}});
    const ServiceAnswer answer = co_await social->PostCommand("RecordLeaderboard", {{"Scores", std::move(scores)}});
    co_return answer.Successful;
}

} // namespace client::Leaderboards
