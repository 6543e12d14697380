#include "social/ranking/LeagueCells.h"

#include "app/util/Culture.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void LeagueLeaderboardCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&LeagueLeaderboardCell::Content, &LeagueLeaderboardCell::RankContainer, &LeagueLeaderboardCell::Ranklabels,
           &LeagueLeaderboardCell::ScoreLabel>();
    d.Optional<&LeagueLeaderboardCell::PlayeStateSwitch, &LeagueLeaderboardCell::ZoneStateSwitch,
               &LeagueLeaderboardCell::RankStateSwitch, &LeagueLeaderboardCell::MyScoreIcon>();
}

void LeagueLeaderboardCell::SetScore(int score) { SafeSetText(ScoreLabel, FormatNumber(score)); }

void LeagueLeaderboardCell::OnNewDataReceived() {
    const auto& row = DataAs<LeagueLeaderboardCellData>();
    const int place = row.Record->Rank + 1;
    const auto set = [](const platform::Ref<StateSwitch>& states, const std::string& state) {
        if (states) states->SetState(state);
    };
    Content->opacity = 1;
    Content->node->SetAnchoredPosition({}); // a climb may have left it elsewhere
    set(PlayeStateSwitch, row.IsMe ? "me" : "opponent");
    set(ZoneStateSwitch, row.PromotionRange ? "promotion" : row.DemotionRange ? "demotion" : "stay");
    set(RankStateSwitch, place < 4 ? std::to_string(place) : "other");
    SafeSetText(Ranklabels, FormatNumber(place));
    SetScore(row.Record->Score);
}

void LeagueBreakerListItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&LeagueBreakerListItem::PromotionState, &LeagueBreakerListItem::DemotionState>();
}

void LeagueBreakerListItem::OnNewDataReceived() {
    const bool isPromotion = DataAs<LeagueLeaderboardCellData>().IsPromotionTier;
    PromotionState->SetActive(isPromotion);
    DemotionState->SetActive(!isPromotion);
}

} // namespace client
