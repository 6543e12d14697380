#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"

namespace client {

class QuibbletsGameboard;

/// One duty of the board. All parts sit on the board's own node and reach each other through it:
/// `Part<TurnLetters>().Clear()`.
class BoardPart : public platform::Component {
protected:
    /// What is played, and whoever else has to know.
    QuibbletsGameboard& Board() const;
    template <class T> T& Part() const { return *node->Get<T>(); }
};

} // namespace client
