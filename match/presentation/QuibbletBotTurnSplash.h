#pragma once

#include "match/board/TurnPace.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/widgets/AnimatedTextLabel.h"

namespace client {

/// Shows that the bot is playing its turn.
class QuibbletBotTurnSplash : public BoardPart {
public:
    platform::Task<void> Play();
    void Reset();

    static void Describe(platform::Description& d);

private:
    platform::Ref<platform::OpacityGroup> BotTurnOverlay;
    platform::Ref<PlayerProfilePic> botIconImage;
    platform::Ref<AnimatedTextLabel> BotTurnHeaderText, BotTurnBodyText;
};

} // namespace client
