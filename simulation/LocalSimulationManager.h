#pragma once

#include "simulation/CommandRunner.h"
#include "simulation/ISimulationManager.h"
#include "simulation/PlayerSaves.h"

namespace client {

/// Runs every command on the device, against the one player in memory, and keeps him saved.
class LocalSimulationManager final : public ISimulationManager {
public:
    LocalSimulationManager(std::shared_ptr<const game::CommandTable> commands,
                           std::shared_ptr<const game::IEntityTemplateProvider> templates, SaveSettings saveSettings);

    platform::Task<SimulationInitializationResult> Init(std::int64_t gameAccountId, std::string applicationVersion,
                                                        std::shared_ptr<SaveStateManager> cloud) override;
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override;
    platform::Task<bool> Reset() override;
    void Panic(const std::string& reason) override;
    void Suspend() override;
    void ForceSave() override;
    bool PersistenceEnabled() const override { return persistenceEnabled; }
    void SetPersistenceEnabled(bool enabled) override { persistenceEnabled = enabled; }

private:
    using CommandPromise = platform::Promise<game::PlayerCommandResult>;
    struct Waiting {
        game::PlayerCommand command;
        CommandPromise promise;
    };

    void ProcessQueue();
    std::string GetQueueString() const;
    void ProcessBatch(std::vector<Waiting> batch);
    void SaveIfNecessary();
    bool SaveLocally(bool isUrgent = true);
    void OnSaveFailed(const std::string& error);
    std::expected<void, std::string> StartNewPlayer();
    void StopGame(std::string header, std::string body, std::string message);

    std::shared_ptr<const game::CommandTable> commands;
    std::shared_ptr<const game::IEntityTemplateProvider> templates;
    SaveSettings saveSettings;

    std::int64_t playerId = 0;
    std::shared_ptr<game::LivePlayer> player;
    std::shared_ptr<PlayerSaves> saves;
    std::optional<game::CommandStamps> stamps; // from Init on
    std::vector<Waiting> queue;

    bool isPanicked = false, isExecuting = false, persistenceEnabled = true;
    bool isDirty = true, forceSave = false;
    std::optional<platform::Seconds> lastSave; // real time
};

} // namespace client
