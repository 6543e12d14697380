#pragma once

#include "lobby/home/HomeStrip.h"
#include "ui/Features.h"
#include "ui/tabs/TabContent.h"

namespace client {

/// The page of home with everything that runs for a while: a card for each, which its feature brings (EventsCard).
class EventsTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Display(const std::string& source) override;

private:
    platform::Ref<HomeStrip> Events;
    bool isFilled = false; // not before it is looked at: cards note that they were seen
};

/// Beside the page's tab button: whether something on it is new, else how much waits there.
class EventsTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

void RegisterEvents(Features& features);

} // namespace client
