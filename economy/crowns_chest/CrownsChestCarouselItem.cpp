#include "economy/crowns_chest/CrownsChestCarouselItem.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/crowns_chest/CrownFlyUp.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "economy/daily_bonus/DailyBonusTurnsDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using game::CrownsChestState;

namespace {
constexpr platform::Seconds tickRate = 1s;
}

void CrownsChestCarouselItem::Describe(platform::Description& d) {
    using Card = CrownsChestCarouselItem;
    CarouselScrollerItem::Describe(d);
    d.Bind<&Card::CooldownState, &Card::InProgressState, &Card::CollectState, &Card::ProgressFill,
           &Card::TimeRemainingLabel, &Card::OnCollectClicked>();
    d.Optional<&Card::LockedState, &Card::VideoOffer, &Card::OnW2ECrownButtonClicked, &Card::Prizes, &Card::HowToFill,
               &Card::OnChestClicked>();
}

void CrownsChestCarouselItem::OnFirstFrame() {
    if (const auto player = GameState::Player) {
        const auto& tuning = game::Tuning(*player);
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Prizes, tuning.daily_chest_rewards());
        SafeSetText(HowToFill, game::General, "crowns_chest_how",
                    {{"crowns", std::to_string(tuning.crown_tuning().win())}});
    }
    Render();
}

void CrownsChestCarouselItem::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick > tickRate) Render();
}

void CrownsChestCarouselItem::Render() {
    lastTick = platform::MainLoop::Get().RealTime();
    const auto player = GameState::Player;
    if (!player) return;
    if (LockedState) LockedState->SetActive(!Feature::IsUnlocked(game::KnownETs::FeatureCrownsChest));

    SafeSetActive(VideoOffer, game::FeatureHooks::IsRewardedVideoAvailable());
    SafeSetState(VideoOffer, DailyTurnsButton::HasPrize() ? "quiet" : "loud");
    const platform::Time now = GameTime::Now();
    const CrownsChestState state = game::GetCrownsChestState(*player, now);
    SafeSetActive(CooldownState, state == CrownsChestState::CoolingDown);
    SafeSetActive(InProgressState, state == CrownsChestState::InProgress);
    SafeSetActive(CollectState, state == CrownsChestState::Collect);
    if (state == CrownsChestState::CoolingDown)
        SafeSetText(TimeRemainingLabel, FormatTimeLeft(game::CrownsChestTimeRemaining(*player, now), 2));
    else
        for (const auto& bar : ProgressFill)
            bar->Setup(std::min(player->record.daily_point_count(), game::CrownsChestCapacity),
                       game::CrownsChestCapacity);
}

void CrownsChestCarouselItem::OnChestClicked() {
    const auto player = GameState::Player;
    if (!player) return;
    if (game::GetCrownsChestState(*player, GameTime::Now()) == CrownsChestState::Collect) return OnCollectClicked();
    const auto& crowns = game::Tuning(*player).crown_tuning();
    WrapErrors(AlertDialog::Display(Loc::alize("crowns_chest_header"),
                                    Loc::alize(game::General, "crowns_chest_about",
                                               {{"needed", std::to_string(game::CrownsChestCapacity)},
                                                {"win", std::to_string(crowns.win())},
                                                {"draw", std::to_string(crowns.draw())},
                                                {"loss", std::to_string(crowns.loss())}}),
                                    Loc::alize("rules_ok")));
}

platform::DetachedTask<void> CrownsChestCarouselItem::BeginCollect() {
    // Ignores the second tap of a double tap. Its command would be rejected, and a rejected command stops the game.
    const auto player = GameState::Player;
    if (!player || player->record.daily_point_count() < game::CrownsChestCapacity) co_return;
    const auto result = co_await Enqueue(game::CreateTurnInDailyWinCommand());
    const auto& grants = result.daily_win().grants();
    if (grants.empty()) co_return;
    WrapErrors(ChestOpenedDialog::Display({grants.begin(), grants.end()}));
    WrapErrors(game::FeatureHooks::ScoreAchievements(game::ClaimReward, {{game::StringValue, "crowns_chest"}}));
}

platform::Task<bool> CrownsChestCarouselItem::BeginW2ECrown() {
    const ReentrancyGuard guard(isWatching);
    if (!guard) co_return false;
    if (!co_await game::FeatureHooks::WatchRewardedVideo(
            {"crowns", "lobby-crowns", "crowns", 1, {game::CreateClaimW2ECrownRewardCommand()}}))
        co_return false;
    PlayClip("RegionComplete");
    co_await CrownFlyUp::Play(0ms, true);
    co_return true;
}

} // namespace client
