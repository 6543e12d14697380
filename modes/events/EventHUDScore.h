#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/events/EventInstance.h"

namespace client {

/// A counter on the match's board with the player's points in an event. Hidden if the match does not count for any
/// event.
class EventHUDScore : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void FindRelevantEvent();
    void AddShownPoints(int points);
    void OnClicked();

    platform::Ref<platform::Node> DisplayContainer;
    platform::Ref<platform::Text> AmountLabel, NameLabel;
    platform::Ref<platform::Image> ScoreIcon;

    std::optional<EventInstance> event;
    int shownScore = 0;
    platform::Seconds nextUpdate{0};
};

} // namespace client
