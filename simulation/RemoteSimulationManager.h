#pragma once

#include "simulation/CommandRunner.h"
#include "state/ISimulationManager.h"

namespace client {

/// Where commands are executed for good, and as whom.
struct CommandServer {
    std::string address; // without a path
    std::string gameSessionToken, userSessionToken;
};

/// Lets a server decide: each batch of commands runs here first, so that the player sees its effect at once, and then
/// there, whose results are the ones that callers get. The player comes from the server and is saved there alone.
/// The game runs LocalSimulationManager; this one can take its place.
class RemoteSimulationManager final : public ISimulationManager {
public:
    RemoteSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                            std::shared_ptr<const game::IEntityTemplateProvider> templates, CommandServer server)
        : commands(std::move(commands)), templates(std::move(templates)), server(std::move(server)) {}

    /// Asks the server for the player.
    platform::Task<SimulationInitializationResult> Init(std::int64_t, std::string,
                                                        std::shared_ptr<SaveStateManager>) override;
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override;
    platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> together) override;
    platform::Task<bool> Reset() override { co_return true; }
    void Panic(const std::string& reason) override;
    void Suspend() override;
    /// The server saves what it has answered.
    bool ForceSave() override { return !isPanicked && promises.empty(); }
    bool PersistenceEnabled() const override { return persistenceEnabled; }
    /// Throws: the server saves when it likes.
    void SetPersistenceEnabled(bool enabled) override;
    /// From now on no command is taken.
    void Stop() { isPanicked = true; }

private:
    using CommandPromise = platform::Promise<game::PlayerCommandResult>;

    platform::Task<game::PlayerCommandResult> Add(game::PlayerCommand command);
    platform::Task<void> ProcessQueue();
    game::PlayerCommandBatch TakeBatch();
    void RunHere(const game::PlayerCommandBatch& batch);
    platform::Task<game::PlayerCommandBatchResult> PostBatch(std::string batch);
    void Finish(const game::PlayerCommandBatchResult& result);

    std::shared_ptr<const game::CommandTable> commands;
    std::shared_ptr<const game::IEntityTemplateProvider> templates;
    CommandServer server;

    std::shared_ptr<game::LivePlayer> player; // once the server has handed him out
    std::optional<game::CommandStamps> stamps;
    std::vector<game::PlayerCommand> queue;
    std::map<std::string, CommandPromise> promises; // by command id
    bool isPanicked = false, isExecuting = false, persistenceEnabled = true;
};

} // namespace client
