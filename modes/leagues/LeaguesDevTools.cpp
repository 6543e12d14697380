// Developer tools that change the player's league and league points, and end a season immediately.
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "modes/leagues/GameLeagueManager.h"

namespace client {
namespace {

bool wasRefused = false;

platform::Task<void> CallService(const char* type) {
    wasRefused = !co_await GameLeagueManager::Service().AdminAction(type);
}
void RunAdminAction(const char* type) {
    if (GameLeagueManager::IsOpen()) WrapErrors(CallService(type));
}

const DeveloperTools leaguesTools([](DeveloperTools& tools) {
    tools.Page("Leagues", [] {
        std::vector<DeveloperRow> rows;
        if (!GameLeagueManager::IsOpen()) return std::vector{DeveloperRow{"No leagues, or not open yet", {}}};
        const auto& service = GameLeagueManager::Service();
        const LeagueTier* tier = service.CurrentTier();
        rows.push_back({fmt::format("{}, season {}, {} points, place {}", tier ? tier->Id : "no league",
                                    service.CurrentSeason(), service.Points(), ServiceLocator::Leagues->Position()),
                        {{"+50 points", [] { ServiceLocator::Leagues->AddPoints(50); }},
                         {"Zero League Points", [] { RunAdminAction("ZeroPoints"); }},
                         {"Fill with bots", [] { RunAdminAction("FillLeagueWithBots"); }},
                         {"End season", [] { RunAdminAction("SimulateEnd"); }}}});
        rows.push_back(
            {"League",
             {{"Up", [] { RunAdminAction("AddLeagueTier"); }}, {"Down", [] { RunAdminAction("SubLeagueTier"); }}}});
        if (wasRefused) rows.push_back({"Refused: the service moves seasons only when it runs with --trial", {}});
        return rows;
    });
});

} // namespace
} // namespace client
