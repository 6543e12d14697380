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

/// Reads the files that a build has prepared for download, under the paths that clients request. Other files are not
/// published.
Publication ReadPublication(const std::filesystem::path& content);

} // namespace backend
