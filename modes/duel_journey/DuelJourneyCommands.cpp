#include "modes/duel_journey/DuelJourneyCommands.h"

#include "app/ExperimentNames.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "match/rules/Match.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/Purchases.h"
#include "state/ReplacedRuns.h"

namespace game {

namespace {

const platform::Log journeyLog("game.DuelJourney");
constexpr auto journeyBackupKey = "duel_journey";

DuelJourneyLocalState NewJourney(const LivePlayer& player, std::int64_t eventId) {
    DuelJourneyLocalState journey;
    journey.set_event_id(eventId);
    journey.set_lives_total(DuelJourneyTuning(player, eventId).lives());
    journey.set_lives_left(journey.lives_total());
    journey.set_config_index(-1);
    return journey;
}

/// Makes journey `eventId` the current one in the player's record, and returns its state there.
DuelJourneyLocalState& SwitchToJourney(LivePlayer& player, std::int64_t eventId) {
    auto& journey = *player.record.mutable_duel_journey_local_state();
    ChangeRun(player.record, journeyBackupKey, journey, NewJourney(player, eventId), player.commandTime);
    if (journey.lives_total() == 0) journey.set_lives_total(DuelJourneyTuning(player, eventId).lives());
    return journey;
}

/// Like SwitchToJourney(), but returns null for a journey that the player has not begun.
DuelJourneyLocalState* SwitchToBegunJourney(LivePlayer& player, std::int64_t eventId) {
    DuelJourneyLocalState replacedJourney;
    const bool hasBegunJourney = player.record.duel_journey_local_state().event_id() == eventId ||
                                 FindReplacedRun(player.record, journeyBackupKey, eventId, replacedJourney);
    return hasBegunJourney ? &SwitchToJourney(player, eventId) : nullptr;
}

void RecordBossDefeat(LivePlayer& player, const DuelJourneyGoal& goal, bool isHard) {
    const int defeats = ++(*player.record.mutable_duel_journey_boss_counts())[DuelJourneyBossKey(goal.bossId, isHard)];
    if (defeats == 1) (*player.record.mutable_flags())[DuelJourneyBossBadge] = 1;
    DuelJourneyBossDefeatedModelEvent defeatEvent;
    defeatEvent.set_boss_id(goal.bossId);
    defeatEvent.set_boss_name(goal.bossName);
    defeatEvent.set_hard_mode(isHard);
    player.Raise(std::move(defeatEvent));
}

template <class Payload> PlayerCommand CreateEventCommand(std::int64_t eventId) {
    Payload payload;
    payload.set_event_id(eventId);
    return Command(std::move(payload));
}

} // namespace

const DuelJourneyLocalComponent& DuelJourneyTuning(const LivePlayer& player, std::int64_t eventId) {
    const bool isForNonPayers = GetExperimentVariant(player, client::ExperimentNames::DjNonPayer) != 0 &&
                                GetTotalLifetimeSpendCents(player.record) < 1;
    const int etid = eventId == client::firstJourneyId ? KnownETs::DuelJourneyFtueTuning
                     : isForNonPayers                  ? KnownETs::DuelJourneyNonPayerTuning
                                                       : KnownETs::DuelJourneyLocalTuning;
    const auto* tuning = FindComponent<DuelJourneyLocalComponent>(player, etid);
    return tuning ? *tuning : DuelJourneyLocalComponent::default_instance();
}

DuelJourneyLocalState DuelJourneyOf(const LivePlayer& player, std::int64_t eventId) {
    const Player& record = player.record;
    DuelJourneyLocalState journey = record.duel_journey_local_state();
    if (journey.event_id() != eventId && !FindReplacedRun(record, journeyBackupKey, eventId, journey))
        return NewJourney(player, eventId);
    if (journey.lives_total() == 0) journey.set_lives_total(DuelJourneyTuning(player, eventId).lives());
    return journey;
}

int MaxDuelJourneyLives(const DuelJourneyLocalState& journey) {
    return journey.hard_mode() ? 1 : journey.lives_total();
}

std::string DuelJourneyBossKey(const std::string& bossId, bool isHard) { return isHard ? bossId + "_hard" : bossId; }

PlayerCommand CreateResetDuelJourneyStateCommand(std::int64_t eventId) {
    return CreateEventCommand<ResetDuelJourneyStateCommand>(eventId);
}
PlayerCommand CreateDuelJourneyMatchFinishedCommand(std::int64_t eventId, bool playerWon, bool draw) {
    DuelJourneyMatchFinishedCommand payload;
    payload.set_event_id(eventId);
    payload.set_player_won(playerWon);
    payload.set_draw(draw);
    return Command(std::move(payload));
}
PlayerCommand CreateBeginDuelJourneyMatchCommand() { return Command(BeginDuelJourneyMatchCommand()); }
PlayerCommand CreateDuelJourneyReviveCommand(std::int64_t eventId) {
    return CreateEventCommand<DuelJourneyReviveCommand>(eventId);
}
PlayerCommand CreateClaimDuelJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& rewards) {
    ClaimDuelJourneyRewardsCommand payload;
    payload.set_event_id(eventId);
    payload.mutable_rewards()->Assign(rewards.begin(), rewards.end());
    return Command(std::move(payload));
}
PlayerCommand CreateActivateDuelJourneyFtueCommand() { return Command(ActivateDuelJourneyFtueCommand()); }
PlayerCommand CreateActivateDuelJourneyHardModeCommand(std::int64_t eventId) {
    return CreateEventCommand<ActivateDuelJourneyHardModeCommand>(eventId);
}
PlayerCommand CreateDiscoveredDuelJourneyBossCommand(std::string bossId) {
    DiscoveredDuelJourneyBossCommand payload;
    payload.set_boss_id(std::move(bossId));
    return Command(std::move(payload));
}
PlayerCommand CreateDuelJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex) {
    DuelJourneySetConfigIndexCommand payload;
    payload.set_event_id(eventId);
    payload.set_config_index(configIndex);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const ResetDuelJourneyStateCommand& command, CommandScope& scope) {
    journeyLog.Info("Executing ResetDuelsJourneyState command.");
    if (auto* journey = SwitchToBegunJourney(scope.player, command.event_id())) {
        journey->set_progress(0);
        journey->set_lives_left(MaxDuelJourneyLives(*journey));
    }
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const DuelJourneyMatchFinishedCommand& match, CommandScope& scope) {
    journeyLog.Info("Executing DuelsJourneyMatchFinished command.");
    const auto goal = FindDuelJourneyGoal(match.event_id());
    auto& journey = SwitchToJourney(scope.player, match.event_id());
    if (match.player_won() && (!goal || journey.progress() < goal->levels)) {
        journey.set_progress(journey.progress() + 1);
        journey.set_max_progress(std::max(journey.max_progress(), journey.progress()));
        if (goal && journey.progress() >= goal->levels && !journey.rewards_claimed())
            RecordBossDefeat(scope.player, *goal, journey.hard_mode());
    } else if (!match.player_won() && !match.draw()) {
        journey.set_lives_left(journey.lives_left() - 1);
    }
    auto& completedMatches = *scope.player.record.mutable_recent_matches_completed();
    const std::string id(DuelsJourneyMatchId);
    if (!client::Contains(completedMatches, id)) *completedMatches.Add() = id;
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const BeginDuelJourneyMatchCommand&, CommandScope& scope) {
    journeyLog.Info("Executing BeginDuelsJourneyMatch command.");
    auto& completedMatches = *scope.player.record.mutable_recent_matches_completed();
    completedMatches.erase(std::remove(completedMatches.begin(), completedMatches.end(), DuelsJourneyMatchId),
                           completedMatches.end());
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const DuelJourneyReviveCommand& command, CommandScope& scope) {
    journeyLog.Info("Executing DuelJourneyRevive command.");
    if (auto* journey = SwitchToBegunJourney(scope.player, command.event_id()))
        journey->set_lives_left(MaxDuelJourneyLives(*journey));
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const ClaimDuelJourneyRewardsCommand& command, CommandScope& scope) {
    journeyLog.Info("Executing ClaimDuelJourneyRewards command.");
    ClaimDuelJourneyRewardsResult result;
    auto* journey = SwitchToBegunJourney(scope.player, command.event_id());
    const auto goal = FindDuelJourneyGoal(command.event_id());
    const bool isFinished = journey && goal && goal->levels > 0 && journey->progress() >= goal->levels;
    if (!isFinished || journey->rewards_claimed()) return OkResult(std::move(result));
    journey->set_rewards_claimed(true);
    const auto grantResult =
        ProcessGrants(scope.player, command.rewards(), scope.now, scope.CreateContext(GrantContextType::DuelJourney));
    result.mutable_grants()->Assign(grantResult.AllGrants.begin(), grantResult.AllGrants.end());
    return OkResult(std::move(result));
}

