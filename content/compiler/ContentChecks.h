#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace client {

/// What a record asks for that nobody could ever play, such as a chest without prizes. Empty when all is well. Each
/// component that can say such a thing has its line.
std::string FindImpossible(const game::ComponentSet& components);
/// The same for one that a running game asks, too: it may have come from a server.
std::string FindImpossible(const game::DailyBonusSystemComponent& bonus);

} // namespace client
