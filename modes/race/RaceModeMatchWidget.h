#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The race's button on the board of a match. Shows the player's progress; a tap opens the race's dialog.
class RaceModeMatchWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Whether this is a classic match, and a race is running or has a result that the player has not seen.
    static bool ShouldShow(const Match& match);

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<platform::Node> container;
    platform::Ref<platform::Text> scoreLabel, nameText;
    platform::Ref<platform::Image> icon;
};

} // namespace client
