#include "services/reporting/SeasonMilestones.h"

#include "app/ServiceLocator.h"
#include "services/reporting/AdjustManager.h"

namespace client {

namespace {

/// A league, and the analytics events for seasons that the player ends in this league. `reached` is reported only the
/// first time, `topFive` each time that the player is among the first five.
struct League {
    std::string_view name, reached, topFive;
};
constexpr League leagues[] = {{"Beginner1", "", "top_5_beginner_1"},
                              {"Beginner2", "league_beginner2", "top_5_beginner_2"},
                              {"Beginner3", "league_beginner3", "top_5_beginner_3"},
                              {"Rookie1", "league_rookie1", "top_5_rookie_1"},
                              {"Rookie2", "league_rookie2", "top_5_rookie_2"},
                              {"Rookie3", "league_rookie3", "top_5_rookie_3"},
                              {"Pro1", "league_pro1", "top_5_professional_1"},
                              {"Pro2", "league_pro2", "top_5_professional_2"},
                              {"Pro3", "league_pro3", "top_5_professional_3"},
                              {"Genius", "league_genius1", "top_5_genius_1"},
                              {"Genius2", "league_genius2", "top_5_genius_2"},
                              {"Genius3", "league_genius3", "top_5_genius_3"},
                              {"Champion", "league_champion", "top_5_champion"}};

} // namespace

void LogSeasonResult(std::string_view league, int position) {
    const auto found = std::ranges::find(leagues, league, &League::name);
    const auto& adjust = ServiceLocator::Adjust;
    if (found == std::end(leagues) || !adjust) return;
    if (!found->reached.empty()) adjust->LogEventOnce(std::string(found->reached));
    if (position <= 5) adjust->LogEvent(std::string(found->topFive));
    if (position == 1 && league == "Champion") adjust->LogEvent("top_1_champion");
}

} // namespace client
