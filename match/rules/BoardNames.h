#pragma once

#include "ui/Loc.h"

namespace client {

/// Returns the name of a board of this difficulty, e.g. "Small board".
inline std::string NameBoard(const std::string& difficulty) {
    return Loc::alize(game::General, "board_named", {{"size", Loc::Difficulty(difficulty)}});
}

} // namespace client
