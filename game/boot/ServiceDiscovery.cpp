// The startup step that requests the configuration from the service. The service also says whether the game may start.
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
#include "game/boot/OfflinePlay.h"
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

/// Stores the parts of the response that later steps and features read.
void StoreConfiguration(const game::ServiceDiscoveryResponse& response) {
    GameState::ProductConfiguration = response;
    GameState::GeoIp.reset();
    if (response.has_geo_ip_information()) GameState::GeoIp = response.geo_ip_information();
    GameState::RawAdConfiguration = response.ads_configuration();
    GameState::RawAdPlatformConfiguration = response.ads_platform_configuration();
    GameState::RawInstrumentationConfiguration = response.instruments_configuration();
}

/// Records whether a newer version of the game exists. Returns false if the player must install it.
bool CheckVersion(const game::GlobalConfiguration& configuration) {
    Environment& environment = *Environment::Current;
    const ApplicationVersion installedVersion = environment.AppVersion.value_or(ApplicationVersion());
    const auto& android = configuration.android();
    environment.LatestVersion.reset();
    if (!android.newest_version().empty())
        environment.LatestVersion = game::ParseApplicationVersion(android.newest_version());
    if (!android.min_version().empty() && !IsAtleast(installedVersion, android.min_version())) return false;
    environment.NewVersionIsAvailable =
        environment.LatestVersion && !IsAtleast(installedVersion, *environment.LatestVersion);
    if (environment.NewVersionIsAvailable)
        discoveryLog.Info("A new version is available! {}", android.newest_version());
    return true;
}

} // namespace

platform::Task<void> ServiceDiscoveryDependencyAction::Execute() {
    ServiceLocator::ProductCatalog = std::make_shared<ProductCatalogManager>();
    ResetServiceConnection();
    const auto isComplete = [](const auto& response) {
        return response && response->app_details().has_app_configuration() &&
               (ApiHost().empty() || ParseNumber<std::int64_t>(response->current_time_nano()));
    };
    auto response = co_await ServiceLocator::ProductCatalog->Init(GameConstants::AppId);
    if (!isComplete(response) && !ApiHost().empty() && CanPlayOffline()) {
        SwitchToOffline();
        response = co_await ServiceLocator::ProductCatalog->Init(GameConstants::AppId);
    }
    if (!isComplete(response)) {
        discoveryLog.Error("{}", response ? "the response lacks the configuration or the time" : response.error());
        co_return OnFailed(Loc::alize(game::System, "panic_offline_header"),
                           Loc::alize(game::System, "panic_offline_body"),
                           "Failed to load service configuration properly", PanicSolution::Restart);
    }
    StoreConfiguration(*response);
    ServiceLocator::Time = std::make_shared<TimeManager>();
    if (const std::string& now = response->current_time_nano(); !now.empty())
        if (const auto syncResult = ServiceLocator::Time->Synchronize(now); !syncResult)
            co_return OnFailed(syncResult.error(), PanicSolution::Restart);
    ServiceLocator::UniversalGameConfiguration = std::make_shared<UniversalGameConfigurationManager>();
    ServiceLocator::UniversalGameConfiguration->Init(response->universal_game_config());
    const game::GlobalConfiguration& configuration = response->app_details().app_configuration();
    if (!response->instruments_configuration().empty())
        LoadInstrumentationPayload(response->instruments_configuration());
    else if (const auto mode = configuration.extra().find("TraceMode"); mode != configuration.extra().end())
        GameState::TraceMode = ParseNumber<int>(mode->second).value_or(GameState::TraceMode);

    if (configuration.app_down())
        co_return OnFailed(Loc::alize(game::System, "maintenance_header"), Loc::alize(game::System, "maintenance_body"),
                           configuration.app_down_message(), PanicSolution::AppDown);
    if (response->is_geo_restricted())
        co_return OnFailed(Loc::alize(game::System, "not_here_header"), Loc::alize(game::System, "not_here_body"),
                           "not available in this country", PanicSolution::AppDown);

    if (!CheckVersion(configuration)) co_return OnUpdateRequired();
    Environment::Current->Configuration = configuration;
    ParseExtra(configuration.extra());
    OnComplete();
}

} // namespace client
