#pragma once

#include "match/lifecycle/MatchTurns.h"

namespace client {

/// What became of a turn on its way to the service.
struct DeliveredTurn {
    bool Counts = false;
    /// As the service has them now. No match for a turn that never arrived.
    std::optional<client::Match> Match;
    game::QuibbletGameState State;
};

/// Shows the player the way of his turn.
struct DeliveryView {
    std::function<void(platform::Errand<PassTurnResult> sending)> ShowSending;
    /// It failed: whether it is to be sent again. Not when he has left meanwhile.
    std::function<platform::Task<bool>(PassTurnResult failure)> AskForRetry;
};

/// Hands a turn to the service, as often as the player wants it tried. Goes on when he leaves meanwhile.
platform::Errand<DeliveredTurn> DeliverTurn(Match match, game::QuibbletGameState state, bool endsMatch,
                                            DeliveryView view);

} // namespace client
