#include "social/teams/TeamRules.h"

#include "app/Environment.h"
#include "app/util/HashUtils.h"
#include "app/util/Lists.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/GrantLists.h"
#include "state/Requirements.h"
#include "state/Tuning.h"

namespace game {

namespace {

const platform::Log logger("game.TeamRules");
constexpr int keysKept = 500; // of half a year; the service tells of the last days only

std::string KeyOf(const std::string& requestId, std::int64_t otherPlayer) {
    return fmt::format("{}-{}", requestId, otherPlayer);
}

template <class Payload> PlayerCommand CommandFor(const HelpReward& reward) {
    Payload command;
    command.set_request_id(reward.requestId);
    command.set_player_id(reward.otherPlayer);
    command.set_payload(reward.payload);
    command.set_signature(reward.signature);
    return Command(std::move(command));
}

/// What cannot be granted gives nothing, and may come again.
template <class Payload> PlayerCommandResult Pay(const Payload& command, std::int64_t owner, std::int64_t clicker,
                                                 GrantContextType why, CommandScope& scope) {
    const std::string proof = client::CreateMD5(fmt::format("{}-{}-{}-{}-{}", command.payload(),
                                                            client::Environment::Current->XCodeBuildVersion(),
                                                            command.request_id(), owner, clicker));
    std::string signature = command.signature();
    std::ranges::transform(signature, signature.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    if (signature != proof) {
        logger.Error("The reward for a help has a wrong signature");
        return OkResult();
    }
    Player& record = scope.player.record;
    if (WasHelpPaid(record, command.request_id(), command.player_id())) return OkResult();
    const auto grants = ParseGrantList(command.payload(), scope.player.Templates());
    if (!grants) return OkResult();
    const GrantResult given = ProcessGrants(scope.player, *grants, scope.now, scope.Because(why));
    auto& keys = *record.mutable_recent_requests_clicked();
    *keys.Add() = KeyOf(command.request_id(), command.player_id());
    if (keys.size() > keysKept) keys.DeleteSubrange(0, keys.size() - keysKept);
    return OkResult(given.ToCommandResult());
}

} // namespace

const Requirement* TeamCreateCost(const LivePlayer& player) {
    const TeamTuning& tuning = Tuning(player).teams();
    return tuning.has_team_create_cost() ? &tuning.team_create_cost() : nullptr;
}

bool WasHelpPaid(const Player& player, const std::string& requestId, std::int64_t otherPlayer) {
    return client::Contains(player.recent_requests_clicked(), KeyOf(requestId, otherPlayer));
}

PlayerCommand CreateRecordRequestClickedCommand(const HelpReward& reward) {
    return CommandFor<RecordRequestClickedCommand>(reward);
}
PlayerCommand CreateRecordRequestClaimedCommand(const HelpReward& reward) {
    return CommandFor<RecordRequestClaimedCommand>(reward);
}
PlayerCommand CreateRecordTeamCreatedCommand() { return Command(RecordTeamCreatedCommand()); }

PlayerCommandResult ExecuteCommand(const RecordRequestClickedCommand& command, CommandScope& scope) {
    return Pay(command, command.player_id(), scope.player.record.id(), GrantContextType::SocialResponse, scope);
}
PlayerCommandResult ExecuteCommand(const RecordRequestClaimedCommand& command, CommandScope& scope) {
    return Pay(command, scope.player.record.id(), command.player_id(), GrantContextType::SocialRequest, scope);
}

/// The team is there already, so that a player who has spent the coins elsewhere keeps it.
PlayerCommandResult ExecuteCommand(const RecordTeamCreatedCommand&, CommandScope& scope) {
    const Requirement* cost = TeamCreateCost(scope.player);
    if (!cost) return OkResult();
    RequirementList costs;
    *costs.Add() = *cost;
    if (!AssessCosts(scope.player, costs, scope.now,
                     {{client::StatsProp::additional_source, std::string("CreateTeamCost")}}))
        logger.Error("A team was founded that its leader cannot pay");
    return OkResult();
}

void AddTeamCommands(CommandTable& commands) {
    commands.Add<RecordRequestClickedCommand>(CommandMark::Kept);
    commands.Add<RecordRequestClaimedCommand>(CommandMark::Kept);
    commands.Add<RecordTeamCreatedCommand>(CommandMark::Kept);
}

} // namespace game
