#include "match/game_over/GameOverRewards.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "match/rules/LeagueHooks.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/PuzzleDates.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"

namespace client {

using platform::Seconds;

void GameOverRewards::Describe(platform::Description& d) {
    using Rewards = GameOverRewards;
    d.Bind<&Rewards::rewardGrid, &Rewards::coinsReward, &Rewards::coinsActiveState, &Rewards::coinsCooldownState,
           &Rewards::crownsReward, &Rewards::gemsReward, &Rewards::leaguesReward, &Rewards::leagueBoosterIcon,
           &Rewards::leagueBoosterUpsell, &Rewards::leagueCaption, &Rewards::OnLeagueBoosterUpsellClicked>();
    d.Bind<&Rewards::coinsRewardText, &Rewards::crownsRewardText, &Rewards::gemsRewardText, &Rewards::leaguesRewardText,
           &Rewards::chestText, &Rewards::leagueBoostPercentText, &Rewards::coinsCooldownTimerText,
           &Rewards::coinsCooldownReadyText>();
}

bool GameOverRewards::Show(const MatchResult& result) {
    const bool hasCrowns = GetExperimentVariant(ExperimentNames::EngagementReward01) == 0;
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
        label->SetText(AmountText(amount));
    }
    const game::Player& player = GameState::Player->record;
    const bool wasFull = player.daily_point_count() - result.Crowns >= game::CrownsChestCapacity;
    if (wasFull || game::GetCrownsChestState(player, GameTime::Now()) == game::CrownsChestState::CoolingDown)
        crownsRewardText->SetText("0"); // `chestText` explains why
    RenderChest();
    const bool isAtLimit = result.Coins < 1 && result.IsAtCoinLimit;
    coinsActiveState->SetActive(!isAtLimit);
    coinsCooldownState->SetActive(isAtLimit);
    if (isAtLimit) {
        coinsReward->SetActive(true);
        coinsCooldownReadyText->SetActive(false);
        coinsCooldownTimerText->node->SetActive(true);
        coinsCooldownTimerText->Show({.End = game::NextLocalMidnight(GameTime::Now()),
                                      .TextKey = "coins_again_in",
                                      .Format = &TimeLeftLabel::TwoParts,
                                      .OnEnd = [this] {
                                          coinsCooldownTimerText->node->SetActive(false);
                                          coinsCooldownReadyText->SetActive(true);
                                      }});
    }
    leaguePointsRewarded = result.LeaguePoints;
    unboostedPoints = result.UnboostedPoints;
    isFirstView = result.IsFirstView;
    RenderLeagueBooster();
    const auto count = int(std::ranges::count_if(entries, [](const auto& each) { return each.entry->IsActive(); }));
    ArrangeTiles(count - int(gemsReward->IsActive())); // gems are shown in a separate row
    return count > 0;
}

void GameOverRewards::ArrangeTiles(int count) {
    constexpr float width = 1018; // width of the page
    auto& grid = *rewardGrid;
    grid.node->SetActive(count > 0);
    grid.columns = std::max(1, count);
    grid.cellSize.x = (width - float(grid.columns - 1) * grid.spacing.x) / float(grid.columns);
}

void GameOverRewards::AnimateRewards() {
    Seconds delay(.35); // wait until the page has appeared
    for (const auto& entry : {coinsReward, crownsReward, gemsReward, leaguesReward}) {
        if (!entry->IsActive()) continue;
        entry->SetScale(0);
        ScaleTo(*entry, 1, {.length = Seconds(.35), .ease = platform::Ease::OutBack, .delay = delay});
        platform::CallAfter(delay, [entry] {
            if (entry && entry->IsActiveInTree()) PlayClip("StarAppear");
        });
        delay += Seconds(.22);
    }
}

void GameOverRewards::RenderChest() {
    const auto& player = GameState::Player->record;
    const auto state = game::GetCrownsChestState(player, GameTime::Now());
    isChestFull = state == game::CrownsChestState::Collect && crownsReward->IsActive();
    if (state == game::CrownsChestState::CoolingDown) {
        const auto left = game::CrownsChestTimeRemaining(player, GameTime::Now());
        chestText->SetText(Loc::alize("coins_again_in", {{"timeRemaining", FormatTimeLeft(left, 2)}}));
        return;
    }
    chestText->SetText(
        Loc::alize(game::General, "result_chest",
                   {{"count", FormatNumber(std::min(player.daily_point_count(), game::CrownsChestCapacity))},
                    {"goal", FormatNumber(game::CrownsChestCapacity)}}));
}

platform::Task<void> GameOverRewards::OpenChest() {
    co_await CrownsChestCarouselItem::BeginCollect();
    RenderChest();
}

void GameOverRewards::RenderLeagueBooster() {
    const auto& booster = GameState::Player->record.league_booster();
    const auto* content = ET::Find<game::LeagueBoosterComponent>(game::KnownETs::FeatureLeaguesBooster);
    const bool isActive = game::ToTime(booster.expiration()) > GameTime::Now();
    const bool isShown =
        isFirstView && leaguePointsRewarded > 0 && Feature::IsUnlocked(game::KnownETs::FeatureLeaguesBooster);
    const int tier = isActive ? booster.active_tier_index() : -1;
    leagueBoosterIcon->SetActive(isShown && isActive);
    leagueBoostPercentText->SetText(fmt::format("+{}%", booster.multiplier_percent()));
    const bool isOffered = isShown && LeagueHooks::OfferBooster && content && tier < content->tiers_size() - 1;
    leagueBoosterUpsell->SetActive(isOffered);
    leagueCaption->SetActive(!isOffered);
}

platform::Task<void> GameOverRewards::HandleLeagueBoosterUpsell() {
    if (!co_await LeagueHooks::OfferBooster("game_over")) co_return;
    RenderLeagueBooster();
    const int boosted = BoostLeaguePoints(unboostedPoints), extraPoints = boosted - leaguePointsRewarded;
    if (extraPoints <= 0) co_return;
    leaguePointsRewarded = boosted;
    leaguesRewardText->SetText(AmountText(boosted));
    Stats::Count(StatsAction::leagues_add_points, {{StatsProp::quantity, 0},
                                                   {StatsProp::source, "game_over_booster_upsell"},
                                                   {StatsProp::leagues_booster_quantity, extraPoints}});
    LeagueHooks::AddPoints(extraPoints);
}

} // namespace client
