#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "devtools/DeveloperTools.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "services/social/SocialManager.h"
#include "social/ranking/Leaderboards.h"

namespace client {
namespace {

/// All that the service has told of, with how the player stands in each.
std::vector<DeveloperRow> ListEvents() {
    std::vector<DeveloperRow> rows;
    if (!ServiceLocator::Events) return {{"No event is known.", {}}};
    for (const EventInstance* event : ServiceLocator::Events->FindOpenEvents()) {
        const char* when = event->HasEnded() ? "over" : event->HasStarted() ? "runs" : "to come";
        rows.push_back({fmt::format("{} {} ({}, {}): {}", event->UniqueId, event->TemplateName, event->Scope, when,
                                    ServiceLocator::Social->Events->GetScore(*event)),
                        {{"Open", [event = *event] { WrapErrors(OpenEvent(event)); }},
                         {"+5", [event = *event] { ServiceLocator::Events->ForceRegisterAndScore(event, 5); }},
                         {"Fill", [event = *event] {
                              WrapErrors(ServiceLocator::Social->PostCommand("Event", {{"EventId", event.UniqueId}},
                                                                             "EventAction", "AdminPopulateBoard"));
                          }}}});
    }
    if (rows.empty()) rows.push_back({"No event is known.", {}});
    return rows;
}

const DeveloperTools tools([](DeveloperTools& tools) {
    tools.Page("Events", &ListEvents);
    for (const char* board : {"ltv", "turns", "interstitials", "rvs", "gems_purchased", "gems"})
        tools.Button(
            fmt::format("Board: {}", board), [board] { WrapErrors(LeaderboardDialog::DisplayBoard(board)); },
            DeveloperTools::Place::Rare);
});

} // namespace
} // namespace client