static PlayerCommandResult ExecuteCommand(const ActivateDuelJourneyFtueCommand&, CommandScope& scope) {
    journeyLog.Info("Executing ActivateDuelJourneyFtue command.");
    SetTimer(scope.player, "duel_journey_ftue_activated", ToTimestamp(scope.now).seconds());
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const ActivateDuelJourneyHardModeCommand& command, CommandScope& scope) {
    journeyLog.Info("Executing ActivateDuelJourneyHardMode command.");
    auto* journey = SwitchToBegunJourney(scope.player, command.event_id());
    if (!journey || !journey->rewards_claimed() || journey->hard_mode()) return OkResult();
    journey->set_rewards_claimed(false);
    journey->set_hard_mode(true);
    journey->set_max_progress(0);
    journey->set_progress(0);
    journey->set_lives_left(1);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const DiscoveredDuelJourneyBossCommand& command, CommandScope& scope) {
    journeyLog.Info("Executing DiscoveredDuelJourneyBoss command.");
    scope.player.record.mutable_duel_journey_boss_counts()->insert({command.boss_id(), 0});
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const DuelJourneySetConfigIndexCommand& command, CommandScope& scope) {
    journeyLog.Info("Executing DuelJourneySetConfigIndex command.");
    SwitchToJourney(scope.player, command.event_id()).set_config_index(command.config_index());
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SetDJForceDisplayTimerCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    const auto now = ToTimestamp(scope.now);
    if (command.set_play_clicked()) *player.mutable_last_dj_play() = now;
    if (command.set_app_load()) *player.mutable_last_dj_load_redirect() = now;
    if (command.set_next_match()) *player.mutable_last_dj_nextmatch_redirect() = now;
    if (command.set_back_to_lobby()) *player.mutable_last_dj_back_to_lobby_direct() = now;
    return OkResult();
}

void AddDuelJourneyCommands(CommandTable& commands) {
    commands.Add<ActivateDuelJourneyFtueCommand>();
    commands.Add<ActivateDuelJourneyHardModeCommand>();
    MarkAutomatic<ActivateDuelJourneyHardModeCommand>();
    commands.Add<BeginDuelJourneyMatchCommand>();
    commands.Add<ClaimDuelJourneyRewardsCommand>();
    commands.Add<DiscoveredDuelJourneyBossCommand>();
    MarkAutomatic<DiscoveredDuelJourneyBossCommand>();
    commands.Add<DuelJourneyMatchFinishedCommand>();
    commands.Add<DuelJourneyReviveCommand>();
    commands.Add<DuelJourneySetConfigIndexCommand>();
    commands.Add<ResetDuelJourneyStateCommand>();
    commands.Add<SetDJForceDisplayTimerCommand>();
}

} // namespace game
