#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows the play time, and the stars or league points for completing the board now.
class SoloGameHeader : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Init(const game::SoloBoard& board);
    /// Updates the time and the stars. Called in every frame while the play clock runs.
    void RenderTimer(const game::SoloBoard& board);

private:
    void RenderRewards(const game::SoloBoard& board, int stars);
    void Pulse(bool on);
    void OnTimerTapped();

    platform::Ref<platform::Text> TimerText, LeagueRewards;
    platform::Ref<ResourceWidget> CoinWidget;
    platform::Ref<StateSwitch> RewardSwitch;
    std::vector<platform::Ref<platform::Node>> StarsFilled;
    platform::Ref<platform::Node> StarsContainer;
    platform::Colour NormalTimerColor{1, 1, 1, 1}, PulsingTimerColor{1, 0, 0, 1};

    game::SoloBoard::Type boardType = game::SoloBoard::Normal;
    bool isMetaMode = false;
    int shownStars = 0;
    platform::Tween pulse;
};

} // namespace client
