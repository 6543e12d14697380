#include "game/boot/StartupSteps.h"

#include "ui/Loc.h"

namespace client {

namespace {

constexpr int Usual = 30, NoTimeOut = BaseDependencyAction::NoTimeOut;

struct Steps {
    ParallelDependencyExecutor& executor;

    template <class Step> void Add(std::string_view key, int timeOut, std::vector<std::type_index> dependencies) {
        auto step = std::make_shared<Step>();
        step->place = {key, timeOut, std::move(dependencies)};
        executor.AddDependency(std::move(step));
    }
};

} // namespace

std::string StartupStep::GetDescription() const {
    return place.descriptionKey.empty() ? "" : Loc::alize(game::System, place.descriptionKey);
}

void StartupStep::OnUpdateRequired() {
    OnFailed(Loc::alize(game::System, "update_header"), Loc::alize(game::System, "update_body"), "too old",
             PanicSolution::Update);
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

    // Of those that could begin in the same frame, the first in this list does.
    Steps steps{executor};
    steps.Add<Bootstrap>("", Usual, {});
    steps.Add<Compliance>("loading_init_compliance", NoTimeOut, After<Bootstrap, Identify>());
    steps.Add<Messaging>("loading_init_firebase", Usual, After<Discovery>());
    steps.Add<Discovery>("loading_service_discovery", Usual, After<EngineInit, Bootstrap>());
    steps.Add<Manifest>("loading_load_manifest", Usual, After<EngineInit, Bootstrap, Discovery>());
    steps.Add<EngineInit>("loading_init_engine", Usual, After<Bootstrap>());
    steps.Add<Identify>("loading_identify_player", NoTimeOut,
                        After<EngineInit, Bootstrap, Messaging, RemoteConfiguration, Templates, Discovery>());
    steps.Add<Templates>("loading_init_entity_template", Usual, After<EngineInit, Bootstrap, Manifest>());
    steps.Add<Localization>("loading_init_localization", Usual, After<Identify, Manifest, RemoteConfiguration>());
    steps.Add<Fonts>("loading_init_fonts", Usual, After<Bootstrap, Localization>());
    steps.Add<PushNotificationDependencyAction>("loading_check_push_notifications", NoTimeOut,
                                                After<Identify, Messaging, Social>());
    steps.Add<ContentPrepareDependencyAction>("loading_content_prepare", Usual, After<Identify>());
    steps.Add<RemoteConfiguration>("loading_init_remote_configuration", Usual,
                                   After<Discovery, Messaging, Templates>());
    steps.Add<AdvertisingInitDependencyAction>("loading_init_advertising", Usual, After<Identify, Compliance>());
    steps.Add<Levels>("level_database_init", Usual, After<EngineInit, Bootstrap, Manifest, Templates>());
    steps.Add<EarlyATTDependencyAction>("loading_early_att", NoTimeOut,
                                        After<Identify, Social, Localization, Fonts, Compliance>());
    steps.Add<PlayerState>("loading_log_player_state", NoTimeOut, After<Identify, Social, Rewarded, Matches>());
    steps.Add<FeatureBarInitDependencyAction>("loading_init_feature_bar", NoTimeOut,
                                              After<Identify, Social, Rewarded>());
    steps.Add<Social>("loading_init_social", Usual, After<Identify, Templates, Localization>());
    steps.Add<Matches>("prefetching_matches", NoTimeOut, After<Identify, Messaging, Social, Levels, Localization>());
    steps.Add<InitializeResourcesDependencyAction>("loading_init_resources", Usual,
                                                   After<PlayerState, RemoteConfiguration>());
    steps.Add<Rewarded>("loading_rewarded_user", NoTimeOut, After<Social, Identify>());
}

} // namespace client
