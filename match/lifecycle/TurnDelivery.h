#pragma once

#include "match/lifecycle/MatchTurns.h"

namespace client {

/// The outcome of submitting a turn.
struct DeliveredTurn {
    bool Counts = false;
    /// As the service has them now. No match if the turn never arrived.
    std::optional<client::Match> Match;
    game::QuibbletGameState State;
};

/// Callbacks that show the submission to the player.
struct DeliveryView {
    std::function<void(platform::Errand<PassTurnResult> sending)> ShowSending;
    /// Asks after a failure whether to retry. Returns false if the player has left the board.
    std::function<platform::Task<bool>(PassTurnResult failure)> AskForRetry;
};

/// Submits a turn, and retries as often as the player wants. Continues if the player leaves the board.
platform::Errand<DeliveredTurn> DeliverTurn(Match match, game::QuibbletGameState state, bool endsMatch,
                                            DeliveryView view);

} // namespace client
