#pragma once

#include "simulation/CommandRunner.h"
#include "state/ISimulationManager.h"

namespace client {

/// The server that executes commands, and the session tokens for it.
struct CommandServer {
    std::string address; // URL without a path
    std::string gameSessionToken, userSessionToken;
};

/// Executes commands on a server; the game currently uses LocalSimulationManager instead.
class RemoteSimulationManager final : public ISimulationManager {
public:
    RemoteSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                            std::shared_ptr<const game::IEntityTemplateProvider> templates, CommandServer server)
        : commands(std::move(commands)), templates(std::move(templates)), server(std::move(server)) {}

    /// Loads the player from the server.
    platform::Task<SimulationInitializationResult> Init(std::int64_t, std::string,
                                                        std::shared_ptr<SaveStateManager>) override;
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override;
    platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> batch) override;
    platform::Task<bool> Reset() override { co_return true; }
    void Panic(const std::string& reason) override;
    void Suspend() override;
    /// Saves nothing; returns whether the server has answered every command.
    bool ForceSave() override { return !isPanicked && promises.empty(); }
    bool PersistenceEnabled() const override { return persistenceEnabled; }
    /// Always throws, since the server decides when to save.
    void SetPersistenceEnabled(bool enabled) override;
    /// Rejects all further commands.
    void Stop() { isPanicked = true; }

private:
    using CommandPromise = platform::Promise<game::PlayerCommandResult>;

    platform::Task<game::PlayerCommandResult> AddToQueue(game::PlayerCommand command);
    platform::Task<void> ProcessQueue();
    game::PlayerCommandBatch CreateBatch();
    void RunLocally(const game::PlayerCommandBatch& batch);
    platform::Task<game::PlayerCommandBatchResult> PostBatch(std::string batch);
    void ResolveResults(const game::PlayerCommandBatchResult& result);

    std::shared_ptr<const game::CommandTable> commands;
    std::shared_ptr<const game::IEntityTemplateProvider> templates;
    CommandServer server;

    std::shared_ptr<game::LivePlayer> player; // null until the server has sent the player's record
    std::optional<game::CommandStamps> stamps;
    std::vector<game::PlayerCommand> queue;
    std::map<std::string, CommandPromise> promises; // callers that wait for a result; key: command id
    bool isPanicked = false, isExecuting = false, persistenceEnabled = true;
};

} // namespace client
