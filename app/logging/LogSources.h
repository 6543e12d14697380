#pragma once

#include "app/net/StorageUrl.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace client {

/// Functions that logging needs from other parts of the game. `playerId` is called for every line, so it must not log
/// anything.
struct LogSources {
    std::function<std::optional<std::int64_t>()> playerId; ///< none before the player is loaded
    std::function<std::int64_t()> gameAccountId;           ///< 0 when signed out
    std::function<std::string()> accountEmail, screenName;
    std::function<std::string()> manifestVersion, contentVersion;
    std::function<game::GeoIpInformation()> geoIp;
    /// Whether the player has consented to share personal data.
    std::function<bool()> mayIdentify;
    std::function<void(const std::string&)> trace; ///< queues a line for the trace service
    /// Requests a URL to which a file can be uploaded. `blobName` is the kind of file, such as "LogFile"; `blobId`
    /// distinguishes the files of that kind.
    std::function<platform::Task<std::optional<StorageUrl>>(std::string blobName, std::string blobId)> requestUploadUrl;

    static LogSources& Get();

    std::optional<std::int64_t> LoadedPlayerId() const { return playerId ? playerId() : std::nullopt; }
    bool MayIdentify() const { return mayIdentify && mayIdentify(); }

    /// Forwards a logged line to the trace service, if support has requested this player's log.
    static void Trace(std::string line);
};

} // namespace client
