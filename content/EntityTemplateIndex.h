#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace game {

/// The name under which the index lists a tag's records. Four of them are spelled unlike the tag itself.
std::string IndexKey(EntityTag tag);

} // namespace game
