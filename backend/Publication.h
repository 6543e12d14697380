#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace backend {

/// Path of the request to file.
using Publication = std::map<std::string, std::filesystem::path, std::less<>>;

/// What a build made for the game to load, under the names at which the game looks for it. Nothing else is given out.
Publication FindPublication(const std::filesystem::path& content);

} // namespace backend
