#pragma once

#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/ScreenView.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

struct ProgressionQuestViewParams : BaseScreenViewParams {
    bool startedRound = false;
};

/// Shows the round as a tower with a platform for each level. Players who lose fall with their platform.
class ProgressionQuestView : public ScreenView {
public:
    static void Describe(platform::Description& d);

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;

private:
    void OnFrame() override;
    /// Builds the tower from platform `stage` upwards, and places the players who have reached that stage on it.
    void BuildTower(int stage);
    void PlaceRunners(platform::Node& platform, const std::vector<platform::Node*>& runners, bool animate);
    platform::Node& MakeRunner(int bot, platform::Node& parent);
    platform::Vec2 PlatformPosition(int platform, int stage) const;
    void ShowRoundInfo();
    void ShowButton();

    /// Shows the start of a new round, in which its players arrive one by one.
    platform::Task<void> PlayOpening();
    platform::Task<void> ShowLevelResult(bool mayShowAd);
    platform::Task<void> AnimateJump(int fromStage, bool isLost);
    platform::Task<void> Claim();

    void OnPlayButtonClicked();
    void OnClaimClicked() { WrapErrors(Claim()); }
    void OnHelpClicked();

    platform::Ref<StateSwitch> stateSwitch;  // states: "starting", "active"
    platform::Ref<StateSwitch> buttonSwitch; // states: "none", "play", "claim"
    platform::Ref<platform::Text> progressText, playersText, coinRewardAmount, totalPlayersLabel, playLevelText,
        rewardShareText;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Node> openingGrid, tower, platformTemplate, botProfileTemplate;
    /// The player's avatar: `playerProfile` on the tower, and `mySeat` among the players who arrive for a new round.
    platform::Ref<PlayerProfilePic> playerProfile, mySeat;

    float towerHeight = 0;
    std::vector<platform::Ref<platform::Node>> platforms; // index: stage; null for the stages below the current one
    std::map<int, platform::Ref<platform::Node>> runners; // the bots' avatars, by index of the bot
    /// `playStartRound`: whether to show the animation in which the players of a new round arrive.
    bool playStartRound = false, isClaiming = false;
};

} // namespace client
