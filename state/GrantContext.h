#pragma once

#include "analytics/Stats.h"

namespace game {

using client::StatsProps;

// clang-format off
// The numbers are stored in saved commands, so they must not change.
#define GRANT_CONTEXT_TYPES(X) \
    X(Unknown, 0) X(Admin, 1) X(LootTable, 2) X(SingleTimeReward, 3) X(FTUE, 4) X(ResourceConversion, 5) \
    X(MiniMatch, 6) X(IAP, 7) X(Subscription, 9) X(Shop, 10) X(PromoCode, 11) X(W2E, 12) X(AdLadder, 13) \
    X(SocialRequest, 14) X(SocialResponse, 15) X(Event, 16) X(MOTD, 17) X(Xpromo, 18) X(League, 19) \
    X(Achievements, 20) X(LevelUp, 21) X(LevelSyncing, 22) X(LeagueBooster, 23) X(RegeneratingResource, 24) \
    X(Task, 25) X(Decoration, 26) X(Freecash, 27) X(DailyBonusRvLadderFree, 28) X(DailyBonusRvLadder, 29) \
    X(daily_gift, 30) X(DailyPuzzle, 31) X(DailyBonus, 32) X(BonusWord, 33) X(MainWord, 34) \
    X(ClaimStageReward, 35) X(CompleteLevel, 36) X(RevealLetterCommand, 37) X(RedeemCoin, 38) X(PointsChest, 39) \
    X(Reward, 40) X(InviteFriend, 41) X(FacebookConnectReward, 42) X(MatchCompleteReward, 43) \
    X(KeepStreakPayment, 44) X(DepositTableStakes, 45) X(DeductPowerup, 46) X(DeductPowerupSolo, 47) \
    X(GiveResourceCommand, 48) X(WinStakesMatch, 49) X(RvBeforeTurn, 50) X(Roulette, 51) X(InfiniteRoulette, 52) \
    X(CollectionsInfiniteRoulette, 53) X(PlayerMissions, 54) X(DuelJourney, 55) \
    X(SeasonalAchievementContinue, 56) X(SeasonalLeaderboardReward, 57) X(SoloMetaReward, 58) \
    X(SoloKeepStreak, 59) X(LowCoinsRV, 60) X(IDFAConnectReward, 61) X(CosmeticTile, 62) X(CosmeticAvatar, 63) \
    X(CosmeticEmoji, 64) X(CollectionShopRv, 65) X(SoloJourney, 66) X(PickPrize, 67) X(TravelWorldShopRv, 68) \
    X(TravelWorldUnlockSquare, 69) X(TravelWorldLocationComplete, 70) X(WordlyBuyGuess, 71) \
    X(WordlyDailyWin, 72) X(ThemedDailyMatch, 73) X(DailyLoginCalendar, 74) X(survivor_entry, 75) \
    X(survivor_end_reward, 76) X(survivor_leaderboard_reward, 77) X(CollectionGacha, 78) X(WordlyKeepStreak, 79) \
    X(RewardPass, 80) X(ShopTileFreeGem, 81) X(ShopTilePurchase, 82) X(WelcomeBackPack, 83) \
    X(ProgressiveIAP, 84) X(RaceMode, 85) X(VaravHint, 86) X(VaravKeepStreak, 87) X(VaravReward, 88) \
    X(WordJumbleRound, 89) X(WordJumbleHint, 90) X(WordJumbleReveal, 91) X(WordJumblePuzzle, 92) \
    X(x2Roulette, 93) X(ProgressionQuest, 94) X(VipAdInterstitialRV, 95) X(ResourceRequirement, 96) \
    X(ExpiredResource, 97) X(GrantResourceCommand, 98) X(ApplyCoinSpray, 99) X(ScratchCardClaim, 100) \
    X(PendingReward, 101)
// clang-format on

enum class GrantContextType : int {
#define X(name, number) name = number,
    GRANT_CONTEXT_TYPES(X)
#undef X
};

/// The reason for a grant, with properties for analytics. Copies share `additionalStatsProps`, so a change in one copy
/// affects all.
struct GrantContext {
    GrantContextType grantContextType;
    std::shared_ptr<StatsProps> additionalStatsProps;

    GrantContext(GrantContextType type, StatsProps properties = {})
        : grantContextType(type), additionalStatsProps(std::make_shared<StatsProps>(std::move(properties))) {}

    /// Returns the name of `grantContextType` for analytics; its number if it has no name.
    std::string GetStatString() const;
};

} // namespace game
