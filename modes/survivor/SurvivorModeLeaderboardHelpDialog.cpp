#include "modes/survivor/SurvivorModeLeaderboardHelpDialog.h"

#include "app/GameState.h"
#include "app/util/Culture.h"
#include "modes/survivor/SurvivorRules.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

static std::string FormatRankingPoints(int points) {
    return Loc::alize(points == 1 ? "wordly_leaderboard_pt" : "wordly_leaderboard_pts",
                      {{"points", FormatNumber(points)}});
}

platform::Task<bool> SurvivorModeLeaderboardHelpDialog::Display() {
    return ShowForAnswer<bool>("UI/SurvivorMode/SurvivorModeLeaderboardHelpDialog");
}

void SurvivorModeLeaderboardHelpDialog::Describe(platform::Description& d) {
    using Dialog = SurvivorModeLeaderboardHelpDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::LetterPoints, &Dialog::RoundPoints, &Dialog::Places, &Dialog::LeaderboardPoints>();
}

void SurvivorModeLeaderboardHelpDialog::Show() {
    answer = true;
    const auto& tuning = *game::SurvivorTuning(*GameState::Player);
    LetterPoints->SetText(FormatRankingPoints(tuning.leaderboard_letter_placed_points()));
    RoundPoints->SetText(FormatRankingPoints(tuning.leaderboard_round_survived_points()));
    const auto& ranges = tuning.leaderboard_placement_points();
    for (std::size_t i = 0; i < Places.size(); ++i) {
        const bool hasRange = int(i) < ranges.size();
        Places[i]->node->Parent()->SetActive(hasRange);
        if (!hasRange) continue;
        const int first = ranges[int(i)].final_position_range().min(),
                  last = ranges[int(i)].final_position_range().max();
        Places[i]->SetText(first == last ? Loc::alize("survivor_place", {{"place", FormatNumber(first)}})
                                         : Loc::alize("survivor_places",
                                                      {{"first", FormatNumber(first)}, {"last", FormatNumber(last)}}));
        LeaderboardPoints[i]->SetText(FormatRankingPoints(ranges[int(i)].leaderboard_points()));
    }
}

} // namespace client
