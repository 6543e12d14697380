#pragma once

#include "protocol/entity_template.pb.h"

#include <string>

namespace game {

/// Returns the name under which the index lists the records with this tag. This is the name of the tag, with four
/// exceptions. For example, records with the tag IAP are listed as "Iap".
std::string IndexKey(EntityTag tag);

} // namespace game
