#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

class SaveStateManager;

/// The result of loading the player at start-up.
struct SimulationInitializationResult {
    bool Successful = false;
    std::shared_ptr<game::LivePlayer> PlayerState;
    bool UpgradeRequired = false; // the save is from a newer version: offer the update
    bool DidCreateNewPlayer = false;
    std::string ErrorMessage;
};

/// Runs all changes of the player as commands, one after another in batches, and saves the player.
class ISimulationManager : public platform::Object {
public:
    virtual platform::Task<SimulationInitializationResult>
    Init(std::int64_t gameAccountId, std::string applicationVersion, std::shared_ptr<SaveStateManager> saves) = 0;
    /// Ends when the command's batch is over. Before Init and after a panic the command is refused with an error
    /// result.
    virtual platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) = 0;
    /// Runs the commands in one batch with one save: all are saved, or none.
    virtual platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> commands) = 0;
    /// Called every frame.
    virtual void Update() {}
    /// Replaces the player with a new one; the caller restarts the game.
    virtual platform::Task<bool> Reset() = 0;
    virtual void Panic(const std::string& reason) = 0;
    /// Called when the app pauses or quits: saves all changes.
    virtual void Suspend() = 0;
    /// Called when the app resumes: checks whether another device has taken over.
    virtual void OnResume() {}
    /// Whether a save is being uploaded.
    virtual bool IsUploading() const { return false; }
    /// Waits until all changes up to now are on the disk. Returns false if that failed.
    virtual platform::Task<bool> WhenSaved() { co_return ForceSave(); }
    /// Saves at once, which blocks for longer than a frame: for when the game ends or pauses. Returns whether all
    /// changes are on the disk.
    virtual bool ForceSave() = 0;
    virtual bool PersistenceEnabled() const = 0;
    virtual void SetPersistenceEnabled(bool enabled) = 0;

protected:
    using CommandTasks = std::vector<platform::Task<game::PlayerCommandResult>>;
    static platform::Task<std::vector<game::PlayerCommandResult>> WaitForAll(CommandTasks tasks);
};

/// Hands a command to the running game: `co_await Enqueue(game::CreateTakeTeaBreakCommand(etid));`
platform::Task<game::PlayerCommandResult> Enqueue(game::PlayerCommand command);
/// Runs commands that must be saved together, such as a price and its goods, or a reward and its claim.
platform::Task<std::vector<game::PlayerCommandResult>> EnqueueTogether(std::vector<game::PlayerCommand> commands);
/// Wait for this before telling the service, the store or a partner that something was claimed, given or paid, and tell
/// them only if it returns true: what is not saved is lost in a crash.
platform::Task<bool> WhenSaved();

} // namespace client
