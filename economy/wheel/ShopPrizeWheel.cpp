#include "economy/wheel/ShopPrizeWheel.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/wheel/GameFinishedPrizeWheelDialog.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "economy/wheel/ShopPrizeWheelDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"

using namespace std::chrono_literals;

namespace game {

namespace {
constexpr auto FreeSpinCooldown = 12h;
}

Time NextFreeWheelSpin(const Player& player, Time now) {
    if (!player.has_last_rolled_shop_wheel_grant_time()) return now;
    const Time next = ToTime(player.last_rolled_shop_wheel_grant_time()) + FreeSpinCooldown;
    return next > now + 2 * FreeSpinCooldown ? now : next; // ignores a timestamp far ahead, set by a wrong clock
}

PlayerCommand CreateMarkShopPrizeWheelSpinCommand(bool firstSpin) {
    MarkShopPrizeWheelSpinCommand payload;
    payload.set_first_spin(firstSpin);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkShopPrizeWheelSpinCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    if (command.first_spin()) {
        *player.mutable_last_rolled_shop_wheel_grant_time() = ToTimestamp(scope.now);
        player.set_shop_prize_wheel_spins(0);
    }
    player.set_shop_prize_wheel_spins(player.shop_prize_wheel_spins() + 1);
    return OkResult();
}

PlayerCommand CreateSetShopPrizeWheelGrantCommand(const Grant& grant) {
    SetShopPrizeWheelGrantCommand payload;
    *payload.mutable_grant() = grant;
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SetShopPrizeWheelGrantCommand& command, CommandScope& scope) {
    *scope.player.record.mutable_shop_prize_wheel_grant() = command.grant();
    return OkResult();
}

PlayerCommand CreateMarkShopPrizeWheelClaimedCommand() { return Command(MarkShopPrizeWheelClaimedCommand()); }

PlayerCommandResult ExecuteCommand(const MarkShopPrizeWheelClaimedCommand&, CommandScope& scope) {
    scope.player.record.clear_shop_prize_wheel_grant();
    return OkResult();
}

void AddShopPrizeWheelCommands(CommandTable& commands) {
    commands.Add<MarkShopPrizeWheelSpinCommand>();
    commands.Add<SetShopPrizeWheelGrantCommand>();
    commands.Add<MarkShopPrizeWheelClaimedCommand>();
}

} // namespace game

namespace client {

using platform::DetachedTask;

namespace {

constexpr const char* ShopWheelName = "infinite_roulette";
constexpr int ShopWheel = game::KnownETs::FeatureShopPrizeWheel;

/// Whether the player has opened the wheel in the last 3 hours.
bool HasSeenWheelRecently() {
    const auto lastSeen = game::TryGetTimerDateTime(*GameState::Player, ShopWheelName);
    return lastSeen && !game::IsOver(*lastSeen + 3h, 3h, GameTime::Now());
}

bool ShouldShowVideoWheel() {
    using game::FeatureHooks;
    if (!Feature::IsUnlocked(game::KnownETs::FeaturePrizeWheel)) return false;
    if (FeatureHooks::IsHighCpmVideoAvailable()) return true;
    const game::Player& player = GameState::Player->record;
    const bool isNonWatcher = GetExperimentVariant(ExperimentNames::HighCpmNonWatchers) > 0 &&
                              player.turns_completed() > 49 && player.player_history().rvs_seen() < 2;
    return FeatureHooks::IsRewardedVideoAvailable() &&
           (GetExperimentVariant(ExperimentNames::NonHighCpmRoulette) > 0 || isNonWatcher);
}

} // namespace

bool ShopPrizeWheelManager::IsUnlocked() { return Feature::IsUnlocked(ShopWheel); }

bool ShopPrizeWheelManager::IsFreeSpinReady() {
    const auto now = GameTime::Now();
    return game::NextFreeWheelSpin(GameState::Player->record, now) <= now;
}

std::optional<game::Grant> ShopPrizeWheelManager::StoredPrize() { return FindStoredPrize(ShopWheel); }

DetachedTask<std::optional<WheelSpin>> ShopPrizeWheelManager::Spin(WheelPayment payment) {
    const ReentrancyGuard guard(isBusy);
    const bool isFree = payment == WheelPayment::Free;
    if (!guard || isFree != IsFreeSpinReady()) co_return std::nullopt;
    // Every tenth spin wins fifty coins, if that prize is on the wheel. The last free spin counts as the first.
    const int spinNumber = isFree ? 1 : GameState::Player->record.shop_prize_wheel_spins() + 1;
    const game::WheelPrize forced =
        spinNumber % 10 == 0 ? game::WheelPrize{game::KnownETs::Coins, 50} : game::WheelPrize{};
    co_return co_await SpinForStoredPrize(ShopWheel, payment, ShopWheelName, forced,
                                          {game::CreateMarkShopPrizeWheelSpinCommand(isFree)});
}

DetachedTask<std::optional<game::Grant>> ShopPrizeWheelManager::Claim(WheelPayment payment) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return std::nullopt;
    co_return co_await CollectStoredPrize(ShopWheel, payment, ShopWheelName, game::GrantContextType::InfiniteRoulette);
}

