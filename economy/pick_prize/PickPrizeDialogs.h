#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

inline constexpr const char *PickPrizeTutorial = "UI/PickPrize/PickPrizeTutorialDialog",
                            *PickPrizeReminder = "UI/PickPrize/PickPrizeReminderDialog";

/// Opens before a game and shows the prizes. During the cooldown, the player can pay coins to play at once. The first
/// time, a video is enough.
class PickPrizeLandingDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player wants to start a game.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    /// A stage whose coin prize the dialog advertises.
    struct AdvertisedStage {
        int Stage = 0; // number of the stage, from 1
        platform::Ref<platform::Node> Container;
        platform::Ref<platform::Text> StageLabel, AmountLabel;
        static void Describe(platform::Description& d);
    };

    void Show() override { Setup(); }
    void Setup();
    void OnPlayClicked() { CloseWith(true); }
    platform::DetachedTask<void> PlayAgain(bool withVideo);
    void OnPlayAgainVideoClicked() { WrapErrors(PlayAgain(true)); }
    void OnPlayAgainCoinsClicked() { WrapErrors(PlayAgain(false)); }

    std::vector<AdvertisedStage> stages;
    platform::Ref<platform::Node> tileContainer, tileIconContainer, playButton, playAgainRvButton, playAgainCoinButton,
        timerContainer;
    platform::Ref<platform::Text> playAgainCoinCostLabel, exitButtonLabel;
    platform::Ref<TimeLeftLabel> timerLabel, exitButtonTime; // time left until the next game
    bool isBusy = false;
};

/// Opens after a loss. The player pays to repeat the stage, or gives up the prizes won so far.
class PickPrizeLoseDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player paid. `atStake` are the prizes that would be lost.
    static platform::Task<bool> Display(std::vector<game::Grant> atStake);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::DetachedTask<void> Continue();
    void OnContinueClicked() { WrapErrors(Continue()); }

    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    platform::Ref<platform::Text> coinCostText;
    platform::Ref<platform::Node> rewardContainer;
    bool isBusy = false;
};

/// Asks for confirmation before the player leaves the game, and shows how many stages are left until the jackpot.
class PickPrizeExitDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog. Returns true if the player continues the game. `stagesTillJackpot` is negative if no jackpot
    /// is left.
    static platform::Task<bool> Display(int stagesTillJackpot);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnResumeClicked() { CloseWith(true); }

    platform::Ref<platform::Text> bodyText;
};

} // namespace client
