#pragma once

#include "app/net/StorageUrl.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace client {

/// Callbacks through which logging reads state from the higher layers. They are called for every line, so they must not
/// log. Any of them may be missing.
struct LogSources {
    std::function<std::optional<std::int64_t>()> playerId; ///< none before the player is loaded
    std::function<std::int64_t()> gameAccountId;           ///< 0 when signed out
    std::function<std::string()> accountEmail, screenName;
    std::function<std::string()> manifestVersion, contentVersion;
    std::function<game::GeoIpInformation()> geoIp;
    /// Whether the player has consented to share personal data. Without consent, reports omit name, e-mail, IP address,
    /// city and device id.
    std::function<bool()> mayIdentify;
    std::function<void(const std::string&)> trace; ///< sends a line to the trace service; may log, unlike the others
    /// Requests a URL to which a file can be uploaded. `blobName` is the kind of file, such as "LogFile"; `blobId`
    /// distinguishes the files of that kind.
    std::function<platform::Task<std::optional<StorageUrl>>(std::string blobName, std::string blobId)> requestUploadUrl;

    static LogSources& Get();

    std::optional<std::int64_t> LoadedPlayerId() const { return playerId ? playerId() : std::nullopt; }
    bool MayIdentify() const { return mayIdentify && mayIdentify(); }

    /// Forwards a logged line to the trace service, if this player's settings ask for it.
    static void Trace(std::string line);
};

} // namespace client
