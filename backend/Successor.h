#pragma once

#include "backend/Api.h"

namespace backend {

/// Each answer tells somebody of all his friends and matches: one player takes those of a guest, not of hundreds.
bool HasRoomFor(const Call& call, Id successor);

/// The caller goes on as another player, who may have friends and matches already: whoever knows him, plays with him or
/// is in his team meets that one from now on. In leagues and events each keeps his own points. False where it would
/// take too long.
bool HandOver(const Call& call, Id successor);

} // namespace backend
