#include "modes/leagues/Leagues.h"

#include "social/ranking/LeagueListView.h"

namespace client {

void RegisterLeagues(Features& features) {
    features.Widget<LeagueBreakerListItem>();
    features.Widget<LeagueLeaderboardCell>();
    features.Layout<LeagueListView>("UI/Leagues/LeagueListView");
}

} // namespace client
