#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/events/EventInstance.h"

namespace client {

/// On the board: the player's points in the ranking for which this match counts. They rise as his turn brings them; a
/// tap shows how he stands. (What he reaches for himself has a bar there.)
class EventHUDScore : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void FindRelevantEvent();
    void ReceivePoints(int points);
    void OnClicked();

    platform::Ref<platform::Node> DisplayContainer;
    platform::Ref<platform::Text> AmountLabel, NameLabel;
    platform::Ref<platform::Image> ScoreIcon;

    std::optional<EventInstance> event;
    int shownScore = 0;
    platform::Seconds nextLook{0};
};

} // namespace client
