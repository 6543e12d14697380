#include "modes/leagues/LeagueBoosterTier.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueBooster.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

namespace {

const game::LeagueBoosterComponent* Content() {
    return ET::Find<game::LeagueBoosterComponent>(game::KnownETs::FeatureLeaguesBooster);
}
const game::LeagueBoosterState* FindRunningBooster() {
    return game::FindRunningLeagueBooster(GameState::Player->record, GameTime::Now());
}

using State = LeagueBoosterTier::State;
State StateOf(int tier) {
    const auto* running = FindRunningBooster();
    const int active = running ? running->active_tier_index() : -1;
    return tier < active        ? State::Inactive
           : tier == active     ? State::Active
           : tier == active + 1 ? State::Buy
                                : State::Lock;
}

constexpr std::array stateNames{"Active", "Buy", "Lock", "Inactive"};

} // namespace

void LeagueBoosterTier::Describe(platform::Description& d) {
    using Tier = LeagueBoosterTier;
    d.Bind<&Tier::TierState, &Tier::PercentLabel, &Tier::TimeLabel, &Tier::CoinCostLabel, &Tier::TimeLeftLabel,
           &Tier::WatchButton, &Tier::BuyButton, &Tier::OnCoinBuyTapped, &Tier::OnWatchTapped>();
    d.Optional<&Tier::LockedLabel, &Tier::GetMoreButtons, &Tier::OnGetMoreTapped>();
}

void LeagueBoosterTier::Render(int tier) {
    const auto* content = Content();
    node->SetActive(content && tier < content->tiers_size());
    if (!node->IsActive()) return;
    tierIndex = tier;
    lastTick = platform::MainLoop::Get().RealTime();
    const game::LeagueBooster& booster = content->tiers(tier);
    const bool canWatch = booster.can_activate_rv() && game::FeatureHooks::IsRewardedVideoAvailable();
    const State state = StateOf(tier);
    TierState->SetState(stateNames[size_t(state)]);
    PercentLabel->SetText(fmt::format("{}%", booster.multiplier_percent()));
    const int minutes = booster.duration_seconds() / 60;
    TimeLabel->SetText(minutes < 60 ? Loc::alize("minutes", {{"amount", std::to_string(minutes)}})
                                    : Loc::alize("hours", {{"amount", std::to_string(minutes / 60)}}));
    CoinCostLabel->SetText(FormatNumber(booster.coin_cost()));
    WatchButton->SetActive(canWatch);
    BuyButton->SetActive(!canWatch);
    // These buttons open the list of all boosters. They are hidden in that list itself, and if there is no higher
    // booster.
    for (const auto& button : GetMoreButtons) button->SetActive(isEmbedded && tier < content->tiers_size() - 1);
    if (tier > 0)
        SafeSetText(LockedLabel, game::General, "leagueboostlocked",
                    {{"boost", std::to_string(content->tiers(tier - 1).multiplier_percent())}});
    if (const auto* running = FindRunningBooster(); running && state == State::Active)
        TimeLeftLabel->SetText(FormatTimeLeft(game::ToTime(running->expiration()) - GameTime::Now(), 2));
}

void LeagueBoosterTier::RenderEmbedded() {
    isEmbedded = true;
    const auto* running = FindRunningBooster();
    Render(running ? running->active_tier_index() : 0);
}

/// Refreshes the countdown. Also updates the state when the active booster expires.
void LeagueBoosterTier::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick >= leagueTickInterval && GameState::Player) Refresh();
}

void LeagueBoosterTier::OnCoinBuyTapped() { WrapErrors(Buy()); }
void LeagueBoosterTier::OnWatchTapped() { WrapErrors(Watch()); }
void LeagueBoosterTier::OnGetMoreTapped() { WrapErrors(ShowLeagueBoosters("league_button")); }

Task<void> LeagueBoosterTier::Buy() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const int tier = tierIndex;
    // Buys the displayed tier. Without a tier, the command would choose the one after the active tier.
    const auto price = [tier]() -> std::optional<ResourcePrice> {
        const auto* content = Content();
        if (!content || tier >= content->tiers_size() || StateOf(tier) == State::Active) return std::nullopt;
        return ResourcePrice{content->tiers(tier).coin_cost()};
    };
    const auto buy = [tier](ResourcePrice) {
        return std::vector{game::CreateActivateLeagueBoosterCommand(tier + 1, false)};
    };
    if (co_await Pay({.Price = price, .Buy = buy})) co_await Celebrate();
}

Task<void> LeagueBoosterTier::Watch() {
    const ReentrancyGuard guard(isBusy);
    const auto* content = Content();
    if (!guard || !content) co_return;
    const int percent = content->tiers(tierIndex).multiplier_percent();
    if (co_await game::FeatureHooks::WatchRewardedVideo(
            {"league_booster",
             "leagues_booster",
             fmt::format("league_boost_{}_pct", percent),
             1,
             {game::CreateActivateLeagueBoosterCommand(tierIndex + 1, true)}}))
        co_await Celebrate();
}

Task<void> LeagueBoosterTier::Celebrate() {
    Stats::Count(StatsAction::boost_activated, {{StatsProp::type, fmt::format("level_{}", tierIndex + 1)}});
    WrapErrors(game::FeatureHooks::ScoreAchievements(game::LeagueAchievementScoreAction,
                                                     {{game::LeagueBoosterAchievementScoreRequirement, 1}}));
    Refresh();
    if (OnActivated) OnActivated();
    if (isEmbedded) co_await ShowLeagueBoosters("league_button");
}

} // namespace client
