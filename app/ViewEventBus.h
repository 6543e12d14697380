#pragma once

#include "app/EventBus.h"

namespace client {

/// Notices between parts of the user interface. They never touch the player's state and are never stored.
class ViewEventBus : public EventBus<game::ViewEvent> {
public:
    template <class Payload> void Raise(Payload payload) { Deliver(game::Wrap<game::ViewEvent>(std::move(payload))); }
    /// For what is raised in the middle of something that listeners want to see finished.
    template <class Payload> void RaiseAtEndOfFrame(Payload payload) {
        DeliverAtEndOfFrame(game::Wrap<game::ViewEvent>(std::move(payload)));
    }

    void DeliverAtEndOfFrame(game::ViewEvent event);
};

/// Raise on the game's own bus; without one nothing happens.
void RaiseViewEvent(game::ViewEvent event);
template <class Payload> void RaiseViewEvent(Payload payload) {
    RaiseViewEvent(game::Wrap<game::ViewEvent>(std::move(payload)));
}
/// At the end of the frame, when what is going on has finished.
void RaiseViewEventLater(game::ViewEvent event);
template <class Payload> void RaiseViewEventLater(Payload payload) {
    RaiseViewEventLater(game::Wrap<game::ViewEvent>(std::move(payload)));
}

} // namespace client
