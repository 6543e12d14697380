#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

class SaveStateManager;

/// The result of loading the player's record at start-up.
struct SimulationInitializationResult {
    bool Successful = false;
    std::shared_ptr<game::LivePlayer> PlayerState;
    bool UpgradeRequired = false; // the record was saved by a newer version of the game, so the player has to update
    bool DidCreateNewPlayer = false;
    std::string ErrorMessage;
};

/// Executes the commands that change the player's record, and saves the record. Commands run in batches. Each batch
/// starts when the previous one is complete.
class ISimulationManager : public platform::Object {
public:
    virtual platform::Task<SimulationInitializationResult>
    Init(std::int64_t gameAccountId, std::string applicationVersion, std::shared_ptr<SaveStateManager> saves) = 0;
    /// Executes a command, and completes when its batch has run. For urgent commands (see SavePolicy), completes only
    /// when the change is also saved. Returns an error result before Init has completed, after Panic, and while the
    /// game restarts.
    virtual platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) = 0;
    /// Executes several commands in one batch that is saved as a whole: after a crash, either all of them are saved or
    /// none.
    virtual platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> commands) = 0;
    /// Called every frame.
    virtual void Update() {}
    /// Deletes the player's progress and starts a new record. The caller has to restart the game.
    virtual platform::Task<bool> Reset() = 0;
    virtual void Panic(const std::string& reason) = 0;
    /// Saves all changes. Called when the app pauses, quits or restarts.
    virtual void Suspend() = 0;
    /// Checks whether the account has been used on another device meanwhile. Called when the app resumes, and when the
    /// player returns to the home screen.
    virtual void OnResume() {}
    /// Whether a save is being uploaded.
    virtual bool IsUploading() const { return false; }
    /// Waits until all changes made before this call are on the disk. Returns false if saving failed.
    virtual platform::Task<bool> WhenSaved() { co_return ForceSave(); }
    /// Saves immediately and blocks until the save is complete, which takes longer than a frame. Use it only when the
    /// game ends or pauses. Returns whether all changes are on the disk.
    virtual bool ForceSave() = 0;
    virtual bool PersistenceEnabled() const = 0;
    virtual void SetPersistenceEnabled(bool enabled) = 0;

protected:
    using CommandTasks = std::vector<platform::Task<game::PlayerCommandResult>>;
    static platform::Task<std::vector<game::PlayerCommandResult>> WaitForAll(CommandTasks tasks);
};

/// Executes a command of the current player: `co_await Enqueue(game::CreateSetFlagCommand("seen_intro", 1));`
platform::Task<game::PlayerCommandResult> Enqueue(game::PlayerCommand command);
/// Executes commands that must be saved together, such as the payment of a price and the delivery of what was bought.
platform::Task<std::vector<game::PlayerCommandResult>> EnqueueTogether(std::vector<game::PlayerCommand> commands);
/// Waits until all changes so far are on the disk. Call it before reporting to the service, the store or a partner that
/// the player has claimed, received or paid something. Report it only if the result is true: a change that is not saved
/// is lost in a crash.
platform::Task<bool> WhenSaved();

} // namespace client
