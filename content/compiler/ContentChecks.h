#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace client {

/// Returns why a record could never be played, for instance a chest without prizes; empty if it is fine. Each component
/// that needs a check has its row in ContentChecks.cpp.
std::string FindContentError(const game::ComponentSet& components);
/// Returns why a daily bonus could never work. The running game checks this too, since the record may come from a
/// server.
std::string FindContentError(const game::DailyBonusSystemComponent& bonus);

} // namespace client
