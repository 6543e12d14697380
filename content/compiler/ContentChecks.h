#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace client {

/// Returns why the record could never work in the game; empty if it is valid.
std::string FindContentError(const game::ComponentSet& components);
/// Returns why the daily bonus could never work; empty if it is valid.
std::string FindContentError(const game::DailyBonusSystemComponent& bonus);

} // namespace client
