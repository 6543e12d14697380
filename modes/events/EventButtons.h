#pragma once

#include "modes/events/EventPrizes.h"
#include "platform/draw/Image.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// An event's button on the home screen, with the event's state, progress and time left. The event's configuration
/// names the layout.
class EventHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(const EventInstance& event);

private:
    void OnFrame() override;
    void Render();
    void OnClick();

    platform::Ref<StateSwitch> stateSwitch; // states: "claimable", "soon", "completed", "over" or "active"
    platform::Ref<platform::Text> EventNameLabel, PositionNameLabel, RulesLabel;
    platform::Ref<platform::Node> PositionContainer;
    platform::Ref<platform::Image> Icon; // the icon that represents the event's points
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Ref<ProgressBar> progressBar;

    EventInstance event;
    platform::Seconds nextUpdate{0};
    std::string shownState;
};

/// Buttons for events, the most important first: a row on the home screen, and a list on the events page.
class SimpleEventHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);
    static bool AnyEventsToDisplay();

private:
    void OnFirstFrame() override;
    void Render();

    int MaxEvents = 3;
    bool ShowsAllRunningEvents = false; // if true, MaxEvents does not limit running events
    std::string ButtonLayout;           // if set, used instead of the layout that each event names
    /// Buttons by event id; null if the layout does not exist.
    std::map<std::int64_t, platform::Ref<platform::Node>> renderedButtons;
};

/// Names a feature that is still locked, and the number of turns until it unlocks.
class ComingSoonEventView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(bool isVisible, int featureEtid = 0, const std::string& name = {});

private:
    platform::Ref<platform::Text> UnlockText;
};

/// The card with the week's events on the events page.
class SimpleEventCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();

    platform::Ref<ComingSoonEventView> ComingSoon;
};

} // namespace client
