#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class MiniMatchOverlay;

/// The turns and the result of a newcomer's first match, which has no clock and no opponent.
class MiniMatchTurn : public BoardPart {
public:
    /// Checks the letters on the board, and returns wrong ones to the tray. Returns whether no letter is left to place.
    platform::Task<bool> SubmitMiniMatchTurn();
    /// Shows the result. Returns whether the next match follows; otherwise the player goes home.
    platform::Task<bool> HandleMiniMatchOver();
    /// If the result is open, claims its reward and closes it. Returns whether it was open.
    bool CloseResult();

    static void Describe(platform::Description& d);

private:
    platform::DetachedTask<void> StoreState(game::QuibbletGameState state);

    platform::Ref<MiniMatchOverlay> MiniMatchResult;
    int miniMatchMistakesMade = 0;
};

} // namespace client
