#pragma once

#include "modes/events/EventPrizes.h"
#include "platform/draw/Image.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// An event's button at home: what waits, how far one is, and how long it still runs. Each event names its layout.
class EventHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(const EventInstance& event);

private:
    void OnFrame() override;
    void Render();
    void OnClick();

    platform::Ref<StateSwitch> stateSwitch; // "claimable", "soon", "completed", "over" or "active"
    platform::Ref<platform::Text> EventNameLabel, PositionNameLabel, RulesLabel;
    platform::Ref<platform::Node> PositionContainer;
    platform::Ref<platform::Image> Icon; // of its points
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Ref<ProgressBar> progressBar;

    EventInstance event;
    platform::Seconds nextLook{0};
    std::string shown;
};

/// The events for which there is room, the most important one first.
class SimpleEventHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);
    static bool AnyEventsToDisplay();

private:
    void OnFirstFrame() override;
    void Render();

    int MaxEvents = 3;
    bool ShowsAllThatRun = false; // however many they are
    std::string ButtonLayout;     // for all of them, instead of the one that each event names
    std::map<std::int64_t, platform::Ref<platform::Node>> renderedButtons; // none for one without a layout of its own
};

/// What opens later, and when.
class ComingSoonEventView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(bool isVisible, int featureEtid = 0, const std::string& name = {});

private:
    platform::Ref<platform::Text> UnlockText;
};

/// The card of the week's events on the page of events.
class SimpleEventCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();

    platform::Ref<ComingSoonEventView> ComingSoon;
};

} // namespace client
