#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the time until midnight, when the next challenge becomes available.
void ShowTimeLeftToday(TimeLeftLabel& label);

/// The letter challenge's entry on the home screen. Used for both the card and the row in the match list, which differ
/// only in their layout.
class VaravLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { Setup(); }
    void Setup();
    void OnClicked();
    platform::Ref<platform::Text> streakLabel;
    platform::Ref<TimeLeftLabel> timeLeft;
};

} // namespace client
