#pragma once

#include "simulation/CommandRunner.h"
#include "simulation/PlayerSaves.h"
#include "state/ISimulationManager.h"

namespace client {

/// Runs every command on the device, and saves the player.
class LocalSimulationManager final : public ISimulationManager {
public:
    LocalSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                           std::shared_ptr<const game::IEntityTemplateProvider> templates, SaveSettings saveSettings);

    platform::Task<SimulationInitializationResult> Init(std::int64_t gameAccountId, std::string applicationVersion,
                                                        std::shared_ptr<SaveStateManager> cloud) override;
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override;
    platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> commands) override;
    /// Saves the player if a save is due: ten seconds after the last one, or at once after commands that change a
    /// resource or are not `SavePolicy::Deferred`.
    void Update() override;
    platform::Task<bool> Reset() override;
    void Panic(const std::string& reason) override;
    void Suspend() override;
    void OnResume() override;
    bool IsUploading() const override { return saves && saves->IsSavingRemotely(); }
    platform::Task<bool> WhenSaved() override;
    bool ForceSave() override;
    /// Whether this device has a save of that player.
    bool HasSaveOf(std::int64_t owner) const;
    /// Stores a gain for another player of this device, who gets it when playing here again. Returns whether it is on
    /// the disk.
    bool StoreGainFor(std::int64_t owner, game::PlayerCommand gain);
    /// Called after a stored gain has been applied to the player.
    std::function<void(const game::PlayerCommandResult&)> OnStoredGainApplied;
    bool PersistenceEnabled() const override { return persistenceEnabled; }
    void SetPersistenceEnabled(bool enabled) override { persistenceEnabled = enabled; }

private:
    using CommandPromise = platform::Promise<game::PlayerCommandResult>;
    struct QueuedCommand {
        game::PlayerCommand command;
        CommandPromise promise;
    };
    struct PendingResult {
        game::PlayerCommandResult result;
        CommandPromise promise;
        bool isUrgent;
    };

    platform::Task<game::PlayerCommandResult> Add(game::PlayerCommand command);
    void ProcessQueue();
    void DeliverResults();
    platform::Task<void> DeliverResultsOnceSaved(std::vector<PendingResult> urgent);
    std::string GetQueueString() const;
    void ProcessBatch(std::vector<QueuedCommand> batch);
    /// Runs the commands of gains that an abandoned save has and this one lacks.
    void ReplayGains(const game::Player& abandoned);
    /// Whether there is anything unsaved that may be saved now.
    bool HasToSave() const { return player && isDirty && persistenceEnabled && !isExecuting && !hasPartialBatch; }
    /// Saves once for all commands of this frame.
    void SaveAtEndOfFrame();
    /// Saves on another thread. Changes made meanwhile need another save.
    void BeginSave();
    void SaveNow();
    void RecordSave();
    void OnSaveFailed(const std::string& error);
    std::expected<void, std::string> StartNewPlayer();

    std::shared_ptr<const game::CommandTable> commands;
    std::shared_ptr<const game::IEntityTemplateProvider> templates;
    SaveSettings saveSettings;

    std::int64_t playerId = 0;
    std::shared_ptr<game::LivePlayer> player;
    std::shared_ptr<PlayerSaves> saves;
    std::optional<game::CommandStamps> stamps; // set by Init
    std::vector<QueuedCommand> queue;
    std::vector<PendingResult> pendingResults; // results to return once the queue is empty

    bool hasLoadedPendingGains = false; // whether the gains of abandoned saves were loaded
    bool isPanicked = false, isExecuting = false, persistenceEnabled = true;
    bool hasPartialBatch = false; // a batch failed after some of its commands: never save that state
    bool isDirty = true, forceSave = false, saveSoon = false;
    std::optional<platform::Seconds> lastSave; // real time, like lastChange
    /// The real time of the last change while the player was active. Reset when the player has been idle for a while.
    /// The save is then uploaded, since the player may switch to another device.
    std::optional<platform::Seconds> lastChange;
};

} // namespace client
