#pragma once

#include "game/startup/DependencyExecutor.h"

namespace client {

class SaveStateManager;
struct ServiceCaller;

/// Base class of the startup steps. AddStartupSteps sets the dependencies and the timeout of each step.
class StartupStep : public BaseDependencyAction {
public:
    struct Options {
        std::string_view descriptionKey; // key of the step's description, in the text sheet "System"
        int timeOutSeconds;
        std::vector<std::type_index> dependencies;
        bool isRequired; // if false, players with a save can start the game even if this step fails
    };
    Options options;

    std::string GetDescription() const override;
    std::vector<std::type_index> GetDependencies() const override { return options.dependencies; }
    int TimeOutSeconds() const override { return options.timeOutSeconds; }
    bool IsOptionalAfter(const PanicReport& failure) const override;

protected:
    /// Stops the startup and asks the player to update the game, because this version is too old.
    void OnUpdateRequired();
};

/// Starts the managers one after the other. If one fails, continues with the next.
platform::Task<void> StartManagers(std::vector<std::function<platform::Task<void>()>> managers);

void AddStartupSteps(ParallelDependencyExecutor& executor);

/// Sets up logging, the environment, crash reports and the services that all other steps need.
class BootstrapDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Checks for a network connection, and only logs if there is none. The steps that need a connection handle this
/// themselves.
class EngineInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Requests the configuration from the service. The response also says whether the game may start.
class ServiceDiscoveryDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Checks whether the device supports push notifications. They are turned on later, once the player has allowed them.
class MessagingInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the list that says which version of each file the game uses.
class ManifestLoadDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Reads the remote configuration, which was part of the service's first response.
class RemoteConfigurationInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the content records.
class EntityTemplateInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Opens the database of boards and clues.
class LevelDatabaseInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Identifies the player. Loads the player's record, or creates a new one.
class IdentifyPlayerDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
    // --- Requests to the service. If one fails, the function reports the error itself. Each returns whether the start
    // can continue.
    platform::Task<bool> SignIn(std::string version);
    platform::Task<bool> OpenCloudSaves(ServiceCaller caller, std::string version);
    /// Switches to offline play if CanPlayOffline allows it. Otherwise reports the problem and returns false.
    bool ContinueOffline(const std::string& problem);

    std::shared_ptr<SaveStateManager> saves; // access to the saves in the cloud; null without the service
};
/// Asks the player for consent to data processing where the law requires it, and waits for the answer.
class ComplianceInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Starts the ad network without waiting for it. If the player has not consented yet, the network starts after the
/// consent.
class AdvertisingInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the texts in the player's language.
class LocalizationInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads additional fonts for letters that the game's own font lacks.
class FontsInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Collects the features that the content records define.
class ContentPrepareDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Connects to the social service.
class SocialInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Updates the player's matches. Starts new matches if the player has only a few.
class MatchPrefetchInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Turns on push notifications if the player has already allowed them. Also clears the number on the app's icon, and
/// handles the notification that the player tapped to open the game.
class PushNotificationDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Initializes the partner offers for rewarded play. The first time, also records the ad revenue that the player has
/// generated before.
class RewardedUserDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Does nothing. This step only adds its description to the texts on the loading screen.
class FeatureBarInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Starts the session. If the player has not played today yet, also starts a new day.
class LogPlayerStateDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Adds the resources that every player has from the beginning, if the player's record lacks them.
class InitializeResourcesDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};

/// Does nothing: the game does not ask for tracking permission while it starts.
class EarlyATTDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};

} // namespace client
