#pragma once

#include "app/EventBus.h"

namespace client {

/// Events between parts of the user interface. They never change the player's state and are never stored.
class ViewEventBus : public EventBus<game::ViewEvent> {
public:
    template <class Payload> void Raise(Payload payload) { Deliver(game::Wrap<game::ViewEvent>(std::move(payload))); }
    /// Delivers the event at the end of the frame: for changes that listeners must not see half done.
    template <class Payload> void RaiseAtEndOfFrame(Payload payload) {
        DeliverAtEndOfFrame(game::Wrap<game::ViewEvent>(std::move(payload)));
    }

    void DeliverAtEndOfFrame(game::ViewEvent event);
};

/// Raises the event on the game's bus, if there is one.
void RaiseViewEvent(game::ViewEvent event);
template <class Payload> void RaiseViewEvent(Payload payload) {
    RaiseViewEvent(game::Wrap<game::ViewEvent>(std::move(payload)));
}
/// Raises the event at the end of the frame, so that listeners do not see a half-finished change.
void RaiseViewEventLater(game::ViewEvent event);
template <class Payload> void RaiseViewEventLater(Payload payload) {
    RaiseViewEventLater(game::Wrap<game::ViewEvent>(std::move(payload)));
}

} // namespace client
