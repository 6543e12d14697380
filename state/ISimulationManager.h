#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

class SaveStateManager;

/// How the player's record was found at start-up.
struct SimulationInitializationResult {
    bool Successful = false;
    std::shared_ptr<game::LivePlayer> PlayerState;
    bool UpgradeRequired = false; // written by a newer application: offer the update
    bool DidCreateNewPlayer = false;
    std::string ErrorMessage;
};

/// Runs every change of the player: one command after the other, in batches, saved on its own cadence.
class ISimulationManager : public platform::Object {
public:
    virtual platform::Task<SimulationInitializationResult>
    Init(std::int64_t gameAccountId, std::string applicationVersion, std::shared_ptr<SaveStateManager> saves) = 0;
    /// Ends when the command's batch is over. Before Init and after a panic the command is refused with an error
    /// result.
    virtual platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) = 0;
    /// Runs commands that stand or fall together: one batch, one save.
    virtual platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> commands) = 0;
    /// Every frame.
    virtual void Update() {}
    /// Replaces the player with a new one; the caller restarts the game.
    virtual platform::Task<bool> Reset() = 0;
    virtual void Panic(const std::string& reason) = 0;
    /// The app pauses or quits: what is unsaved is saved now.
    virtual void Suspend() = 0;
    /// The player is back: he may have gone on elsewhere meanwhile, which is asked now.
    virtual void Return() {}
    /// Whether a save is on its way to the cloud.
    virtual bool IsSending() const { return false; }
    /// Ends when the disk has all that has happened until now, and says whether it does.
    virtual platform::Task<bool> WhenSaved() { co_return ForceSave(); }
    /// Saves here and now, which takes longer than a frame: for the moment in which the game ends or pauses. Whether
    /// the disk has everything.
    virtual bool ForceSave() = 0;
    virtual bool PersistenceEnabled() const = 0;
    virtual void SetPersistenceEnabled(bool enabled) = 0;

protected:
    using Answers = std::vector<platform::Task<game::PlayerCommandResult>>;
    static platform::Task<std::vector<game::PlayerCommandResult>> WaitForAll(Answers answers);
};

/// Hands a command to the running game: `co_await Enqueue(game::CreateTakeTeaBreakCommand(etid));`
platform::Task<game::PlayerCommandResult> Enqueue(game::PlayerCommand command);
/// For price and goods, or reward and mark: no save has one without the other, wherever the game is killed.
platform::Task<std::vector<game::PlayerCommandResult>> EnqueueTogether(std::vector<game::PlayerCommand> commands);
/// Whoever tells the service, the store or a partner that something was taken, given or paid waits for this first, and
/// tells it only when it is true: should the game be killed in between, nobody believes what no save knows.
platform::Task<bool> WhenSaved();

} // namespace client
