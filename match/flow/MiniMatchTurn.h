#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class MiniMatchOverlay;

/// A newcomer's first match has neither time nor opponent: each press of the button judges the letters on the board,
/// until all of them lie right.
class MiniMatchTurn : public BoardPart {
public:
    /// Whether all letters lie right now.
    platform::Task<bool> SubmitMiniMatchTurn();
    /// Whether the player wants the next match.
    platform::Task<bool> HandleMiniMatchOver();
    /// Takes what the result pays. Whether it was open.
    bool CloseResult();

    static void Describe(platform::Description& d);

private:
    platform::Errand<void> Store(game::QuibbletGameState state);

    platform::Ref<MiniMatchOverlay> MiniMatchResult;
    int miniMatchMistakesMade = 0;
};

} // namespace client
