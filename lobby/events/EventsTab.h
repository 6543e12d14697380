#pragma once

#include "lobby/home/HomeStrip.h"
#include "ui/Features.h"
#include "ui/tabs/TabContent.h"

namespace client {

/// The home page with a card for each running event. Features add their own cards (EventsCard).
class EventsTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Display(const std::string& source) override;

private:
    platform::Ref<HomeStrip> Events;
    bool isFilled = false; // only filled once it is shown, because cards record that they were seen
};

/// Shows on the page's tab whether an event is new, or else how many events have something to take.
class EventsTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

void RegisterEvents(Features& features);

} // namespace client
