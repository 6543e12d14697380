#include "game/boot/StartupSteps.h"

#include "game/boot/PlayingAlone.h"
#include "platform/core/Log.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr int DefaultTimeout = 30, NoTimeOut = BaseDependencyAction::NoTimeOut;

class Steps {
public:
    explicit Steps(ParallelDependencyExecutor& executor) : executor(executor) {}

    /// Adds a step without which the game cannot open.
    template <class Step> void Need(std::string_view key, int timeOut, std::vector<std::type_index> dependencies) {
        Add(std::make_shared<Step>(), {key, timeOut, std::move(dependencies), true});
    }
    /// Adds a step that players with a saved game can start without.
    template <class Step> void Want(std::string_view key, int timeOut, std::vector<std::type_index> dependencies) {
        Add(std::make_shared<Step>(), {key, timeOut, std::move(dependencies), false});
    }

private:
    void Add(std::shared_ptr<StartupStep> step, StartupStep::Place place) {
        step->place = std::move(place);
        executor.AddDependency(std::move(step));
    }
    ParallelDependencyExecutor& executor;
};

} // namespace

std::string StartupStep::GetDescription() const {
    return place.descriptionKey.empty() ? "" : Loc::alize(game::System, place.descriptionKey);
}

bool StartupStep::CanBeMissed(const PanicReport& failure) const { return !place.isNeeded && CanGoHomeAfter(failure); }

void StartupStep::OnUpdateRequired() {
    OnFailed(Loc::alize(game::System, "update_header"), Loc::alize(game::System, "update_body"), "too old",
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

    // If several steps could begin in the same frame, the first in this list does.
    Steps steps(executor);
    steps.Need<Bootstrap>("", DefaultTimeout, {});
    steps.Want<Compliance>("loading_init_compliance", NoTimeOut, After<Bootstrap, Identify>());
    steps.Want<Messaging>("loading_init_firebase", DefaultTimeout, After<Discovery>());
    steps.Need<Discovery>("loading_service_discovery", DefaultTimeout, After<EngineInit, Bootstrap>());
    steps.Need<Manifest>("loading_load_manifest", DefaultTimeout, After<EngineInit, Bootstrap, Discovery>());
    steps.Want<EngineInit>("loading_init_engine", DefaultTimeout, After<Bootstrap>());
    steps.Need<Identify>("loading_identify_player", NoTimeOut,
                         After<EngineInit, Bootstrap, Messaging, RemoteConfiguration, Templates, Discovery>());
    steps.Need<Templates>("loading_init_entity_template", DefaultTimeout, After<EngineInit, Bootstrap, Manifest>());
    steps.Need<Localization>("loading_init_localization", DefaultTimeout,
                             After<Identify, Manifest, RemoteConfiguration>());
    steps.Want<Fonts>("loading_init_fonts", DefaultTimeout, After<Bootstrap, Localization>());
    steps.Want<PushNotificationDependencyAction>("loading_check_push_notifications", NoTimeOut,
                                                 After<Identify, Messaging, Social>());
    steps.Need<ContentPrepareDependencyAction>("loading_content_prepare", DefaultTimeout, After<Identify>());
    steps.Need<RemoteConfiguration>("loading_init_remote_configuration", DefaultTimeout,
                                    After<Discovery, Messaging, Templates>());
    steps.Want<AdvertisingInitDependencyAction>("loading_init_advertising", DefaultTimeout,
                                                After<Identify, Compliance>());
    steps.Want<Levels>("level_database_init", DefaultTimeout, After<EngineInit, Bootstrap, Manifest, Templates>());
    steps.Want<EarlyATTDependencyAction>("loading_early_att", NoTimeOut,
                                         After<Identify, Social, Localization, Fonts, Compliance>());
    steps.Want<PlayerState>("loading_log_player_state", NoTimeOut, After<Identify, Social, Rewarded, Matches>());
    steps.Want<FeatureBarInitDependencyAction>("loading_init_feature_bar", NoTimeOut,
                                               After<Identify, Social, Rewarded>());
    steps.Need<Social>("loading_init_social", DefaultTimeout, After<Identify, Templates, Localization>());
    steps.Want<Matches>("prefetching_matches", NoTimeOut, After<Identify, Messaging, Social, Levels, Localization>());
    steps.Want<InitializeResourcesDependencyAction>("loading_init_resources", DefaultTimeout,
                                                    After<PlayerState, RemoteConfiguration>());
    steps.Want<Rewarded>("loading_rewarded_user", NoTimeOut, After<Social, Identify>());
}

} // namespace client
