#include "social/teams/HelpRewards.h"

#include "app/Environment.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "app/util/HashUtils.h"
#include "platform/core/Log.h"
#include "services/social/Outbox.h"
#include "services/social/SocialManager.h"
#include "state/GrantLists.h"
#include "state/ISimulationManager.h"
#include "state/TrustedGains.h"
#include "ui/Features.h"

namespace game {

namespace {

constexpr int maxStoredRewardKeys = 500;

std::string GetRewardKey(const std::string& requestId, std::int64_t other) {
    return fmt::format("{}-{}", requestId, other);
}

template <class Payload> std::string GetGainName(const Payload& command) {
    return "help " + GetRewardKey(command.request_id(), command.player_id());
}

template <class Payload>
PlayerCommand CreateHelpCommand(std::string requestId, std::string payload, std::int64_t other, std::string signature) {
    Payload command;
    command.set_request_id(std::move(requestId));
    command.set_player_id(other);
    command.set_payload(std::move(payload));
    command.set_signature(std::move(signature));
    return Command(std::move(command));
}

/// Checks the service's signature, then gives the reward for helping or for being helped. `owner` is the player who
/// asked for help, and `clicker` the player who helped.
template <class Payload> PlayerCommandResult GrantHelpReward(const Payload& command, CommandScope& scope,
                                                             std::int64_t owner, std::int64_t clicker,
                                                             GrantContextType contextType) {
    const auto& environment = client::Environment::Current;
    const std::string salt = environment ? environment->XCodeBuildVersion() : "";
    const std::string expected =
        client::CreateMD5(fmt::format("{}-{}-{}-{}-{}", command.payload(), salt, command.request_id(), owner, clicker));
    if (!std::ranges::equal(command.signature(), expected,
                            [](char given, char digit) { return std::toupper((unsigned char)(given)) == digit; })) {
        logger.Error("The reward for request {} is not signed by the service", command.request_id());
        return OkResult();
    }
    if (HasReceivedHelpReward(scope.player, command.request_id(), command.player_id())) return OkResult();
    const auto grants = ParseGrantList(command.payload(), scope.player.Templates());
    // If this version of the game does not know the reward, does not record it as given, so that a later version can
    // still give it.
    if (!grants) return OkResult();
    auto& rewardKeys = *scope.player.record.mutable_recent_requests_clicked();
    *rewardKeys.Add() = GetRewardKey(command.request_id(), command.player_id());
    if (rewardKeys.size() > maxStoredRewardKeys) rewardKeys.erase(rewardKeys.begin());
    const GrantResult grantResult = ProcessGrants(scope.player, *grants, scope.now, scope.CreateContext(contextType));
    return OkResult(GrantResult{grantResult.Flattened()}.ToCommandResult());
}

} // namespace

bool HasReceivedHelpReward(const Player& player, const std::string& requestId, std::int64_t other) {
    return client::Contains(player.recent_requests_clicked(), GetRewardKey(requestId, other));
}
bool HasClaimedHelpReward(const Player& player, const std::string& requestId) {
    return std::ranges::any_of(player.recent_requests_clicked(),
                               [&](const std::string& key) { return key.starts_with(requestId + '-'); });
}

PlayerCommand CreateRecordRequestClickedCommand(std::string requestId, std::string clickerPayload,
                                                std::int64_t owningPlayer, std::string signature) {
    return CreateHelpCommand<RecordRequestClickedCommand>(std::move(requestId), std::move(clickerPayload), owningPlayer,
                                                          std::move(signature));
}
PlayerCommand CreateRecordRequestClaimedCommand(std::string requestId, std::string receiverPayload,
                                                std::int64_t clickedPlayer, std::string signature) {
    return CreateHelpCommand<RecordRequestClaimedCommand>(std::move(requestId), std::move(receiverPayload),
                                                          clickedPlayer, std::move(signature));
}

static PlayerCommandResult ExecuteCommand(const RecordRequestClickedCommand& command, CommandScope& scope) {
    return GrantHelpReward(command, scope, command.player_id(), scope.player.record.id(),
                           GrantContextType::SocialResponse);
}
static PlayerCommandResult ExecuteCommand(const RecordRequestClaimedCommand& command, CommandScope& scope) {
    return GrantHelpReward(command, scope, scope.player.record.id(), command.player_id(),
                           GrantContextType::SocialRequest);
}

} // namespace game

