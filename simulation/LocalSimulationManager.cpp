#include "simulation/LocalSimulationManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/net/ServiceClient.h"
#include "app/Panic.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/ViewEventBus.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "simulation/LastAction.h"
#include "simulation/SaveFiles.h"
#include "state/PlayerActions.h"
#include "state/PlayerLifecycle.h"
#include "state/TrustedGains.h"

namespace client {

using game::PlayerCommand;
using game::PlayerCommandResult;
using platform::Seconds;
using platform::Task;

namespace {

/// Maximum number of consecutive batches of commands. If there are more, the commands probably trigger each other
/// endlessly.
constexpr int MaxChainedDepth = 10;
constexpr Seconds SaveInterval{10}, UploadInterval{300}, IdleTimeout{30};

bool HasElapsed(const std::optional<Seconds>& last, Seconds interval) {
    return !last || platform::MainLoop::Get().RealTime() - *last >= interval;
}

/// Disables analytics as long as this object exists.
struct AnalyticsPause {
    AnalyticsPause() = default;
    AnalyticsPause(const AnalyticsPause&) = delete;
    ~AnalyticsPause() { ServiceLocator::Analytics = pausedAnalytics; }
    const std::shared_ptr<AnalyticsManager> pausedAnalytics = std::exchange(ServiceLocator::Analytics, nullptr);
};

int UtcOffsetSeconds() { return int(platform::UtcOffset(platform::UtcClock::now()).count()); }

/// Runs a step of the initialisation. If it throws, logs `failure` and throws the exception again.
template <class Step> auto Try(const char* failure, Step step) {
    try {
        return step();
    } catch (const std::exception& error) {
        logger.Error("{}{}", failure, error.what());
        throw;
    }
}
} // namespace

LocalSimulationManager::LocalSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                                               std::shared_ptr<const game::IEntityTemplateProvider> templates,
                                               SaveSettings saveSettings)
    : commands(std::move(commands)), templates(std::move(templates)), saveSettings(std::move(saveSettings)) {}

Task<SimulationInitializationResult> LocalSimulationManager::Init(std::int64_t gameAccountId,
                                                                  std::string applicationVersion,
                                                                  std::shared_ptr<SaveStateManager> cloud) {
    playerId = gameAccountId;
    player.reset();
    stamps.emplace();
    saves = Try("Local sim failed to init - Crypt Util - ", [&] {
        return std::make_shared<PlayerSaves>(saveSettings, gameAccountId, std::move(applicationVersion),
                                             std::move(cloud));
    });

    LoadedPlayer loaded = co_await saves->Load();
    SimulationInitializationResult result{.UpgradeRequired = loaded.upgradeRequired, .ErrorMessage = loaded.error};
    if (loaded.upgradeRequired || !loaded.error.empty()) co_return result;

    if (loaded.player) {
        player = std::make_shared<game::LivePlayer>(templates, std::move(*loaded.player));
        player->record.set_utc_offset_seconds(UtcOffsetSeconds());
        Try("Local sim failed to init - deserializing player state- ", [&] { game::InitPlayer(*player); });
        logger.Info("Successfully loaded player {}", playerId);
        BeginSave(); // saves the changes of InitPlayer, on a background thread
        // Later steps of the start-up change the record without setting `isDirty`.
        isDirty = true;
    } else {
        const auto started =
            Try("Local sim failed to init - creating new player state- ", [&] { return StartNewPlayer(); });
        if (!started) {
            logger.Error("Failed to save back new player state: {}", started.error());
            result.ErrorMessage = "Failed to save back new player state: " + started.error();
            co_return result;
        }
        result.DidCreateNewPlayer = true;
        lastSave = platform::MainLoop::Get().RealTime();
        WrapErrors(saves->SaveRemotely());
    }
    result.Successful = true;
    result.PlayerState = player;
    co_return result;
}

