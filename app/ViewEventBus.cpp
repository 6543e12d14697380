#include "app/ViewEventBus.h"

#include "app/ServiceLocator.h"
#include "platform/core/MainLoop.h"

namespace client {

void ViewEventBus::DeliverAtEndOfFrame(game::ViewEvent event) {
    platform::MainLoop::Get().AtEndOfFrame([event = std::move(event)] { RaiseViewEvent(event); });
}

void RaiseViewEvent(game::ViewEvent event) {
    if (ServiceLocator::ViewEvents) ServiceLocator::ViewEvents->Deliver(event);
}

void RaiseViewEventLater(game::ViewEvent event) {
    if (ServiceLocator::ViewEvents) ServiceLocator::ViewEvents->DeliverAtEndOfFrame(std::move(event));
}

} // namespace client
