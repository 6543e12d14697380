#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace game {

/// Returns the name under which the index lists the records with this tag.
std::string IndexKey(EntityTag tag);

} // namespace game
