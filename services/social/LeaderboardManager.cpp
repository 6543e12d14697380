#include "services/social/LeaderboardManager.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"

namespace client::Leaderboards {

using platform::Task;

namespace {

json::value ToJsonValue(const BoardParams& params) { return params.empty() ? json::value() : json::value_from(params); }

json::object ToJsonValue(const LeaderboardQuery& query) {
    return {{"LeaderboardName", query.LeaderboardName},
            {"LeaderboardParams", ToJsonValue(query.LeaderboardParams)},
            {"QueryType", query.QueryType},
            {"QueryRangeMin", query.QueryMin},
            {"QueryRangeMax", 0},
            {"QueryRangeScore", 0},
            {"QueryRangeSize", query.QuerySize},
            {"GeneratedLeaderboardName", nullptr}};
}

Members ReadMembers(const json::object& result, int firstPlace) {
    const json::array *players = SafeGetList(result, "PlayerIds"), *scores = SafeGetList(result, "Scores");
    Members members;
    if (!players || !scores || players->size() != scores->size()) {
        logger.Error("Failed to parse a leaderboard");
        return members;
    }
    for (std::size_t i = 0; i < players->size(); ++i) {
        const auto player = (*players)[i].if_int64(), score = (*scores)[i].if_int64();
        if (player && score) members.push_back({.PlayerId = *player, .Rank = firstPlace + int(i), .Score = *score});
    }
    return members;
}

} // namespace

Task<std::optional<std::vector<Members>>> PerformQuery(std::vector<LeaderboardQuery> queries) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!social || social->IsOffline()) co_return std::nullopt;
    json::object queryList;
    for (const LeaderboardQuery& query : queries) queryList[std::to_string(queryList.size())] = ToJsonValue(query);
    const ServiceResponse response = co_await social->PostCommand("Query", {{"Queries", std::move(queryList)}});
    const json::object* results = response.Successful ? SafeGetDict(response.Members, "Queries") : nullptr;
    if (!results) {
        logger.Error("Failed to query leaderboard successfully");
        co_return std::nullopt;
    }
    std::vector<Members> leaderboards;
    for (const LeaderboardQuery& query : queries) {
        const json::object* leaderboard = SafeGetDict(*results, std::to_string(leaderboards.size()));
        leaderboards.push_back(leaderboard ? ReadMembers(*leaderboard, query.QueryMin) : Members());
    }
    co_return leaderboards;
}

Task<std::optional<Members>> QueryTop(std::string leaderboard, int count) {
    auto leaderboards = co_await PerformQuery({{.LeaderboardName = std::move(leaderboard), .QuerySize = count}});
    co_return leaderboards ? std::optional(std::move(leaderboards->front())) : std::nullopt;
}

Task<bool> UpdateScores(std::vector<LeaderboardUpdate> updates) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!social || social->IsOffline()) co_return false;
    json::array scores;
    for (const LeaderboardUpdate& update : updates)
        scores.push_back({{"LeaderboardName", update.LeaderboardName},
                          {"LeaderboardScore", update.LeaderboardScore},
                          {"LeaderboardParams", ToJsonValue(update.LeaderboardParams)}});
    const ServiceResponse response = co_await social->PostCommand("RecordLeaderboard", {{"Scores", std::move(scores)}});
    co_return response.Successful;
}

} // namespace client::Leaderboards
