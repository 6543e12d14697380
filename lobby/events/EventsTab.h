#pragma once

#include "lobby/home/HomeEntryList.h"
#include "ui/Features.h"
#include "ui/tabs/TabContent.h"

namespace client {

/// The events page of the home screen. Shows the visible EventsCard entries, which the game modes register.
class EventsTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Display(const std::string& source) override;

private:
    platform::Ref<HomeEntryList> Events;
    /// Whether the cards were created. Creating them before the page is shown would mark some of them as seen.
    bool isFilled = false;
};

/// The badge on the tab of the events page. Shows that an event is new, or else the number of events with a reward to
/// claim.
class EventsTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

void RegisterEvents(Features& features);

} // namespace client
