#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Until midnight: whoever has left today's challenge by then does not find it again.
void ShowTimeLeftToday(TimeLeftLabel& label);

/// The way from home to the letter challenge: a card and a row, which differ in their layout only.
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