std::expected<void, std::string> LocalSimulationManager::StartNewPlayer() {
    player = std::make_shared<game::LivePlayer>(templates, game::CreatePlayer(saveSettings.gameTime(), playerId));
    player->record.set_utc_offset_seconds(UtcOffsetSeconds());
    game::InitPlayer(*player);
    const auto saved = saves->SaveLocally(player->record);
    if (!saved) return saved;
    logger.Info("Created a new player a new player id {}", playerId);
    return saves->SavePointer();
}

Task<PlayerCommandResult> LocalSimulationManager::EnqueueCommand(PlayerCommand command) {
    game::CommandEnqueuedViewEvent enqueued;
    enqueued.set_command_name(game::CaseName(command));
    auto task = AddToQueue(std::move(command));
    ProcessQueue();
    RaiseViewEvent(std::move(enqueued));
    return task;
}

Task<std::vector<PlayerCommandResult>> LocalSimulationManager::EnqueueCommands(std::vector<PlayerCommand> batch) {
    std::vector<game::CommandEnqueuedViewEvent> enqueued(batch.size());
    CommandTasks tasks;
    for (std::size_t i = 0; i < batch.size(); ++i) {
        enqueued[i].set_command_name(game::CaseName(batch[i]));
        tasks.push_back(AddToQueue(std::move(batch[i])));
    }
    ProcessQueue();
    for (auto& event : enqueued) RaiseViewEvent(std::move(event));
    return WaitForAll(std::move(tasks));
}

Task<PlayerCommandResult> LocalSimulationManager::AddToQueue(PlayerCommand command) {
    CommandPromise promise;
    // Commands need a loaded player, and are not accepted after an error or during a restart.
    if (isPanicked || !player || GameState::IsRestarting) {
        if (!isPanicked && !player) logger.Error("Enqueuing a command before the simulation manager has been inited");
        promise.Resolve(game::ErrorResult("The game does not take commands now"));
        return promise.Wait();
    }
    if (ServiceLocator::Time) ServiceLocator::Time->Update();
    stamps->Stamp(command, saveSettings.gameTime());
    queue.push_back({std::move(command), promise});
    return promise.Wait();
}

void LocalSimulationManager::ProcessQueue() {
    if (isExecuting) return; // a batch is running: new commands are executed in the next batch
    for (int depth = 0; !queue.empty() && !isPanicked; ++depth) {
        if (depth > MaxChainedDepth) {
            logger.Error("Simulation Manager reached a chained event depth of {} and gave up processing updates - this "
                         "indicates that you have an infinite command loop. Queue: {}",
                         MaxChainedDepth, GetQueueString());
            break;
        }
        isExecuting = true;
        try {
            ProcessBatch(std::exchange(queue, {}));
        } catch (const std::exception& error) {
            logger.Error("Caught exception processing queue {}", error.what());
            Panic(fmt::format("Queue processing error {}", error.what()));
            return; // returns without saving, since the player's record may be inconsistent
        }
        isExecuting = false;
    }
    if (forceSave) SaveNow();
    if (saveSoon) SaveAtEndOfFrame();
    DeliverResults();
}

void LocalSimulationManager::SaveAtEndOfFrame() {
    platform::MainLoop::Get().AtEndOfFrame([self = platform::Ref(*this)] {
        if (self) self->Update();
    });
}

void LocalSimulationManager::DeliverResults() {
    std::vector<PendingResult> urgent;
    for (PendingResult& pending : std::exchange(pendingResults, {}))
        if (pending.isUrgent && persistenceEnabled)
            urgent.push_back(std::move(pending));
        else
            pending.promise.Resolve(std::move(pending.result));
    if (!urgent.empty()) WrapErrors(DeliverResultsOnceSaved(std::move(urgent)));
}

Task<void> LocalSimulationManager::DeliverResultsOnceSaved(std::vector<PendingResult> urgent) {
    const bool isSaved = co_await WhenSaved();
    if (isSaved) WrapErrors(saves->SaveRemotely());
    for (PendingResult& pending : urgent) {
        if (!isSaved && pending.result.successful()) {
            pending.result.set_successful(false);
            pending.result.set_error_message("The player could not be saved");
        }
        pending.promise.Resolve(std::move(pending.result));
    }
}

