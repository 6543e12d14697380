#include "social/ranking/SampleRanking.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "platform/core/Dates.h"
#include "platform/core/TestFolders.h"
#include "services/social/events/EventManager.h"
#include "services/social/SocialManager.h"

#include <algorithm>

namespace client {

EventInstance StartSampleEvent(const std::string& name, int hoursSinceStart, int score, json::object scope) {
    const auto file = platform::SourceFolder() / "data/community/events" / (name + ".json");
    json::object event = ParseJsonObject(platform::ReadFile(file).value()).value();
    json::object& configuration = event.at("Configuration").as_object();
    for (const char* part : {"Registration", "Scoring"}) // the service sends these rules as JSON in a string
        if (json::value* rules = configuration.at(part).as_object().if_contains("Ruleset"))
            *rules = json::serialize(*rules);
    if (!scope.empty()) configuration["Scope"] = std::move(scope);
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    event["UniqueId"] = 7;
    event["StartsOn"] = now - hoursSinceStart * 3600;
    event["EndsOn"] = now + (56 - hoursSinceStart) * 3600;
    const char *names[] = {"Wilhelmina", "Max", "Ana Clara Pereira", "Jo", "Oksana"},
               *avatars[] = {"Owl", "Bear", "Cat", "Frog", "Panda"};
    SocialManager& social = *ServiceLocator::Social;
    const std::int64_t me = social.Me().PlayerId;
    GameState::Player->record.set_id(me);
    constexpr int playerCount = 20, bestScore = 420, scoreStep = 17;
    const int myRank = std::clamp((bestScore - score) / scoreStep, 0, playerCount - 1);
    json::array scores;
    for (int rank = 0; rank < playerCount; ++rank) {
        const std::int64_t player = rank == myRank ? me : 900 + rank;
        scores.push_back({{"PlayerId", player}, {"Score", rank == myRank ? score : bestScore - rank * scoreStep}});
        if (rank != myRank)
            social.CacheProfile(json::object{{"PlayerId", player},
                                             {"AppId", 1},
                                             {"ScreenName", names[rank % 5]},
                                             {"AvatarUrl", fmt::format("Avatar:{}", avatars[rank % 5])}});
    }
    social.Events = std::make_shared<EventManager>();
    social.Events->Init(
        {{"EventInit",
          {{"Catalog", {{"ActiveEvents", json::array{event}}}},
           {"MyEventState",
            {{"ActiveEventState", json::array{json::object{{"EventId", 7}, {"Scores", {{"points", score}}}}}}}},
           {"Leaderboards", json::array{json::object{{"EventId", 7}, {"Scores", scores}}}}}}});
    return social.Events->Catalog().at(0);
}

} // namespace client
