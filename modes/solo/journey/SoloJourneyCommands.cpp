#include "modes/solo/journey/SoloJourneyCommands.h"

#include "modes/solo/rules/SoloCommands.h"
#include "state/Commands.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/ReplacedRuns.h"

namespace game {

namespace {

constexpr auto journeyBackupKey = "solo_journey";

SoloJourneyLocalState NewJourney(std::int64_t eventId) {
    SoloJourneyLocalState journey;
    journey.set_event_id(eventId);
    journey.set_config_index(-1);
    return journey;
}

/// Makes journey `eventId` the current one in the player's record, and returns its state there.
SoloJourneyLocalState& SwitchToJourney(CommandScope& scope, std::int64_t eventId) {
    SoloJourneyLocalState fresh = NewJourney(eventId);
    *fresh.mutable_create_at() = ToTimestamp(scope.now);
    auto& journey = *scope.player.record.mutable_solo_journey_state();
    ChangeRun(scope.player.record, journeyBackupKey, journey, std::move(fresh), scope.now);
    return journey;
}

} // namespace

const SoloJourneyLocalState& SoloJourneyOf(const Player& player, std::int64_t eventId) {
    static const auto notBegun = NewJourney(0);
    const auto& journey = player.solo_journey_state();
    return player.has_solo_journey_state() && journey.event_id() == eventId ? journey : notBegun;
}

bool CanResumeSoloJourney(const Player& player, std::int64_t eventId) {
    SoloJourneyLocalState replacedJourney;
    return player.solo_journey_state().event_id() != eventId &&
           FindReplacedRun(player, journeyBackupKey, eventId, replacedJourney);
}

PlayerCommand CreateResumeSoloJourneyCommand(std::int64_t eventId) {
    return CreateSoloJourneySetConfigIndexCommand(eventId, -1);
}
PlayerCommand CreateSoloJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex) {
    SoloJourneySetConfigIndexCommand payload;
    payload.set_event_id(eventId);
    payload.set_config_index(configIndex);
    return Command(std::move(payload));
}
PlayerCommand CreateSoloJourneyGamePlayCommand(std::int64_t eventId, std::string difficulty, SoloBoard board) {
    SoloJourneyGamePlayCommand payload;
    payload.set_event_id(eventId);
    payload.set_difficulty(std::move(difficulty));
    *payload.mutable_game_state() = std::move(board);
    return Command(std::move(payload));
}
PlayerCommand CreateClaimSoloJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& grants) {
    ClaimSoloJourneyRewardsCommand payload;
    payload.set_event_id(eventId);
    payload.mutable_grants()->Add(grants.begin(), grants.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SoloJourneySetConfigIndexCommand& command, CommandScope& scope) {
    auto& journey = SwitchToJourney(scope, command.event_id());
    if (command.config_index() >= 0) journey.set_config_index(command.config_index());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const SoloJourneyGamePlayCommand& command, CommandScope& scope) {
    auto& solo = *scope.player.record.mutable_solo_game_state();
    if (!command.has_game_state()) {
        solo.clear_solo_game_last_used_powerups();
        return OkResult();
    }
    auto& board = *SwitchToJourney(scope, command.event_id()).mutable_game_state();
    board = command.game_state();
    board.set_type(SoloBoard::SoloJourney);
    board.set_difficulty(command.difficulty());
    BeginSoloBoard(solo, board);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ClaimSoloJourneyRewardsCommand& command, CommandScope& scope) {
    auto& journey = *scope.player.record.mutable_solo_journey_state();
    const bool isFinished = journey.event_id() == command.event_id() && journey.progress() > 0 &&
                            !journey.has_game_state() && !journey.rewards_claimed();
    ClaimSoloJourneyRewardsResult result;
    if (!isFinished) return OkResult(std::move(result));
    journey.set_rewards_claimed(true);
    auto grantResult =
        ProcessGrants(scope.player, command.grants(), scope.now, scope.CreateContext(GrantContextType::SoloJourney));
    result.mutable_grants()->Add(grantResult.AllGrants.begin(), grantResult.AllGrants.end());
    return OkResult(std::move(result));
}

void AddSoloJourneyCommands(CommandTable& commands) {
    commands.Add<ClaimSoloJourneyRewardsCommand>();
    commands.Add<SoloJourneyGamePlayCommand>();
    commands.Add<SoloJourneySetConfigIndexCommand>();
    MarkAutomatic<SoloJourneySetConfigIndexCommand>();
}

} // namespace game