std::string LocalSimulationManager::GetQueueString() const {
    std::string types;
    for (const QueuedCommand& queued : queue)
        types += game::CurrentCase(queued.command)->message_type()->full_name() + ", ";
    return "[" + types + "]";
}

void LocalSimulationManager::ProcessBatch(std::vector<QueuedCommand> batch) {
    std::vector<PlayerCommandResult> results;
    player->commandTime = saveSettings.gameTime();
    for (const auto& [command, promise] : batch) {
        const std::string name = game::CaseName(command);
        const auto& result = results.emplace_back(game::RunCommand(*commands, *player, command));
        if (!result.successful()) {
            logger.Error("PlayerCommand command failed - {} - {}", name, result.error_message());
            Stats::Count(StatsAction::command_failed,
                         {{StatsProp::command_type, "PlayerCommand"},
                          {StatsProp::command_name, game::CurrentCase(command)->message_type()->name()},
                          {StatsProp::message, result.error_message()}});
            Panic(result.error_message());
            hasPartialBatch = results.size() > 1;
            forceSave = true; // saves once more, since Update saves nothing after an error
            break;            // skips the remaining commands; their callers get no result
        }
        logger.Info("Succesfully processed command {}", name);
        game::RecordGain(player->record, command);
        const game::SavePolicy savePolicy = commands->SavePolicyOf(command);
        const bool isPlaying = saveSettings.isPlaying && saveSettings.isPlaying();
        const bool isAction = isPlaying && game::IsPlayerAction(command, savePolicy);
        if (isAction) game::RecordAction(player->record, command);
        // Update uploads the save some time after `idleSince`. The player's actions and urgent commands restart this
        // wait. While the player is active, any other command starts it if it is not running yet.
        const bool isUrgent = savePolicy >= game::SavePolicy::Urgent;
        if (isAction || isUrgent || (isPlaying && !idleSince)) idleSince = platform::MainLoop::Get().RealTime();
        const bool hasChangedResource = std::ranges::any_of(
            result.model_events(), [](const game::ModelEvent& event) { return event.has_resource_changed(); });
        if (savePolicy != game::SavePolicy::Deferred || hasChangedResource) saveSoon = true;
        if (isUrgent) logger.Info("{} was urgent, so we are forcing an immediate save", name);
    }
    isDirty = true;
    game::DeliverEvents(*player, results);
    for (std::size_t i = 0; i < results.size(); ++i)
        pendingResults.push_back({std::move(results[i]), batch[i].promise,
                                  commands->SavePolicyOf(batch[i].command) >= game::SavePolicy::Urgent});
}

void LocalSimulationManager::Update() {
    if (isPanicked) return;
    // Waits until the service is reachable, because some pending gains refer to its events.
    if (!hasLoadedPendingGains && GameState::LoadComplete && UnreachableHost().empty() && saves) {
        hasLoadedPendingGains = true;
        if (const auto pendingGains = saves->LoadPendingGains()) ReplayGains(*pendingGains);
    }
    if (idleSince && HasElapsed(idleSince, IdleTimeout) &&
        HasElapsed(saves->LastRemoteSave(), saves->UploadCooldown())) {
        idleSince.reset();
        if (saves->UploadedVersion() < player->record.save_version()) WrapErrors(saves->SaveRemotely());
    }
    if (!HasToSave() || !(saveSoon || HasElapsed(lastSave, SaveInterval))) return;
    if (!saves->IsWriting()) BeginSave(); // if a save is still being written, the next one begins when it is complete
}

void LocalSimulationManager::BeginSave() {
    saves->SaveLocallySoon(player->record, [self = platform::Ref(*this)](const auto& written) {
        if (self) written ? self->Update() : self->OnSaveFailed(written.error());
    });
    RecordSave();
    if (HasElapsed(saves->LastRemoteSave(), UploadInterval) && !saves->IsSavingRemotely())
        WrapErrors(saves->SaveRemotely());
}

