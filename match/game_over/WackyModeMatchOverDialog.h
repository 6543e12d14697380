#pragma once

#include "match/rules/MatchHooks.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// The result of a wacky match. It closes by itself after a while.
class WackyModeMatchOverDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(MatchResult result);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnFrame() override;
    void RenderLeagueBooster(int points);

    int visibleSeconds = 0;
    platform::Seconds shownAt{0};
    platform::Ref<StateSwitch> outcomeStateSwitch; // states: won, lost, draw
    platform::Ref<PlayerProfilePic> playerProfile, opponentPlayerProfile;
    platform::Ref<platform::Text> lostHeaderText, playerScore, opponentScore, leagueRewardAmount,
        leagueBoostPercentText;
    platform::Ref<TextLabel> opponentName;
    platform::Ref<StateSwitch> leagueBoosterIcon; // states: "0" for the weakest booster, "1" for the next, and so on
};

} // namespace client
