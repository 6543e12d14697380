#include "social/ranking/LeagueCells.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "services/social/SocialManager.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void LeagueLeaderboardCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&LeagueLeaderboardCell::Content, &LeagueLeaderboardCell::RankContainer, &LeagueLeaderboardCell::Ranklabels,
           &LeagueLeaderboardCell::ScoreLabel>();
    d.Optional<&LeagueLeaderboardCell::PlayeStateSwitch, &LeagueLeaderboardCell::ZoneStateSwitch,
               &LeagueLeaderboardCell::RankStateSwitch, &LeagueLeaderboardCell::MyScoreIcon,
               &LeagueLeaderboardCell::PlayerProfile, &LeagueLeaderboardCell::NameLabel,
               &LeagueLeaderboardCell::RewardLabel, &LeagueLeaderboardCell::RewardState,
               &LeagueLeaderboardCell::RewardImage, &LeagueLeaderboardCell::OnClicked>();
}

void LeagueLeaderboardCell::SetScore(int score) { SafeSetText(ScoreLabel, FormatNumber(score)); }

void LeagueLeaderboardCell::OnNewDataReceived() {
    const auto& row = DataAs<LeagueLeaderboardCellData>();
    const int rank = row.Record->Rank + 1;
    const auto setState = [](const platform::Ref<StateSwitch>& states, const std::string& state) {
        if (states) states->SetState(state);
    };
    Content->opacity = 1;
    Content->node->SetAnchoredPosition({}); // the row is reused, and an animation may have moved its content
    setState(PlayeStateSwitch, row.IsMe ? "me" : "opponent");
    setState(ZoneStateSwitch, row.PromotionRange ? "promotion" : row.DemotionRange ? "demotion" : "stay");
    setState(RankStateSwitch, rank < 4 ? std::to_string(rank) : "other");
    SafeSetText(Ranklabels, FormatNumber(rank));
    SetScore(row.Record->Score);
    const auto reward = row.Reward ? LookOf(*row.Reward) : std::nullopt;
    SafeSetActive(RewardState, reward.has_value());
    if (reward && RewardImage) reward->ShowIcon(*RewardImage);
    if (reward) SafeSetText(RewardLabel, reward->Text);
    Refresh();
}

const class PlayerProfile* LeagueLeaderboardCell::Profile() const {
    const auto& row = DataAs<LeagueLeaderboardCellData>();
    const auto& social = ServiceLocator::Social;
    return !social ? nullptr : row.IsMe ? &social->Me() : social->GetCachedProfile(row.Record->PlayerId);
}

void LeagueLeaderboardCell::OnClicked() {
    const auto* profile = Profile();
    if (profile && PlayerProfilePic::ShowCard) PlayerProfilePic::ShowCard(*profile);
}

void LeagueLeaderboardCell::Refresh() {
    if (!ServiceLocator::Social || !PlayerProfile) return;
    const auto* profile = Profile();
    SafeSetText(NameLabel, profile ? GetDisplayName(*profile) : "");
    if (DataAs<LeagueLeaderboardCellData>().IsMe)
        WrapErrors(PlayerProfile->InitAsMe());
    else
        WrapErrors(PlayerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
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
