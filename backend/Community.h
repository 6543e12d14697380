#pragma once

#include "backend/Api.h"

namespace backend {

/// The rules of leagues, teams and events as clients want them: "rules.json" of the folder and a file for each event.
/// The files are plain JSON; rules inside them that travel as a text of their own are turned into one here.
json::object ReadCommunity(const std::filesystem::path& folder);
json::object ReadJson(const std::filesystem::path& file);

} // namespace backend
