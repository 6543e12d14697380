#pragma once

#include "backend/Api.h"

namespace backend {

/// The caller goes on as another player, who may have friends and matches already: whoever knows him, plays with him or
/// is in his team meets that one from now on. In leagues and events each keeps his own points.
void HandOver(const Call& call, Id successor);

} // namespace backend
