#pragma once

#include "ui/Loc.h"

namespace client {

/// "Small board", as matches of this difficulty are played on.
inline std::string NameBoard(const std::string& difficulty) {
    return Loc::alize(game::General, "board_named", {{"size", Loc::Difficulty(difficulty)}});
}

} // namespace client