void LocalSimulationManager::SaveNow() {
    // While a batch of commands is running, ProcessQueue saves after the batch.
    forceSave = isExecuting;
    if (!HasToSave()) return;
    if (const auto saved = saves->SaveLocally(player->record); !saved) return OnSaveFailed(saved.error());
    RecordSave();
    WrapErrors(saves->SaveRemotely());
}

void LocalSimulationManager::RecordSave() {
    isDirty = saveSoon = false;
    lastSave = platform::MainLoop::Get().RealTime();
    logger.Info("Saved back player blob at version {}", player->record.save_version());
}

void LocalSimulationManager::OnSaveFailed(const std::string& error) {
    logger.Error("Caught error saving blob to disk {}", error);
    Panic("Save failure " + error);
}

Task<bool> LocalSimulationManager::Reset() {
    if (saves && StartNewPlayer()) WrapErrors(saves->SaveRemotely());
    co_return true;
}

void LocalSimulationManager::Panic(const std::string& reason) {
    if (!std::exchange(isPanicked, true)) client::Panic({.message = reason});
}

void LocalSimulationManager::ReplayGains(const game::Player& abandoned) {
    std::vector<PlayerCommandResult> results, gainsToNotify;
    // Disables analytics, since these gains were reported when the player first received them.
    std::optional<AnalyticsPause> analyticsPause(std::in_place);
    for (PlayerCommand& command : game::FindMissingGains(*player, abandoned)) {
        if (!commands->HasRule(game::CurrentCase(command)->number())) continue;
        const auto name = game::CaseName(command);
        const bool needsNotification = !game::HasBeenNotified(command);
        stamps->Stamp(command,
                      command.has_header() ? game::ToTime(command.header().created_on()) : saveSettings.gameTime());
        auto result = game::RunCommand(*commands, *player, command);
        logger.Info("Replayed {} from another save of the player - {}", name, result.error_message());
        if (!result.successful()) continue; // a failed command has not changed anything
        game::RecordGain(player->record, command);
        if (needsNotification) gainsToNotify.push_back(result);
        results.push_back(std::move(result));
    }
    analyticsPause.reset();
    isDirty |= !results.empty();
    game::DeliverEvents(*player, results);
    if (ForceSave()) saves->DeletePendingGains();
    if (OnStoredGainApplied) std::ranges::for_each(gainsToNotify, OnStoredGainApplied);
}

bool LocalSimulationManager::HasSaveOf(std::int64_t owner) const {
    return SaveFiles::HasSaveOf(saveSettings.folder, owner);
}

bool LocalSimulationManager::StoreGainFor(std::int64_t owner, PlayerCommand gain) {
    game::Player recipient;
    recipient.set_id(owner);
    stamps->Stamp(gain, saveSettings.gameTime());
    game::RecordGain(recipient, gain, false);
    return std::make_shared<PlayerSaves>(saveSettings, owner, "", nullptr)->StorePendingGains(recipient).has_value();
}

void LocalSimulationManager::Suspend() {
    logger.Info("Application is pausing or quitting, forcing save back {}", isDirty);
    if (isDirty) {
        ForceSave();
    } else if (saves) {
        saves->FinishWriting(); // waits for the disk, since the system may kill a paused app at any time
        if (!saves->IsUploaded()) WrapErrors(saves->SaveRemotely());
    }
}

void LocalSimulationManager::OnResume() {
    if (saves) WrapErrors(saves->CheckSession());
}

Task<bool> LocalSimulationManager::WhenSaved() {
    if (!player) co_return false;
    const int targetVersion = player->record.save_version() + (isDirty ? 1 : 0);
    while (player->record.save_version() < targetVersion) {
        if (isPanicked || !persistenceEnabled) co_return false;
        if (isExecuting)
            co_await platform::EndOfFrame();
        else if (saves->IsWriting())
            co_await saves->WhenWritten();
        else
            BeginSave();
    }
    co_return co_await saves->WhenWritten();
}

bool LocalSimulationManager::ForceSave() {
    if (isPanicked || !saves) return false;
    isDirty = true; // set because the record may also have been changed without a command
    SaveNow();
    return saves->FinishWriting() && !isDirty;
}

} // namespace client
