#pragma once

#include "platform/scene/Engine.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/tabs/TabContent.h"

namespace client {

class HomeStrip;

/// What waits on the page of events.
struct EventsBadge {
    bool isNew = false; // hides the number
    int count = 0;
};

/// The mark on the tab of events: each feature adds what waits of it.
///
///     EventsBadges::Get().Add([] { return EventsBadge{.count = CountGifts()}; });
class EventsBadges : public platform::Object {
public:
    explicit EventsBadges(platform::Engine&) {}
    static EventsBadges& Get() { return platform::Engine::Get().Part<EventsBadges>(); }

    void Add(std::function<EventsBadge()> feature) { features.push_back(std::move(feature)); }
    EventsBadge Sum() const;

private:
    std::vector<std::function<EventsBadge()>> features;
};

/// Keeps the mark on its tab up to date.
class EventsTabButton : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void Render();
};

/// The page of events: a list of cards that features have registered as `EventsCard`. It knows none of them.
class EventsTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Display(const std::string& source) override;

private:
    platform::Ref<HomeStrip> Cards;
    bool isInitialized = false;
};

/// Tells once that there is such a page.
class EventsNewFeatureDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static void SetSeen();
    /// Ends on the page of events.
    static platform::Task<void> Display();
    static void Describe(platform::Description& d);

private:
    void OnConfirmClicked() { CloseWith(true); }
};

void RegisterEventsTab(Features& features);

} // namespace client
