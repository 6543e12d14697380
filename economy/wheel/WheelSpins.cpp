#include "economy/wheel/WheelSpins.h"

#include "ads/videos/Interstitial.h"
#include "app/GameState.h"
#include "economy/wheel/ShopPrizeWheel.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/Payment.h"

namespace client {

using game::FeatureHooks;
using platform::DetachedTask, platform::Task;

Task<std::optional<WheelSpin>> DrawPrize(int wheelEtid, game::WheelPrize forced, game::WheelPrize avoided) {
    const game::LivePlayer& player = *GameState::Player;
    const float multiplier = game::GetPrizeWheelMultiplier(player);
    const auto drawn = co_await Enqueue(game::CreateSpinPrizeWheelCommand(wheelEtid, forced, avoided, multiplier));
    for (const auto& event : drawn.model_events())
        if (event.has_prize_wheel_reward_granted()) co_return event.prize_wheel_reward_granted();
    co_return std::nullopt;
}

bool HasAdForWheel() { return FeatureHooks::IsRewardedVideoAvailable() || FeatureHooks::IsInterstitialReady(); }

DetachedTask<bool> PayForWheel(WheelPayment payment, std::string source, std::vector<game::PlayerCommand> commands) {
    switch (payment) {
    case WheelPayment::Free: co_await EnqueueTogether(std::move(commands)); co_return true;
    case WheelPayment::Video:
        if (!FeatureHooks::IsRewardedVideoAvailable() && FeatureHooks::IsInterstitialReady())
            co_return co_await ShowInterstitialAd(source, source, std::move(commands));
        co_return bool(co_await FeatureHooks::WatchRewardedVideo({source, source, source, 1, std::move(commands)}));
    case WheelPayment::Coins:
        co_return bool(
            co_await Pay(OfferForCoins([] { return ResourcePrice{WheelPrice}; }, source, std::move(commands))));
    }
    co_return false;
}

DetachedTask<std::optional<WheelSpin>> SpinWheel(int wheelEtid, WheelPayment payment, std::string source,
                                                 std::vector<game::PlayerCommand> extraCommands) {
    auto spin = co_await DrawPrize(wheelEtid);
    if (!spin) co_return std::nullopt;
    extraCommands.push_back(game::CreateRewardGrantsCommand({PrizeOf(*spin)}, game::GrantContextType::Roulette));
    if (!co_await PayForWheel(payment, std::move(source), std::move(extraCommands))) co_return std::nullopt;
    co_return spin;
}

namespace {

/// Whether this is the shop's wheel. Its prize is stored in a field of the player's record, not in flags.
bool IsShopWheel(int wheelEtid) { return wheelEtid == game::KnownETs::FeatureShopPrizeWheel; }
/// Returns the name of the flag that stores one part of the prize, for wheels other than the shop's.
std::string FlagOf(int wheelEtid, std::string_view part) { return fmt::format("wheel_{}_prize_{}", wheelEtid, part); }

/// Returns the commands that store the prize. Without a prize, they remove the stored one.
std::vector<game::PlayerCommand> CreateStorePrizeCommands(int wheelEtid, const std::optional<game::Grant>& prize) {
    if (IsShopWheel(wheelEtid))
        return {prize ? game::CreateSetShopPrizeWheelGrantCommand(*prize)
                      : game::CreateMarkShopPrizeWheelClaimedCommand()};
    const game::Grant storedPrize = prize.value_or(game::Grant());
    return {game::CreateSetFlagCommand(FlagOf(wheelEtid, "type"), storedPrize.grant_type()),
            game::CreateSetFlagCommand(FlagOf(wheelEtid, "subject"), storedPrize.grant_subject_id()),
            game::CreateSetFlagCommand(FlagOf(wheelEtid, "amount"), storedPrize.grant_amount()),
            game::CreateSetFlagCommand(FlagOf(wheelEtid, "seconds"), storedPrize.expiring_seconds())};
}

} // namespace

std::optional<game::Grant> FindStoredPrize(int wheelEtid) {
    const game::Player& record = GameState::Player->record;
    if (IsShopWheel(wheelEtid))
        return record.has_shop_prize_wheel_grant() ? std::optional(record.shop_prize_wheel_grant()) : std::nullopt;
    const auto readPart = [&](const char* part) {
        return game::GetFlag(*GameState::Player, FlagOf(wheelEtid, part), 0);
    };
    if (readPart("amount") == 0) return std::nullopt;
    return game::MakeGrant(game::GrantType(readPart("type")), readPart("subject"), readPart("amount"),
                           readPart("seconds"));
}

DetachedTask<std::optional<WheelSpin>> SpinForStoredPrize(int wheelEtid, WheelPayment payment, std::string source,
                                                          game::WheelPrize forced,
                                                          std::vector<game::PlayerCommand> extraCommands) {
    game::WheelPrize avoided;
    if (const auto storedPrize = FindStoredPrize(wheelEtid))
        avoided = {storedPrize->grant_subject_id(), storedPrize->grant_amount()};
    auto spin = co_await DrawPrize(wheelEtid, forced, avoided);
    if (!spin) co_return std::nullopt;
    std::ranges::move(CreateStorePrizeCommands(wheelEtid, PrizeOf(*spin)), std::back_inserter(extraCommands));
    if (!co_await PayForWheel(payment, std::move(source), std::move(extraCommands))) co_return std::nullopt;
    co_return spin;
}

DetachedTask<std::optional<game::Grant>> CollectStoredPrize(int wheelEtid, WheelPayment payment, std::string source,
                                                            game::GrantContextType reason,
                                                            std::vector<game::PlayerCommand> extraCommands) {
    const auto prize = FindStoredPrize(wheelEtid);
    if (!prize || payment == WheelPayment::Free) co_return std::nullopt;
    extraCommands.push_back(game::CreateRewardGrantsCommand({*prize}, reason));
    std::ranges::move(CreateStorePrizeCommands(wheelEtid, {}), std::back_inserter(extraCommands));
    if (!co_await PayForWheel(payment, std::move(source), std::move(extraCommands))) co_return std::nullopt;
    co_return prize;
}

game::PlayerCommand CreateUseOwnedSpinCommand(int wheelEtid) {
    return game::CreateRewardGrantsCommand({game::MakeGrant(game::PrizeWheelSpinGrant, wheelEtid, -1)},
                                           game::GrantContextType::Roulette);
}

int CountOwnedSpins(int wheelEtid) {
    const auto& owned = GameState::Player->record.prize_wheel_owned_spins_by_etid();
    const auto found = owned.find(wheelEtid);
    return found == owned.end() ? 0 : int(found->second);
}

DetachedTask<std::vector<game::Grant>> UseOwnedSpins() {
    std::vector<game::Grant> won;
    const int wheel = FindOwnedSpin();
    while (wheel && CountOwnedSpins(wheel) > 0) {
        const auto spin =
            co_await SpinWheel(wheel, WheelPayment::Free, "prize_wheel", {CreateUseOwnedSpinCommand(wheel)});
        if (!spin) break;
        won.push_back(PrizeOf(*spin));
    }
    co_return won;
}

int FindOwnedSpin() {
    if (!GameState::Player) return 0;
    for (const auto& [etid, spins] : GameState::Player->record.prize_wheel_owned_spins_by_etid())
        if (spins > 0 && ET::Find<game::PrizeWheelComponent>(etid)) return etid;
    return 0;
}

} // namespace client
