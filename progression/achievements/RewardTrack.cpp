#include "progression/achievements/RewardTrack.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Node;

void RewardTrackMark::Describe(platform::Description& d) {
    using Mark = RewardTrackMark;
    d.Bind<&Mark::markState>();
    d.Optional<&Mark::rewardItems, &Mark::goalText>();
}

void RewardTrackMark::Show(State state, const std::string& points, const game::AchievementTierGoal& goal) {
    markState->SetState(state == State::Unreached ? "ahead" : state == State::Claimable ? "waiting" : "taken");
    SafeSetText(goalText, points);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItems, goal.rewards());
}

void RewardTrack::Describe(platform::Description& d) {
    using Track = RewardTrack;
    d.Bind<&Track::TrackFill, &Track::Mark>();
    d.Optional<&Track::positions>();
}

void RewardTrack::OnCreated() { Mark->node->SetActive(false); }

void RewardTrack::Show(const game::EntityTemplate& achievement) {
    const game::LivePlayer& player = *GameState::Player;
    const platform::Time now = GameTime::Now();
    goalTrack = game::TrackOf(player, achievement, now);
    PlaceMarks();
    for (int i = 0; i < int(goalTrack.TierPoints.size()); ++i) {
        using State = RewardTrackMark::State;
        const std::string goal = FormatNumber(goalTrack.TierPoints[std::size_t(i)]);
        marks[std::size_t(i)]->Show(i < goalTrack.ClaimedTiers   ? State::Claimed
                                    : i < goalTrack.ReachedTiers ? State::Claimable
                                                                 : State::Unreached,
                                    i == goalTrack.ReachedTiers ? FormatNumber(goalTrack.Points) + "/" + goal : goal,
                                    *game::TierGoalOf(player, achievement, i, now));
    }
    Fill(ShareOf(goalTrack.Points));
}

float RewardTrack::PositionOf(int tier) const {
    if (tier < 0) return 0;
    return positions.size() == goalTrack.TierPoints.size() ? positions[std::size_t(tier)]
                                                           : float(tier + 1) / float(goalTrack.TierPoints.size());
}

/// Places a mark on the progress bar for each tier. Each mark is a copy of `Mark`.
void RewardTrack::PlaceMarks() {
    while (marks.size() < goalTrack.TierPoints.size())
        marks.push_back(Copy(*Mark->node, Mark->node->Parent()).Get<RewardTrackMark>());
    for (std::size_t i = 0; i < marks.size(); ++i) {
        Node& mark = *marks[i]->node;
        mark.SetActive(i < goalTrack.TierPoints.size());
        if (i >= goalTrack.TierPoints.size()) continue;
        const platform::Vec2 size = mark.Size();
        mark.SetAnchors({PositionOf(int(i)), .5f}, {PositionOf(int(i)), .5f});
        mark.SetSize(size);
        mark.SetAnchoredPosition({0, Mark->node->AnchoredPosition().y});
    }
}

float RewardTrack::ShareOf(int points) const {
    const auto next = std::ranges::upper_bound(goalTrack.TierPoints, points);
    if (next == goalTrack.TierPoints.end()) return goalTrack.TierPoints.empty() ? 0 : 1;
    const int tier = int(next - goalTrack.TierPoints.begin()),
              previousPoints = tier > 0 ? goalTrack.TierPoints[std::size_t(tier) - 1] : 0;
    const float progress = float(points - previousPoints) / float(*next - previousPoints);
    return std::lerp(PositionOf(tier - 1), PositionOf(tier), std::clamp(progress, 0.f, 1.f));
}

void RewardTrack::Fill(float share) {
    TrackFill->SetActive(share > 0);
    TrackFill->SetAnchors({0, 0}, {share, 1});
    TrackFill->SetOffsets({0, 0}, {0, 0});
}

} // namespace client