void ShopPrizeWheelManager::ScheduleLocalNotification(const ScheduleReminder& schedule) const {
    if (!IsUnlocked()) return;
    const game::Player& player = GameState::Player->record;
    const platform::Time now = GameTime::Now();
    platform::Time at = game::NextFreeWheelSpin(player, now);
    if (at <= now) {
        const auto lastSpin =
            game::ToTime(player.has_last_rolled_shop_wheel_grant_time() ? player.last_rolled_shop_wheel_grant_time()
                                                                        : player.install_date());
        if (now - lastSpin >= std::chrono::days(7)) return;
        at = now + game::FreeSpinCooldown;
    }
    schedule(at, Loc::alize(game::Notifications, "prize_wheel_title"),
             Loc::alize(game::Notifications, "prize_wheel_body"));
}

void RegisterPrizeWheels(Features& features) {
    game::AddPrizeWheelCommands(*features.commands);
    game::AddShopPrizeWheelCommands(*features.commands);
    features.Manager(ServiceLocator::ShopPrizeWheel);
    LocalNotifManager::Get().Add({.StatsId = "infinite_prize_wheel",
                                  .StatsAdditional = "new",
                                  .Schedule =
                                      [](const ScheduleReminder& schedule) {
                                          if (ServiceLocator::ShopPrizeWheel)
                                              ServiceLocator::ShopPrizeWheel->ScheduleLocalNotification(schedule);
                                      },
                                  .Feature = ShopWheel});
    HomeEntries::Get().AddDestination(
        ShopWheel, [](const std::string& source) { WrapErrors(ShopPrizeWheelDialog::DisplayShopPrizeWheel(source)); });
    HomeEntries::Get().AddBadge(HomeBadge::Coins, [] {
        return ShopPrizeWheelManager::IsUnlocked() && ShopPrizeWheelManager::IsFreeSpinReady();
    });
    PlannedPrompts::Get().Add(game::KnownETs::FeatureShopPrizeWheel,
                              {.isAvailable =
                                   [](auto&) {
                                       return ShopPrizeWheelManager::IsUnlocked() &&
                                              ShopPrizeWheelManager::IsFreeSpinReady() && !HasSeenWheelRecently() &&
                                              (game::FeatureHooks::IsRewardedVideoAvailable() ||
                                               game::FeatureHooks::IsInterstitialReady());
                                   },
                               .show = [] { return ShopPrizeWheelDialog::DisplayShopPrizeWheel("automatic"); }});
    PlannedPrompts::Get().Add(
        game::KnownETs::FeaturePrizeWheel,
        {.isAvailable = [](auto&) { return ShouldShowVideoWheel(); }, .show = &PrizeWheelDialog::DisplayForHighCpm});
    for (const char* look :
         {"UI/Dialogs/PrizeWheelDialog", "UI/Dialogs/PrizeWheelDialogWinter", "UI/Dialogs/PrizeWheelDialogHalloween"})
        features.Layout<PrizeWheelDialog>(look);
    features.Widget<PrizeWheel>();
    features.Layout<PrizeWheelItemUI>("UI/Wheel/PrizeWheelItem");
    features.Layout<GameFinishedPrizeWheelDialog>("UI/Dialogs/GameFinishedPrizeWheelDialog");
    features.Layout<ShopPrizeWheelDialog>("UI/Dialogs/ShopPrizeWheelDialog");
    features.Layout<ShopPrizeWheelUI>("UI/Shop/ShopItems/PrizeWheel");
}

} // namespace client
