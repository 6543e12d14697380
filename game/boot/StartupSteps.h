#pragma once

#include "game/startup/DependencyExecutor.h"

namespace client {

class SaveStateManager;
struct ServiceCaller;

/// A step of the start-up. AddStartupSteps sets its dependencies and its timeout.
class StartupStep : public BaseDependencyAction {
public:
    struct Options {
        std::string_view descriptionKey; // key in the System sheet
        int timeOutSeconds;
        std::vector<std::type_index> dependencies;
        bool isRequired; // otherwise players with a saved game can start without it
    };
    Options options;

    std::string GetDescription() const override;
    std::vector<std::type_index> GetDependencies() const override { return options.dependencies; }
    int TimeOutSeconds() const override { return options.timeOutSeconds; }
    bool IsOptionalAfter(const PanicReport& failure) const override;

protected:
    /// Ends the start-up, because this version of the game is too old.
    void OnUpdateRequired();
};

/// Starts the managers one after the other. If one fails, the others still start.
platform::Task<void> StartManagers(std::vector<std::function<platform::Task<void>()>> managers);

/// Adds all steps of the start-up, in their order.
void AddStartupSteps(ParallelDependencyExecutor& executor);

/// Sets up logging, environment, crash reports, and the services that every other step needs.
class BootstrapDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Only logs that there is no network. The steps that need one fail by themselves.
class EngineInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Asks the service for the configuration, and whether the game may start.
class ServiceDiscoveryDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Checks whether the device supports push notifications. They start once the player has agreed to them.
class MessagingInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Finds out which version of each file the game needs.
class ManifestLoadDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the remote configuration and the experiments.
class RemoteConfigurationInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the content's records.
class EntityTemplateInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Opens the database of boards and clues.
class LevelDatabaseInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Identifies the player, and loads or creates the record.
class IdentifyPlayerDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
    // --- Requests to the service. Each function reports its own failure, and returns whether the start continues.
    platform::Task<bool> SignIn(std::string version);
    platform::Task<bool> OpenCloudSaves(ServiceCaller caller, std::string version);
    /// Continues offline if this device has a saved game; otherwise fails.
    bool ContinueOffline(const std::string& problem);

    std::shared_ptr<SaveStateManager> saves; // saves in the cloud; null without a service
};
/// Asks for consent where that is required, and waits for the answer.
class ComplianceInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the first ads. The game continues if there are none.
class AdvertisingInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the texts in the player's language.
class LocalizationInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads fonts with letters that the game's own font lacks.
class FontsInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Lists the features that the content defines.
class ContentPrepareDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Connects to the social service.
class SocialInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Brings the player's matches up to date, and begins new ones if there are few.
class MatchPrefetchInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Registers this device for push notifications.
class PushNotificationDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Starts rewarded play, and counts the ad revenue from this player so far.
class RewardedUserDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Does nothing itself, but waits for other steps.
class FeatureBarInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Begins the session, and the day if it is a new one.
class LogPlayerStateDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Grants resources that every player has from the beginning, if they are missing.
class InitializeResourcesDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};

/// Would ask for tracking permission early, but this platform has no such prompt.
class EarlyATTDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};

} // namespace client
