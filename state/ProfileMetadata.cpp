#include "state/ProfileMetadata.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Levels.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"
#include "state/Resources.h"

namespace game {

boost::json::object GenerateMetadata(LivePlayer& player, Time now) {
    const Player& record = player.record;
    const CosmeticState& cosmetics = record.cosmetic_state();
    boost::json::object tiers;
    for (const auto& [achievement, tier] : FeatureHooks::AchievementTiers()) tiers[std::to_string(achievement)] = tier;

    boost::json::object bosses;
    for (const auto& [boss, times] : record.duel_journey_boss_counts())
        if (times > 0) bosses[boss] = times;

    return {{"ProgressionScore", PlayerLevel(player)},
            {"Coins", GetCoins(player, now)},
            {"CustomCountry", record.custom_country()},
            {"HideCountry", record.hide_country()},
            {"LevelsCompleted", record.player_history().total_levels_completed()},
            {"WordsSubmitted", record.player_history().total_words_found()},
            {"ELO", record.my_elo()},
            {"InstallDate", std::int64_t(ToUnixTime(ToTime(record.install_date())))},
            {"MatchStats", GetMatchStatsMetadata(player)},
            {"PlayerLevel", PlayerLevel(player)},
            {"CosmeticTileId", cosmetics.tile_style_etid()},
            {"CosmeticAvatarId", cosmetics.avatar_state().avatar_etid()},
            {"CosmeticFrameId", FeatureHooks::UsingCosmeticFrameEtid()},
            {"CosmeticNameId", FeatureHooks::UsingCosmeticNameEtid()},
            {"AchievementTiers", std::move(tiers)},
            {"DuelJourneyBossCounts", std::move(bosses)},
            {"DailyAchievementCount",
             GetCounterValue(player, std::to_string(KnownETs::AchievementGroupDaily) + "_completed")}};
}

bool CanSetCustomProfilePicture(const Player& player) {
    if (!client::Feature::IsUnlocked(KnownETs::FeatureCustomProfilePic)) return false;
    if (CheckFlag(player, Flag_CustomProfilePicUnlocked)) return true;
    return FeatureHooks::IsConnectedToSocialNetwork();
}

void KeepCustomPictureUnlocked(const Player& player) {
    if (CheckFlag(player, Flag_CustomProfilePicUnlocked) || !CanSetCustomProfilePicture(player)) return;
    platform::WrapErrors(client::EnqueueTogether({CreateSetFlagCommand(Flag_CustomProfilePicUnlocked, 1),
                                                  CreateSetFlagCommand(Flag_CustomProfilePicUnlockedFB, 1)}));
}

} // namespace game
