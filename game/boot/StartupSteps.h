#pragma once

#include "game/startup/DependencyExecutor.h"

namespace client {

class SaveStateManager;
struct ServiceCaller;

/// A step with its place in the whole, which the list in StartupSteps.cpp gives it.
class StartupStep : public BaseDependencyAction {
public:
    struct Place {
        std::string_view descriptionKey; // in the System sheet
        int timeOutSeconds;
        std::vector<std::type_index> dependencies;
        bool isNeeded; // else whoever has a game here gets home without it
    };
    Place place;

    std::string GetDescription() const override;
    std::vector<std::type_index> GetDependencies() const override { return place.dependencies; }
    int TimeOutSeconds() const override { return place.timeOutSeconds; }
    bool CanBeMissed(const PanicReport& failure) const override;

protected:
    /// Ends the start-up: this version of the game is too old to go on.
    void OnUpdateRequired();
};

/// One after the other. Where one fails, the player has all others.
platform::Task<void> StartManagers(std::vector<std::function<platform::Task<void>()>> managers);

/// All steps of the start-up, in their order.
void AddStartupSteps(ParallelDependencyExecutor& executor);

/// Logging, environment, crash reports, and the services that every other step counts on.
class BootstrapDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Only notes that there is no network: the steps that need one find out for themselves.
class EngineInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Asks whether the game may start, and how it is set.
class ServiceDiscoveryDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Looks whether the device can receive messages. They begin when the player has agreed to them.
class MessagingInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Finds out which version of each file the game needs.
class ManifestLoadDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// What the makers change from afar, and their experiments.
class RemoteConfigurationInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Opens the content.
class EntityTemplateInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Finds the boards and their clues.
class LevelDatabaseInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Finds out who plays, and loads or creates his record.
class IdentifyPlayerDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
    // --- At the service. Each says itself what went wrong, and whether the start goes on.
    platform::Task<bool> SignIn(std::string version);
    platform::Task<bool> OpenCloudSaves(ServiceCaller caller, std::string version);
    /// Without it, for whoever has played on this device before.
    bool GoOnAlone(const std::string& problem);

    std::shared_ptr<SaveStateManager> saves; // in the cloud; none without a service
};
/// Asks the player about his privacy where that is required, and waits for his answer.
class ComplianceInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Loads the first ads. Without any the game goes on.
class AdvertisingInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Brings the texts in the player's language.
class LocalizationInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Brings letters that the game's own font lacks.
class FontsInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Gathers which features the content has.
class ContentPrepareDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Meets the other players.
class SocialInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Brings the player's matches up to date: what came due while he was away, and somebody to play with.
class MatchPrefetchInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Lets messages reach this device.
class PushNotificationDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Counts what the player has brought so far.
class RewardedUserDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Does nothing of its own: it stands for the steps that it waits for.
class FeatureBarInitDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Begins the session, and the day if it is a new one.
class LogPlayerStateDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};
/// Gives the player what he should have had from the beginning.
class InitializeResourcesDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};

/// Would ask early whether others may follow the player from app to app: this platform has no such question.
class EarlyATTDependencyAction final : public StartupStep {
    platform::Task<void> Execute() override;
};

} // namespace client
