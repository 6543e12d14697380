#include "economy/free_coins/FreeCoins.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/ObservedRun.h"
#include "ui/RewardLook.h"

namespace client {

namespace {

constexpr const char *LastClaimDayFlag = "ShopFreeCoinsLastId", *LastClaimFlag = "ShopFreeCoinsState",
                     *Source = "shop_free_coins";
/// Values of the flag `LastClaimFlag`; 0 if the player has never claimed.
constexpr int ClaimedForFree = 1, ClaimedForVideo = 2;

int CoinsFor(FreeCoinsState kind) { return kind == FreeCoinsState::Free ? 2 : 5; }

} // namespace

FreeCoinsState GetFreeCoinsState(const game::Player& player, platform::Time now) {
    const int lastClaim = game::GetFlag(player, LastClaimFlag, 0);
    if (lastClaim == 0 || game::IsNewDay(game::LocalDayNumber(now), game::GetFlag(player, LastClaimDayFlag, -1)))
        return FreeCoinsState::Free;
    return lastClaim == ClaimedForFree ? FreeCoinsState::Video : FreeCoinsState::Cooldown;
}

std::vector<game::PlayerCommand> CreateFreeCoinsCommands(const game::Player& player, FreeCoinsState kind,
                                                         platform::Time now) {
    if (kind == FreeCoinsState::Cooldown || kind != GetFreeCoinsState(player, now)) return {};
    return {game::CreateSetFlagCommand(LastClaimDayFlag, game::LocalDayNumber(now)),
            game::CreateSetFlagCommand(LastClaimFlag, kind == FreeCoinsState::Free ? ClaimedForFree : ClaimedForVideo),
            game::CreateGrantResourceCommand(game::KnownETs::Coins, CoinsFor(kind), Source)};
}

void FreeCoinsView::Describe(platform::Description& d) {
    using View = FreeCoinsView;
    d.Bind<&View::freeCoinsState, &View::timer, &View::amount, &View::OnFreeCoinClicked, &View::OnRvCoinClicked>();
}

void FreeCoinsView::Render(std::shared_ptr<const game::ShopItem> item) {
    SetShopItem(std::move(item));
    ObserveVideos(*this, [this] { Render(Item()); });
    const auto state = GetFreeCoinsState(GameState::Player->record, GameTime::Now());
    const bool hasVideo = state == FreeCoinsState::Video && game::FeatureHooks::IsRewardedVideoAvailable();
    freeCoinsState->SetState(state == FreeCoinsState::Free ? "free" : hasVideo ? "ad" : "cooldown");
    amount->node->SetActive(state == FreeCoinsState::Free || hasVideo);
    amount->SetText(AmountText(CoinsFor(state)));
    timer->Show({.End = game::NextLocalMidnight(GameTime::Now()), .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] {
                     Render(Item());
                 }});
}

platform::DetachedTask<void> FreeCoinsView::Claim(FreeCoinsState kind) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    auto commands = CreateFreeCoinsCommands(GameState::Player->record, kind, GameTime::Now());
    if (commands.empty()) co_return;
    if (kind == FreeCoinsState::Video) {
        const auto watched =
            co_await game::FeatureHooks::WatchRewardedVideo({Source, Source, "coins", CoinsFor(kind), commands});
        if (!watched) co_return;
    } else {
        co_await EnqueueTogether(std::move(commands));
    }
    Stats::Count(StatsAction::shop_claim_free_coins, {{StatsProp::type, kind == FreeCoinsState::Free ? "free" : "rv"}});
    if (node) Render(Item());
    co_await SingleRewardCelebrationDialog::Display(game::KnownETs::Coins, CoinsFor(kind), {}, true);
}

} // namespace client
