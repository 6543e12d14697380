#pragma once

#include "simulation/CommandRunner.h"
#include "simulation/PlayerSaves.h"
#include "state/ISimulationManager.h"

namespace client {

/// Runs every command on the device, against the one player in memory, and keeps him saved.
class LocalSimulationManager final : public ISimulationManager {
public:
    LocalSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                           std::shared_ptr<const game::IEntityTemplateProvider> templates, SaveSettings saveSettings);

    platform::Task<SimulationInitializationResult> Init(std::int64_t gameAccountId, std::string applicationVersion,
                                                        std::shared_ptr<SaveStateManager> cloud) override;
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override;
    platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> commands) override;
    /// Saves what only counts after ten seconds, and whatever else is due.
    void Update() override;
    platform::Task<bool> Reset() override;
    void Panic(const std::string& reason) override;
    void Suspend() override;
    void Return() override;
    bool IsSending() const override { return saves && saves->IsSavingRemotely(); }
    platform::Task<bool> WhenSaved() override;
    bool ForceSave() override;
    /// Whether he has played on this device.
    bool HasGameOf(std::int64_t owner) const;
    /// What somebody else has got who plays on this device as well: he has it when he plays again. Whether the disk has
    /// it.
    bool KeepFor(std::int64_t owner, game::PlayerCommand gain);
    /// Called once he has it.
    std::function<void(const game::PlayerCommandResult&)> OnKeptGiven;
    bool PersistenceEnabled() const override { return persistenceEnabled; }
    void SetPersistenceEnabled(bool enabled) override { persistenceEnabled = enabled; }

private:
    using CommandPromise = platform::Promise<game::PlayerCommandResult>;
    struct Waiting {
        game::PlayerCommand command;
        CommandPromise promise;
    };
    struct Answered {
        game::PlayerCommandResult result;
        CommandPromise promise;
        bool isUrgent;
    };

    platform::Task<game::PlayerCommandResult> Add(game::PlayerCommand command);
    void ProcessQueue();
    void Answer();
    platform::Task<void> AnswerOnceSaved(std::vector<Answered> urgent);
    std::string GetQueueString() const;
    void ProcessBatch(std::vector<Waiting> batch);
    /// Gives what cannot be earned again and came in a game that this one has replaced.
    void BringAlong(const game::Player& left);
    /// Whether there is anything unsaved that may be saved now.
    bool HasToSave() const { return player && isDirty && persistenceEnabled && !isExecuting && !isHalfDone; }
    /// Once for all that runs in this frame.
    void SaveAtEndOfFrame();
    /// On another thread: it takes its time, and so does the disk. What becomes due meanwhile follows it.
    void BeginSave();
    void SaveNow();
    void NoteSave();
    void OnSaveFailed(const std::string& error);
    std::expected<void, std::string> StartNewPlayer();

    std::shared_ptr<const game::CommandTable> commands;
    std::shared_ptr<const game::IEntityTemplateProvider> templates;
    SaveSettings saveSettings;

    std::int64_t playerId = 0;
    std::shared_ptr<game::LivePlayer> player;
    std::shared_ptr<PlayerSaves> saves;
    std::optional<game::CommandStamps> stamps; // from Init on
    std::vector<Waiting> queue;
    std::vector<Answered> answers; // told to who waits once the queue is empty

    bool isLookedFor = false; // what other games have left
    bool isPanicked = false, isExecuting = false, persistenceEnabled = true;
    bool isHalfDone = false; // a batch ended in its middle: such a player is never saved
    bool isDirty = true, forceSave = false, saveSoon = false;
    std::optional<platform::Seconds> lastSave; // real time, as the next
    /// When he did something, or something changed while he was there, until he has rested: he may go on with another
    /// device.
    std::optional<platform::Seconds> lastChange;
};

} // namespace client