namespace client {

namespace {

using HelpGrants = std::optional<std::vector<game::Grant>>;

std::map<std::string, std::vector<game::Grant>> grantsByRequestName;

/// Grants the reward of a help request, and returns whether that succeeded. It is safe to call this again, because the
/// command grants each reward only once.
platform::Task<bool> GiveReward(OutboxRequest request, game::PlayerCommand command) {
    const auto result = co_await Enqueue(std::move(command));
    const auto& grants = result.generic_grants_command_result().grants();
    if (result.successful()) grantsByRequestName[request.Name].assign(grants.begin(), grants.end());
    co_return result.successful();
}

platform::DetachedTask<HelpGrants> SendHelpRequest(std::string subAction, json::object members) {
    const std::shared_ptr<Outbox> outbox = ServiceLocator::Social->RequestQueue;
    const std::string name = NewGuid();
    outbox->Add({"Team", std::move(subAction), std::move(members), 0, name});
    co_await outbox->SendPending();
    const auto receivedGrants = grantsByRequestName.extract(name);
    co_return receivedGrants ? HelpGrants(std::move(receivedGrants.mapped())) : std::nullopt;
}

} // namespace

platform::DetachedTask<HelpGrants> SendHelp(std::string requestId, std::int64_t owner, std::string gameData) {
    return SendHelpRequest(
        "ClickRequest",
        {{"RequestId", requestId}, {"OwningPlayerId", owner}, {"GameSpecificData", std::move(gameData)}});
}

platform::DetachedTask<HelpGrants> ClaimHelpReward(std::string requestId, std::int64_t helper) {
    return SendHelpRequest("ClaimRequest",
                           {{"RequestId", requestId}, {"ClickingPlayer", helper}, {"GameSpecificData", ""}});
}

bool IsHelpUnanswered(const std::string& requestId) {
    return std::ranges::any_of(
        ServiceLocator::Social->RequestQueue->PendingRequests(),
        [&](const OutboxRequest& request) { return SafeGetString(request.Members, "RequestId") == requestId; });
}

void RegisterHelpRewards(Features& features) {
    features.commands->Add<game::RecordRequestClickedCommand>(game::SavePolicy::Urgent);
    features.commands->Add<game::RecordRequestClaimedCommand>(game::SavePolicy::Urgent);
    // Registers the rewards as gains. If the player later continues another save, that save receives them too.
    game::RegisterGainName<game::RecordRequestClickedCommand>(&game::GetGainName);
    game::RegisterGainName<game::RecordRequestClaimedCommand>(&game::GetGainName);
    Outbox::ResponseHandlers["Team/ClickRequest"] = [](OutboxRequest request, ServiceResponse response) {
        return GiveReward(
            request, game::CreateRecordRequestClickedCommand(
                         SafeGetString(request.Members, "RequestId"), SafeGetString(response.Members, "ClickPayload"),
                         SafeGetLong(request.Members, "OwningPlayerId"), SafeGetString(response.Members, "Signature")));
    };
    Outbox::ResponseHandlers["Team/ClaimRequest"] = [](OutboxRequest request, ServiceResponse response) {
        return GiveReward(
            request, game::CreateRecordRequestClaimedCommand(
                         SafeGetString(request.Members, "RequestId"), SafeGetString(response.Members, "Payload"),
                         SafeGetLong(request.Members, "ClickingPlayer"), SafeGetString(response.Members, "Signature")));
    };
}

} // namespace client
