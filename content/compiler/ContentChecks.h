#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace client {

/// Returns why the record could never work in the game; empty if it is valid.
std::string FindContentError(const game::ComponentSet& components);
/// Returns the error if a daily bonus could never work; empty if it is valid. The running game also calls this
/// function, since the service may send new daily bonuses.
std::string FindContentError(const game::DailyBonusSystemComponent& bonus);

} // namespace client
