#pragma once

#include "simulation/CommandRunner.h"
#include "simulation/PlayerSaves.h"
#include "state/ISimulationManager.h"

namespace client {

/// Executes every command on the device, and saves the player's record on the device and in the cloud.
class LocalSimulationManager final : public ISimulationManager {
public:
    LocalSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                           std::shared_ptr<const game::IEntityTemplateProvider> templates, SaveSettings saveSettings);

    platform::Task<SimulationInitializationResult> Init(std::int64_t gameAccountId, std::string applicationVersion,
                                                        std::shared_ptr<SaveStateManager> cloud) override;
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override;
    platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> commands) override;
    void Update() override;
    platform::Task<bool> Reset() override;
    void Panic(const std::string& reason) override;
    void Suspend() override;
    void OnResume() override;
    bool IsUploading() const override { return saves && saves->IsSavingRemotely(); }
    platform::Task<bool> WhenSaved() override;
    bool ForceSave() override;
    bool HasSaveOf(std::int64_t owner) const;
    /// Stores a gain for another player of this device. The game grants it when it next loads that player's save.
    bool StoreGainFor(std::int64_t owner, game::PlayerCommand gain);
    /// Called for each stored gain that the player has now received, unless the player was notified of it before.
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

    platform::Task<game::PlayerCommandResult> AddToQueue(game::PlayerCommand command);
    void ProcessQueue();
    void DeliverResults();
    platform::Task<void> DeliverResultsOnceSaved(std::vector<PendingResult> urgent);
    std::string GetQueueString() const;
    void ProcessBatch(std::vector<QueuedCommand> batch);
    /// Finds purchases and other gains that only the abandoned save contains, and grants them in the current save.
    void ReplayGains(const game::Player& abandoned);
    /// Whether there are unsaved changes that may be saved now.
    bool HasToSave() const { return player && isDirty && persistenceEnabled && !isExecuting && !hasPartialBatch; }
    /// Saves at the end of the frame, so that all commands of the frame need only one save.
    void SaveAtEndOfFrame();
    /// Saves on a background thread. Changes made meanwhile need another save. Also uploads the save if the last upload
    /// was long enough ago.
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
    std::optional<game::CommandStamps> stamps; // fills the headers of commands; created by Init
    std::vector<QueuedCommand> queue;
    /// Results that the callers have not received yet. The result of an urgent command is returned once the player is
    /// saved, any other result as soon as the queue is empty.
    std::vector<PendingResult> pendingResults;

    /// Whether this run has already looked for purchases and other gains of abandoned saves.
    bool hasLoadedPendingGains = false;
    bool isPanicked = false, isExecuting = false, persistenceEnabled = true;
    /// Whether a batch failed after some of its commands had run. The record is then inconsistent and must not be
    /// saved.
    bool hasPartialBatch = false;
    bool isDirty = true, forceSave = false, saveSoon = false;
    std::optional<platform::Seconds> lastSave; // real time of the last save
    /// Start of the delay before the next upload, in real time; none if no upload is due. Each action of the player and
    /// each urgent command restarts the delay.
    std::optional<platform::Seconds> idleSince;
};

} // namespace client
