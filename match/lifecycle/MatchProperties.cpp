#include "match/lifecycle/MatchProperties.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/OpponentName.h"
#include "match/stakes/GameStakesManager.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

std::string ModeOf(const Match& match) {
    std::string mode = match.ModeStatString();
    const bool isHard =
        mode == "duel_journey" && GameState::Player && GameState::Player->record.duel_journey_local_state().hard_mode();
    return isHard ? mode + "_hard" : mode;
}

std::string OpponentKindOf(const Match& match) {
    if (match.IsPractice) return "practice";
    const auto& social = ServiceLocator::Social;
    if (social && social->IsFriend(match.OpponentId())) return match.IsBotMatch ? "friend_bot" : "friend_human";
    return match.IsBotMatch ? "bot" : "random";
}

std::string Disposition(const Match& match) {
    return match.WasCancelled() ? "canceled"
           : match.TimedOut     ? "timed_out"
           : match.Conceded     ? "conceded"
           : match.IsComplete() ? "completed"
                                : "incomplete";
}

} // namespace

StatsProps GetMatchProperties(const Match& match) {
    StatsProps properties{{StatsProp::game_mode, ModeOf(match)},
                          {StatsProp::level_id, match.Level},
                          {StatsProp::difficulty, boost::to_lower_copy(match.Difficulty)},
                          {StatsProp::opponent, OpponentKindOf(match)},
                          {StatsProp::game_id, match.UniqueId},
                          {StatsProp::match_source, match.Source},
                          {StatsProp::status, match.Status},
                          {StatsProp::disposition, Disposition(match)}};
    if (const int difficulty = GameState::Player ? game::FindBotDifficulty(*GameState::Player, match) : 0)
        properties[StatsProp::bot_difficulty] = GameState::Player->Templates().GetEntityTemplateName(difficulty);
    const auto& stakes = ServiceLocator::GameStakes;
    if (const auto* table =
            match.IsStakesMatch() && stakes ? stakes->GetTableByStakesLevel(match.StakesAmount) : nullptr) {
        properties[StatsProp::table_entity_template] =
            GameState::Player->Templates().GetEntityTemplateName(table->entity_template_id());
        properties[StatsProp::table_localized_name] = GameStakesManager::GetTableName(*table);
    }
    return properties;
}

void AddScores(StatsProps& properties, const Match& match, int mine, int theirs) {
    properties[StatsProp::score] = mine;
    properties[StatsProp::opponent_score] = theirs;
    if (match.IsComplete())
        properties[StatsProp::result] = std::string(mine > theirs ? "won" : mine == theirs ? "drew" : "lost");
    if (GameState::Player) properties[StatsProp::elo] = std::int64_t(GameState::Player->record.my_elo());
    if (PlayerProfile profile; const PlayerProfile* opponent = FindOpponentProfile(match)) {
        profile = *opponent;
        profile.ParseIfNecessary();
        if (profile.HasValidStats) properties[StatsProp::opponent_elo] = profile.ELOScore;
    }
}

void LogMatchCompletion() {
    if (!GameState::Player || !ServiceLocator::Adjust) return;
    AdjustManager& adjust = *ServiceLocator::Adjust;
    if (!game::HasCompletedTutorial(*GameState::Player)) {
        adjust.LogEventOnce("greatplay_early_ltv");
        return;
    }
    constexpr auto flag = "matches_completed";
    const int completedBefore = game::GetFlag(*GameState::Player, flag, -1);
    if (completedBefore == 1) adjust.LogEventOnce("greatplay_early_ltv_02");
    if (completedBefore == 2) LogMilestoneOnce(StatsAction::completed_3_boards);
    if (completedBefore == 3) adjust.LogEventOnce("greatplay_early_ltv_03");
    WrapErrors(Enqueue(game::CreateIncrementFlagCommand(*GameState::Player, flag)));
}

} // namespace client
