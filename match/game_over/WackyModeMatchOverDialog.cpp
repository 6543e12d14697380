#include "match/game_over/WackyModeMatchOverDialog.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/lifecycle/OpponentName.h"
#include "state/Feature.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"

namespace client {

platform::Task<bool> WackyModeMatchOverDialog::Display(MatchResult result) {
    return ShowForAnswer<bool>("UI/WackyMode/WackyModeMatchOverDialog", std::move(result));
}

void WackyModeMatchOverDialog::Describe(platform::Description& d) {
    using Dialog = WackyModeMatchOverDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::visibleSeconds, &Dialog::outcomeStateSwitch, &Dialog::lostHeaderText, &Dialog::playerProfile,
           &Dialog::playerScore, &Dialog::opponentPlayerProfile, &Dialog::opponentScore, &Dialog::opponentName,
           &Dialog::leagueRewardAmount, &Dialog::leagueBoosterIcon, &Dialog::leagueBoostPercentText>();
}

void WackyModeMatchOverDialog::Show() {
    answer = true;
    const auto& result = GetSubject<MatchResult>();
    constexpr std::array outcomes{"won", "lost", "draw"};
    outcomeStateSwitch->SetState(outcomes.at(size_t(result.Outcome)));
    lostHeaderText->SetText(
        Loc::alize(game::General, "gameoveroverlay_opponent_won_header", {{"name", result.OpponentName}}));
    WrapErrors(playerProfile->InitAsMe());
    playerScore->SetText(FormatNumber(result.MyPerformance.total_points_won()));
    const PlayerProfile* profile = FindOpponentProfile(result.Match);
    WrapErrors(opponentPlayerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
    opponentScore->SetText(FormatNumber(result.OpponentPerformance.total_points_won()));
    opponentName->SetText(result.OpponentName);
    if (const int style = profile ? GetNameStyle(*profile) : 0) opponentName->UseCosmeticName(style);
    RenderLeagueBooster(result.LeaguePoints);
    shownAt = platform::MainLoop::Get().RealTime();
}

void WackyModeMatchOverDialog::RenderLeagueBooster(int points) {
    const auto& booster = GameState::Player->record.league_booster();
    const bool isActive = game::ToTime(booster.expiration()) > GameTime::Now();
    leagueBoostPercentText->SetText(fmt::format("+{}%", booster.multiplier_percent()));
    leagueBoosterIcon->node->SetActive(isActive && points > 0 &&
                                       Feature::IsUnlocked(game::KnownETs::FeatureLeaguesBooster));
    if (leagueBoosterIcon->node->IsActive()) leagueBoosterIcon->SetState(std::to_string(booster.active_tier_index()));
    leagueRewardAmount->SetText(AmountText(points));
}

void WackyModeMatchOverDialog::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - shownAt >= std::chrono::seconds(visibleSeconds)) Close();
}

} // namespace client
