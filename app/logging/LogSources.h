#pragma once

#include "app/net/StorageUrl.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace client {

/// What logging needs from parts of the game that it cannot see. Each is set by whoever starts those parts, and is
/// asked anew for every line, so none may log. The log does without those that are missing.
struct LogSources {
    std::function<std::optional<std::int64_t>()> playerId; ///< none before he is loaded
    std::function<std::int64_t()> gameAccountId;           ///< 0 when nobody is signed in
    std::function<std::string()> accountEmail, screenName;
    std::function<std::string()> manifestVersion, contentVersion;
    std::function<game::GeoIpInformation()> geoIp;
    /// Whether the player has agreed that others learn who and where he is. Until then reports go without his name,
    /// e-mail, address, city and device.
    std::function<bool()> mayIdentify;
    std::function<void(const std::string&)> trace; ///< the trace service; it alone may log
    /// An address for writing the stored file with this id.
    std::function<platform::Task<std::optional<StorageUrl>>(std::string blobName, std::string blobId)> writeUrl;

    static LogSources& Get();

    std::optional<std::int64_t> LoadedPlayerId() const { return playerId ? playerId() : std::nullopt; }
    bool MayIdentify() const { return mayIdentify && mayIdentify(); }

    /// Repeats a line to the trace service once it is logged, if this player's settings ask for it.
    static void Trace(std::string line);
};

} // namespace client
