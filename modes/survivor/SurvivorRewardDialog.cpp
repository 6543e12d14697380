#include "modes/survivor/SurvivorRewardDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "state/FeatureHooks.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"

namespace client {

platform::Task<bool> SurvivorRewardDialog::Display(SurvivorResult result) {
    const bool isClaimed = co_await ShowForAnswer<bool>("UI/SurvivorMode/SurvivorModeRewardDialog", std::move(result));
    co_await game::FeatureHooks::ShowInterstitial("survivor_end");
    co_return isClaimed;
}

void SurvivorRewardDialog::Describe(platform::Description& d) {
    using Dialog = SurvivorRewardDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::VictorySwitch, &Dialog::PlayerPositionLabel, &Dialog::LetterScoreLabel, &Dialog::TaskScoreLabel,
           &Dialog::PositionScoreLabel, &Dialog::TotalScoreLabel, &Dialog::LeagueScoreLabel, &Dialog::Rewards,
           &Dialog::Prizes, &Dialog::Cup, &Dialog::MyProfile, &Dialog::LastPrizePlaceLabel, &Dialog::OnClaimClicked>();
}

void SurvivorRewardDialog::Show() {
    const auto& result = GetSubject<SurvivorResult>();
    VictorySwitch->SetState(result.DidWin ? "victory" : "defeat");
    PlayerPositionLabel->SetText(Loc::alize("leagues_final_place", {{"place", FormatNumber(result.Place)}}));
    LetterScoreLabel->SetText(std::to_string(result.LetterPoints));
    TaskScoreLabel->SetText(std::to_string(result.TaskPoints));
    PositionScoreLabel->SetText(std::to_string(result.PlacePoints));
    TotalScoreLabel->SetText(std::to_string(result.LetterPoints + result.TaskPoints + result.PlacePoints));
    LeagueScoreLabel->SetText(AmountText(0));
    std::vector<game::Grant> prizes;
    for (const auto& grant : result.Given)
        if (const auto presentation = LookOf(grant); presentation && grant.grant_type() == game::LeagueScoreGrant)
            LeagueScoreLabel->SetText(presentation->Text);
        else
            prizes.push_back(grant);
    ChestOpenedRewardItem::PopulateItemsFromGrants(Rewards, prizes);
    const bool hasPrize = !prizes.empty();
    Cup->SetActive(result.DidWin);
    Prizes->SetActive(hasPrize);
    MyProfile->node->SetActive(!result.DidWin);
    if (!result.DidWin) WrapErrors(MyProfile->InitAsMe());
    LastPrizePlaceLabel->node->SetActive(!hasPrize);
    LastPrizePlaceLabel->SetText(Loc::alize(
        "survivor_prizes_from", {{"place", FormatNumber(game::LastSurvivorPrizePlace(*GameState::Player))}}));
    const int rounds = GameState::Player->record.survivor_mode_state().round_index();
    Stats::Count(StatsAction::survivor_end_match,
                 {{StatsProp::round, rounds - 1}, {StatsProp::result, result.DidWin ? "win" : "lose"}});
}

} // namespace client
