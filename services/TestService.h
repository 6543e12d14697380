#pragma once

#include "app/net/ServiceClient.h"
#include "backend/Community.h"
#include "backend/ServiceHost.h"
#include "platform/core/TestFolders.h"
#include "platform/net/HttpClient.h"

namespace client {

/// The game asks the service at this address as long as this exists.
class AskedService {
public:
    explicit AskedService(const std::string& address) {
        SetApiHost(address);
        platform::HttpClient::Get().SetPatience(std::chrono::milliseconds(16));
    }
    ~AskedService() {
        SetApiHost("");
        platform::HttpClient::Get().SetPatience(std::chrono::milliseconds(0));
    }
    AskedService(const AskedService&) = delete;
};

/// What the game is told first, and how it signs its requests.
inline backend::Settings SettingsOfGame() {
    backend::Settings settings;
    const auto packed = platform::AssetsFolder() / "Environment";
    settings.discovery = backend::ReadJson(packed / "discovery.json");
    settings.signingSalt = backend::TextOf(backend::ReadJson(packed / "settings.json"), "DozoZaduSessionId");
    return settings;
}

/// With everything that the service runs besides: events, leagues, teams.
inline backend::Settings SettingsWithCommunity(backend::Settings settings = SettingsOfGame()) {
    settings.community = backend::ReadCommunity(platform::SourceFolder() / "data/community");
    settings.helpSalt =
        backend::TextOf(backend::ReadJson(platform::AssetsFolder() / "Environment/settings.json"), "XCodeBuildVersion");
    return settings;
}

/// A service of its own for the game. It stands before the game among the bases of a fixture, so that the game ends
/// first.
struct TestService {
    explicit TestService(backend::Settings settings = SettingsOfGame()) : host(std::move(settings)) {}

    backend::ServiceHost host;
    AskedService asked{host.Address()};
};

} // namespace client
