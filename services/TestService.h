#pragma once

#include "app/net/ServiceClient.h"
#include "backend/Community.h"
#include "backend/ServiceHost.h"
#include "platform/core/TestFolders.h"
#include "platform/net/HttpClient.h"

namespace client {

/// Sends the game's requests to the service at this address, as long as this object exists.
class ServiceRedirection {
public:
    explicit ServiceRedirection(const std::string& address) {
        SetApiHost(address);
        platform::HttpClient::Get().SetFrameWait(std::chrono::milliseconds(16));
    }
    ~ServiceRedirection() {
        SetApiHost("");
        platform::HttpClient::Get().SetFrameWait(std::chrono::milliseconds(0));
    }
    ServiceRedirection(const ServiceRedirection&) = delete;
};

/// Returns the settings that every test service needs. `discovery` is the configuration that the game requests when it
/// starts. `signingSalt` is the salt with which the game signs its requests.
inline backend::Settings SettingsOfGame() {
    backend::Settings settings;
    const auto packed = platform::AssetsFolder() / "Environment";
    settings.discovery = backend::ReadJson(packed / "discovery.json");
    settings.signingSalt = backend::TextOf(backend::ReadJson(packed / "settings.json"), "DozoZaduSessionId");
    return settings;
}

/// Adds the settings for events, leagues and teams.
inline backend::Settings SettingsWithCommunity(backend::Settings settings = SettingsOfGame()) {
    settings.community = backend::ReadCommunity(platform::SourceFolder() / "data/community");
    settings.helpSalt =
        backend::TextOf(backend::ReadJson(platform::AssetsFolder() / "Environment/settings.json"), "XCodeBuildVersion");
    return settings;
}

/// A base class for tests that need a service. List it before the base class that runs the game, so that the game is
/// destroyed before the service.
struct TestService {
    explicit TestService(backend::Settings settings = SettingsOfGame()) : host(std::move(settings)) {}

    backend::ServiceHost host;
    ServiceRedirection redirection{host.Address()};
};

} // namespace client
