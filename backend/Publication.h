#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace backend {

/// What the game may load. It was read at once: whatever becomes of the folder, the parts fit each other.
struct Publication {
    std::string version;                                   ///< another one whenever anything in it has changed
    std::map<std::string, std::string, std::less<>> files; ///< by the path of the request
};

/// What a build made for the game to load, under the names at which the game looks for it. Nothing else is given out.
Publication ReadPublication(const std::filesystem::path& content);

} // namespace backend
