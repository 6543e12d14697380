#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace backend {

/// Files that clients may download. All are read at start, so that they fit each other even if the folder changes.
struct Publication {
    std::string version;                                   ///< changes whenever one of the files changes
    std::map<std::string, std::string, std::less<>> files; ///< contents of the files; key: path of the request
};

/// Reads the files that clients may download from a build's folder `content`: the manifest, the game data and the
/// texts.
Publication ReadPublication(const std::filesystem::path& content);

} // namespace backend
