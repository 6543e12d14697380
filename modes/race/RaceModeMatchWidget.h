#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The race on the board of a match: how far he is. A tap shows all lanes, and leads back to the match.
class RaceModeMatchWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// While a race runs, and afterwards until he has seen how it stands.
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
