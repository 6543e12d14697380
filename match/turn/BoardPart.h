#pragma once

#include "match/turn/MatchModel.h"

namespace client {

/// Base class of the components that make up the board of a match. The parts belong to layers: a part calls parts of
/// lower layers directly, and notifies higher layers through signals.
class BoardPart : public platform::Component {
protected:
    /// The current match and its phase.
    MatchModel& Model() const { return Part<MatchModel>(); }
    template <class T> T& Part() const { return *node->Get<T>(); }
};

} // namespace client
