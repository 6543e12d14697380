#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace client {

/// What a record asks for that nobody could ever play, such as a chest without prizes. Empty when all is well. Each
/// component that can say such a thing has its line.
std::string FindImpossible(const game::ComponentSet& components);
/// What is impossible about a daily bonus. A running game asks it, too: the record may have come from a server.
std::string FindImpossible(const game::DailyBonusSystemComponent& bonus);

} // namespace client
