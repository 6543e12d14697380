#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "services/social/SocialManager.h"
#include "social/ranking/Leaderboards.h"

namespace client {
namespace {

/// Lists the events that the player may join or has joined, with the player's score in each.
std::vector<DeveloperRow> ListEvents() {
    std::vector<DeveloperRow> rows;
    if (!ServiceLocator::Events) return {{"No events are loaded.", {}}};
    for (const EventInstance* event : ServiceLocator::Events->FindEligibleEvents()) {
        const char* when = event->HasEnded() ? "ended" : event->HasStarted() ? "running" : "upcoming";
        rows.push_back({fmt::format("{} {} ({}, {}): {}", event->UniqueId, event->TemplateName,
                                    RulesOf(event->Type).Name, when, ServiceLocator::Social->Events->GetScore(*event)),
                        {{"Open", [event = *event] { WrapErrors(OpenEvent(event)); }},
                         {"+5", [event = *event] { ServiceLocator::Events->ForceRegisterAndScore(event, 5); }},
                         {"Fill", [event = *event] {
                              WrapErrors(ServiceLocator::Social->PostCommand("Event", {{"EventId", event.UniqueId}},
                                                                             "EventAction", "AdminPopulateBoard"));
                          }}}});
    }
    if (rows.empty()) rows.push_back({"No events are loaded.", {}});
    return rows;
}

/// The players at each stage of the word levels, from the last response of the service.
std::map<int, std::vector<PlayerProfile>> stages;

platform::Task<void> LoadStages(int centreStage) {
    stages = co_await ServiceLocator::GameLeaderboard->FetchWorldMapAroundStage(centreStage);
}

std::vector<DeveloperRow> ListStages() {
    const auto ask = [](auto use) {
        return [use] { WrapErrors(AskNumber([use](int typed) { WrapErrors(use(typed)); })); };
    };
    std::vector<DeveloperRow> rows{
        {"", {{"Around x", ask(&LoadStages)}, {"Finish x", ask([](int stage) {
                                                   return ServiceLocator::GameLeaderboard->RecordStageCompleted(stage);
                                               })}}}};
    for (const auto& [stage, players] : stages) {
        std::string names;
        for (const PlayerProfile& player : players) names += " " + player.ScreenName;
        rows.push_back({fmt::format("Stage {}:{}", stage, names), {}});
    }
    return rows;
}

const DeveloperTools eventTools([](DeveloperTools& tools) {
    tools.Page("Events", &ListEvents);
    tools.Page("Stages", &ListStages, DeveloperTools::ButtonGroup::Rare);
    for (const char* board : {"ltv", "turns", "interstitials", "rvs", "gems_purchased", "gems"})
        tools.Button(
            fmt::format("Board: {}", board), [board] { WrapErrors(LeaderboardDialog::DisplayBoard(board)); },
            DeveloperTools::ButtonGroup::Rare);
});

} // namespace
} // namespace client
