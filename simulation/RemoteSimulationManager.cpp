#include "simulation/RemoteSimulationManager.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/Panic.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/EntityTemplateManager.h"
#include "content/ManifestManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/PlayerLifecycle.h"

namespace client {

using game::PlayerCommand;
using game::PlayerCommandBatch;
using game::PlayerCommandBatchResult;
using game::PlayerCommandResult;
using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr int MaxAttempts = 4;
constexpr auto RetryDelay = 250ms;

PlayerCommand CreateInitialHandshakeCommand() {
    game::InitialHandshakeCommand payload;
    *payload.mutable_application_start_time() = game::ToTimestamp(GameState::ApplicationStartTime);
    payload.set_time_zone_offset_seconds(int(UtcOffset(platform::UtcClock::now()).count()));
    return game::Command(std::move(payload));
}

} // namespace

Task<SimulationInitializationResult> RemoteSimulationManager::Init(std::int64_t, std::string,
                                                                   std::shared_ptr<SaveStateManager>) {
    stamps.emplace();
    promises.clear();
    player.reset();
    PlayerCommandResult response = co_await EnqueueCommand(CreateInitialHandshakeCommand());
    SimulationInitializationResult result;
    if (!response.initial_handshake_result().has_player_state()) {
        logger.Error("Failed to initialize account properly");
        result.ErrorMessage = response.error_message();
        co_return result;
    }
    player = std::make_shared<game::LivePlayer>(
        templates, std::move(*response.mutable_initial_handshake_result()->mutable_player_state()));
    game::InitPlayer(*player);
    logger.Info("Completed initialization - active player is {} _ {}", player->record.login_count(),
                player->record.id());
    result.Successful = true;
    result.PlayerState = player;
    co_return result;
}

Task<PlayerCommandResult> RemoteSimulationManager::EnqueueCommand(PlayerCommand command) {
    auto task = AddToQueue(std::move(command));
    if (!isExecuting) WrapErrors(ProcessQueue());
    return task;
}

Task<std::vector<PlayerCommandResult>> RemoteSimulationManager::EnqueueCommands(std::vector<PlayerCommand> batch) {
    CommandTasks tasks;
    for (PlayerCommand& command : batch) tasks.push_back(AddToQueue(std::move(command)));
    if (!isExecuting) WrapErrors(ProcessQueue());
    return WaitForAll(std::move(tasks));
}

Task<PlayerCommandResult> RemoteSimulationManager::AddToQueue(PlayerCommand command) {
    CommandPromise promise;
    const bool needsPlayer = commands->SavePolicyOf(command) != game::SavePolicy::UrgentAndServerOnly;
    if (isPanicked || !stamps || (needsPlayer && !player)) {
        promise.Resolve(game::ErrorResult("The game does not take commands now"));
        return promise.Wait();
    }
    stamps->Stamp(command, GameTime::Now());
    promises.emplace(command.header().command_id(), promise);
    queue.push_back(std::move(command));
    return promise.Wait();
}

Task<void> RemoteSimulationManager::ProcessQueue() {
    isExecuting = true;
    std::string problem;
    try {
        while (!queue.empty() && !isPanicked) {
            const PlayerCommandBatch batch = CreateBatch();
            RunLocally(batch);
            PlayerCommandBatchResult result = co_await PostBatch(batch.SerializeAsString());
            for (int attempts = 1; !result.all_successful() && attempts < MaxAttempts; ++attempts) {
                logger.Warn("Failed to process batch, trying again in 250ms");
                co_await platform::Wait(RetryDelay);
                result = co_await PostBatch(batch.SerializeAsString());
            }
            if (!result.all_successful()) {
                logger.Error("Batch failed after multiple attempts, giving up");
                Panic("Failed to process command");
                break;
            }
            ResolveResults(result);
        }
    } catch (const std::exception& error) {
        logger.Error("Caught exception processing queue {}", error.what());
        Panic(fmt::format("Queue processing error {}", error.what()));
    }
    isExecuting = false;
}

PlayerCommandBatch RemoteSimulationManager::CreateBatch() {
    PlayerCommandBatch batch;
    auto& header = *batch.mutable_header();
    const auto& environment = *Environment::Current;
    if (environment.AppVersion) *header.mutable_app_version() = *environment.AppVersion;
    if (const auto& manifest = ServiceLocator::Manifest; manifest && manifest->LoadedVersion())
        *header.mutable_manifest_version() = *manifest->LoadedVersion();
    if (const auto& content = ServiceLocator::GlobalEntityTemplateManager; content && content->LoadedVersion())
        *header.mutable_data_version() = *content->LoadedVersion();
    *header.mutable_created_on() = game::ToTimestamp(GameTime::Now());
    header.set_platform(environment.Platform);
    header.set_batch_id(client::NewGuid());
    header.set_session_token(server.gameSessionToken);
    header.set_account_session_token(server.userSessionToken);
    for (PlayerCommand& command : std::exchange(queue, {})) *batch.add_commands() = std::move(command);
    return batch;
}

void RemoteSimulationManager::RunLocally(const PlayerCommandBatch& batch) {
    std::vector<PlayerCommandResult> results;
    for (const PlayerCommand& command : batch.commands()) {
        if (commands->SavePolicyOf(command) == game::SavePolicy::UrgentAndServerOnly) continue;
        player->commandTime = game::ToTime(batch.header().created_on());
        const auto& result = results.emplace_back(game::RunCommand(*commands, *player, command));
        if (!result.successful()) {
            Panic(result.error_message());
            break;
        }
        logger.Info("Succesfully processed command {}", game::CaseName(command));
    }
    if (player) game::DeliverEvents(*player, results);
}

/// Sends a batch of commands to the server. Returns an unsuccessful result if the server cannot be reached or its
/// response is invalid.
Task<PlayerCommandBatchResult> RemoteSimulationManager::PostBatch(std::string batch) {
    const auto response = co_await ServiceLocator::Requests->PostBytes(server.address + "/Command", std::move(batch),
                                                                       {.cacheBust = true, .retry = true});
    PlayerCommandBatchResult result;
    if (response.Success && !result.ParseFromString(response.Bytes)) {
        logger.Error("Failed to parse batch response from server, {} bytes", response.Bytes.size());
        result.Clear();
    }
    co_return result;
}

void RemoteSimulationManager::ResolveResults(const PlayerCommandBatchResult& result) {
    const std::vector<PlayerCommandResult> results(result.results().begin(), result.results().end());
    if (player) game::DeliverEvents(*player, results);
    for (const PlayerCommandResult& commandResult : results)
        if (auto promise = promises.extract(commandResult.for_command().command_id()))
            promise.mapped().Resolve(commandResult);
}

void RemoteSimulationManager::Panic(const std::string& reason) {
    if (!std::exchange(isPanicked, true)) client::Panic({.message = reason});
}

void RemoteSimulationManager::Suspend() { logger.Info("Application is pausing or quitting"); }

void RemoteSimulationManager::SetPersistenceEnabled(bool enabled) {
    persistenceEnabled = enabled;
    throw std::logic_error("Suspending persistence isn't supported on this yet");
}

} // namespace client
