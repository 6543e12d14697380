#include "match/game_over/GameOverRewards.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "platform/core/Dates.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

void GameOverRewards::Describe(platform::Description& d) {
    using Rewards = GameOverRewards;
    d.Bind<&Rewards::coinsReward, &Rewards::coinsActiveState, &Rewards::coinsCooldownState, &Rewards::crownsReward,
           &Rewards::gemsReward, &Rewards::leaguesReward, &Rewards::leagueBoosterIcon>();
    d.Bind<&Rewards::coinsRewardText, &Rewards::crownsRewardText, &Rewards::gemsRewardText, &Rewards::leaguesRewardText,
           &Rewards::leagueBoostPercentText, &Rewards::coinsCooldownTimerText, &Rewards::coinsCooldownReadyText>();
}

bool GameOverRewards::Show(const MatchResult& result) {
    const bool hasCrowns = result.Crowns > 0 && GetExperimentVariant(ExperimentNames::EngagementReward01) == 0;
    const struct {
        const platform::Ref<platform::Node>& entry;
        const platform::Ref<platform::Text>& label;
        int amount;
    } entries[] = {{coinsReward, coinsRewardText, result.Coins},
                   {crownsReward, crownsRewardText, hasCrowns ? result.Crowns : 0},
                   {gemsReward, gemsRewardText, result.Gems},
                   {leaguesReward, leaguesRewardText, result.LeaguePoints}};
    for (const auto& [entry, label, amount] : entries) {
        entry->SetActive(amount > 0);
        label->SetText("x" + FormatNumber(amount));
    }
    const bool isWaiting = result.Coins < 1 && result.IsAtCoinLimit;
    coinsActiveState->SetActive(!isWaiting);
    coinsCooldownState->SetActive(isWaiting);
    if (isWaiting) {
        coinsReward->SetActive(true);
        coinsCooldownReadyText->SetActive(false);
        coinsCooldownTimerText->node->SetActive(true);
        coinsCooldownTimerText->Show(
            {.End = platform::NextDAUDate(GameTime::Now()), .Format = &TimeLeftLabel::TwoParts, .OnOver = [this] {
                 coinsCooldownTimerText->node->SetActive(false);
                 coinsCooldownReadyText->SetActive(true);
             }});
    }
    const auto& booster = GameState::Player->record.league_booster();
    leagueBoosterIcon->SetActive(result.IsFirstView && game::ToTime(booster.expiration()) > GameTime::Now());
    leagueBoostPercentText->SetText(fmt::format("+{}%", booster.multiplier_percent()));
    return std::ranges::any_of(entries, [](const auto& each) { return each.entry->IsActive(); });
}

} // namespace client
