#include "game/boot/StartupSteps.h"

#include "game/boot/OfflinePlay.h"
#include "platform/core/Log.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr int DefaultTimeout = 30, NoTimeOut = BaseDependencyAction::NoTimeOut;

class Steps {
public:
    explicit Steps(ParallelDependencyExecutor& executor) : executor(executor) {}

    template <class Step>
    void AddRequired(std::string_view key, int timeOut, std::vector<std::type_index> dependencies) {
        Add(std::make_shared<Step>(), {key, timeOut, std::move(dependencies), true});
    }
    /// Adds a step that may fail if the player has a save: the startup then continues without the step. A full disk or
    /// a required update still ends the startup.
    template <class Step>
    void AddOptional(std::string_view key, int timeOut, std::vector<std::type_index> dependencies) {
        Add(std::make_shared<Step>(), {key, timeOut, std::move(dependencies), false});
    }

private:
    void Add(std::shared_ptr<StartupStep> step, StartupStep::Options options) {
        step->options = std::move(options);
        executor.AddDependency(std::move(step));
    }
    ParallelDependencyExecutor& executor;
};

} // namespace

std::string StartupStep::GetDescription() const {
    return options.descriptionKey.empty() ? "" : Loc::alize(game::System, options.descriptionKey);
}

bool StartupStep::IsOptionalAfter(const PanicReport& failure) const {
    return !options.isRequired && CanStartOfflineAfter(failure);
}

void StartupStep::OnUpdateRequired() {
    OnFailed(Loc::alize(game::System, "update_header"), Loc::alize(game::System, "update_body"), "outdated app version",
             PanicSolution::Update);
}

platform::Task<void> StartManagers(std::vector<std::function<platform::Task<void>()>> managers) {
    for (const auto& start : managers) try {
            co_await start();
        } catch (const std::exception& error) {
            logger.Error("A feature did not start: {}", error.what());
        }
}

void AddStartupSteps(ParallelDependencyExecutor& executor) {
    using Bootstrap = BootstrapDependencyAction;
    using Compliance = ComplianceInitDependencyAction;
    using Messaging = MessagingInitDependencyAction;
    using Discovery = ServiceDiscoveryDependencyAction;
    using Manifest = ManifestLoadDependencyAction;
    using EngineInit = EngineInitDependencyAction;
    using Identify = IdentifyPlayerDependencyAction;
    using Templates = EntityTemplateInitDependencyAction;
    using Localization = LocalizationInitDependencyAction;
    using Fonts = FontsInitDependencyAction;
    using RemoteConfiguration = RemoteConfigurationInitDependencyAction;
    using Levels = LevelDatabaseInitDependencyAction;
    using PlayerState = LogPlayerStateDependencyAction;
    using Social = SocialInitDependencyAction;
    using Matches = MatchPrefetchInitDependencyAction;
    using Rewarded = RewardedUserDependencyAction;

    // The order matters: if several steps are ready in the same frame, the first one in this list starts.
    Steps steps(executor);
    steps.AddRequired<Bootstrap>("", DefaultTimeout, {});
    steps.AddOptional<Compliance>("loading_init_compliance", NoTimeOut, After<Bootstrap, Identify>());
    steps.AddOptional<Messaging>("loading_init_firebase", DefaultTimeout, After<Discovery>());
    steps.AddRequired<Discovery>("loading_service_discovery", DefaultTimeout, After<EngineInit, Bootstrap>());
    steps.AddRequired<Manifest>("loading_load_manifest", DefaultTimeout, After<EngineInit, Bootstrap, Discovery>());
    steps.AddOptional<EngineInit>("loading_init_engine", DefaultTimeout, After<Bootstrap>());
    steps.AddRequired<Identify>("loading_identify_player", NoTimeOut,
                                After<EngineInit, Bootstrap, Messaging, RemoteConfiguration, Templates, Discovery>());
    steps.AddRequired<Templates>("loading_init_entity_template", DefaultTimeout,
                                 After<EngineInit, Bootstrap, Manifest>());
    steps.AddRequired<Localization>("loading_init_localization", DefaultTimeout,
                                    After<Identify, Manifest, RemoteConfiguration>());
    steps.AddOptional<Fonts>("loading_init_fonts", DefaultTimeout, After<Bootstrap, Localization>());
    steps.AddOptional<PushNotificationDependencyAction>("loading_check_push_notifications", NoTimeOut,
                                                        After<Identify, Messaging, Social>());
    steps.AddRequired<ContentPrepareDependencyAction>("loading_content_prepare", DefaultTimeout, After<Identify>());
    steps.AddRequired<RemoteConfiguration>("loading_init_remote_configuration", DefaultTimeout,
                                           After<Discovery, Messaging, Templates>());
    steps.AddOptional<AdvertisingInitDependencyAction>("loading_init_advertising", DefaultTimeout,
                                                       After<Identify, Compliance>());
    steps.AddOptional<Levels>("level_database_init", DefaultTimeout,
                              After<EngineInit, Bootstrap, Manifest, Templates>());
    steps.AddOptional<EarlyATTDependencyAction>("loading_early_att", NoTimeOut,
                                                After<Identify, Social, Localization, Fonts, Compliance>());
    steps.AddOptional<PlayerState>("loading_log_player_state", NoTimeOut, After<Identify, Social, Rewarded, Matches>());
    steps.AddOptional<FeatureBarInitDependencyAction>("loading_init_feature_bar", NoTimeOut,
                                                      After<Identify, Social, Rewarded>());
    steps.AddRequired<Social>("loading_init_social", DefaultTimeout, After<Identify, Templates, Localization>());
    steps.AddOptional<Matches>("prefetching_matches", NoTimeOut,
                               After<Identify, Messaging, Social, Levels, Localization>());
    steps.AddOptional<InitializeResourcesDependencyAction>("loading_init_resources", DefaultTimeout,
                                                           After<PlayerState, RemoteConfiguration>());
    steps.AddOptional<Rewarded>("loading_rewarded_user", NoTimeOut, After<Social, Identify>());
}

} // namespace client
