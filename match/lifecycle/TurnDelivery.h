#pragma once

#include "match/lifecycle/MatchTurns.h"

namespace client {

/// The outcome of submitting a turn.
struct SubmissionOutcome {
    bool IsAccepted = false;
    /// The match and its board as the service has them now. If the player gave up sending the turn, `Match` is none.
    std::optional<client::Match> Match;
    game::QuibbletGameState State;
};

/// Callbacks that show the submission to the player.
struct SubmissionCallbacks {
    std::function<void(platform::DetachedTask<PassTurnResult> sending)> ShowSending;
    /// Asks after a failure whether to try again. Returns false if the player gives up or has left the board.
    std::function<platform::Task<bool>(PassTurnResult failure)> AskForRetry;
};

/// Submits a turn. After a failure, tries again as often as the player wants. The task continues even if the player
/// leaves the board.
platform::DetachedTask<SubmissionOutcome> DeliverTurn(Match match, game::QuibbletGameState state, bool endsMatch,
                                                      SubmissionCallbacks callbacks);

} // namespace client
