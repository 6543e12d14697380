// The step that asks the service for the configuration, and whether the game may start.
#include "analytics/AnalyticsManager.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/LoggingConfigurationManager.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/Json.h"
#include "app/util/StringUtils.h"
#include "game/boot/PlayingAlone.h"
#include "game/boot/StartupSteps.h"
#include "platform/core/Log.h"
#include "services/discovery/ProductCatalogManager.h"
#include "state/UniversalGameConfiguration.h"
#include "ui/Loc.h"

namespace client {

using game::ApplicationVersion;

namespace {

const platform::Log discoveryLog("client.ServiceDiscoveryDependencyAction");

void LoadInstrumentationPayload(const std::string& text) {
    const auto payload = ParseJsonObject(text);
    if (!payload) return discoveryLog.Error("Failed to parse instrumentation payload: {}", payload.error());
    if (const auto* analytics = SafeGetDict(*payload, "Analytics"))
        ServiceLocator::Analytics->LoadInstrumentationConfiguration(*analytics);
    if (const auto* trace = SafeGetDict(*payload, "Trace")) GameState::TraceMode = SafeGetBool(*trace, "Enabled");
    if (const auto* logs = SafeGetDict(*payload, "Logs"))
        LoggingConfigurationManager::LoadInstrumentationSettings(*logs);
}

void ParseExtra(const google::protobuf::Map<std::string, std::string>& extra) {
    const auto valueOf = [&](const char* key) {
        const auto found = extra.find(key);
        return found == extra.end() ? std::string() : found->second;
    };
    if (valueOf("DisableSocialCompression") == "true") GameConstants::CompressSocialCalls = false;
    if (valueOf("AutoLobbyReload") == "false") GameConstants::DoAutoLobbyReload = false;
    GameConstants::AreAdsEnabled = ParseBool(valueOf("adsEnabled")).value_or(true);
}

/// Stores what later steps and features read from the answer.
void StoreAnswer(const game::ServiceDiscoveryResponse& answer) {
    GameState::ProductConfiguration = answer;
    GameState::GeoIp.reset();
    if (answer.has_geo_ip_information()) GameState::GeoIp = answer.geo_ip_information();
    GameState::RawAdConfiguration = answer.ads_configuration();
    GameState::RawAdPlatformConfiguration = answer.ads_platform_configuration();
    GameState::RawInstrumentationConfiguration = answer.instruments_configuration();
}

/// Records whether there is a newer version. Returns false if that one is required.
bool CompareVersions(const game::GlobalConfiguration& configuration) {
    Environment& environment = *Environment::Current;
    const ApplicationVersion ours = environment.AppVersion.value_or(ApplicationVersion());
    const auto& android = configuration.android();
    environment.LatestVersion.reset();
    if (!android.newest_version().empty())
        environment.LatestVersion = game::ParseApplicationVersion(android.newest_version());
    if (!android.min_version().empty() && !IsAtleast(ours, android.min_version())) return false;
    environment.NewVersionIsAvailable = environment.LatestVersion && !IsAtleast(ours, *environment.LatestVersion);
    if (environment.NewVersionIsAvailable)
        discoveryLog.Info("A new version is available! {}", android.newest_version());
    return true;
}

} // namespace

platform::Task<void> ServiceDiscoveryDependencyAction::Execute() {
    ServiceLocator::ProductCatalog = std::make_shared<ProductCatalogManager>();
    TryService();
    const auto isWhole = [](const auto& answer) {
        return answer && answer->app_details().has_app_configuration() &&
               (ApiHost().empty() || ParseNumber<std::int64_t>(answer->current_time_nano()));
    };
    auto answer = co_await ServiceLocator::ProductCatalog->Init(GameConstants::AppId);
    if (!isWhole(answer) && !ApiHost().empty() && CanPlayOffline()) {
        SwitchToOffline();
        answer = co_await ServiceLocator::ProductCatalog->Init(GameConstants::AppId);
    }
    if (!isWhole(answer)) {
        discoveryLog.Error("{}", answer ? "no configuration, or no time" : answer.error());
        co_return OnFailed(Loc::alize(game::System, "panic_offline_header"),
                           Loc::alize(game::System, "panic_offline_body"),
                           "Failed to load service configuration properly", PanicSolution::Restart);
    }
    StoreAnswer(*answer);
    ServiceLocator::Time = std::make_shared<TimeManager>();
    if (const std::string& now = answer->current_time_nano(); !now.empty())
        if (const auto read = ServiceLocator::Time->Synchronize(now); !read)
            co_return OnFailed(read.error(), PanicSolution::Restart);
    ServiceLocator::UniversalGameConfiguration = std::make_shared<UniversalGameConfigurationManager>();
    ServiceLocator::UniversalGameConfiguration->Init(answer->universal_game_config());
    const game::GlobalConfiguration& configuration = answer->app_details().app_configuration();
    if (!answer->instruments_configuration().empty())
        LoadInstrumentationPayload(answer->instruments_configuration());
    else if (const auto mode = configuration.extra().find("TraceMode"); mode != configuration.extra().end())
        GameState::TraceMode = ParseNumber<int>(mode->second).value_or(GameState::TraceMode);

    if (configuration.app_down())
        co_return OnFailed(Loc::alize(game::System, "maintenance_header"), Loc::alize(game::System, "maintenance_body"),
                           configuration.app_down_message(), PanicSolution::AppDown);
    if (answer->is_geo_restricted())
        co_return OnFailed(Loc::alize(game::System, "not_here_header"), Loc::alize(game::System, "not_here_body"),
                           "not available in this country", PanicSolution::AppDown);

    if (!CompareVersions(configuration)) co_return OnUpdateRequired();
    Environment::Current->Configuration = configuration;
    ParseExtra(configuration.extra());
    OnComplete();
}

} // namespace client
