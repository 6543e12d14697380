#pragma once

#include "backend/Api.h"

namespace backend {

/// Reads the rules of leagues, teams and events from "rules.json" and one file per event.
json::object ReadCommunity(const std::filesystem::path& folder);
json::object ReadJson(const std::filesystem::path& file);

} // namespace backend
