#pragma once

#include "match/turn/PlayedMatch.h"

namespace client {

/// One duty of the board. All parts sit on the board's own node and reach those on the floors below them:
/// `Part<TurnLetters>().Clear()`. What happened goes up as a signal.
class BoardPart : public platform::Component {
protected:
    /// What is played, and how far it is.
    PlayedMatch& Played() const { return Part<PlayedMatch>(); }
    template <class T> T& Part() const { return *node->Get<T>(); }
};

} // namespace client
