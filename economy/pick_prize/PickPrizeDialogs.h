#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

inline constexpr const char *PickPrizeTutorial = "UI/PickPrize/PickPrizeTutorialDialog",
                            *PickPrizeReminder = "UI/PickPrize/PickPrizeReminderDialog";

/// Opens before a game: shows the prizes, and during the cooldown the ways to end it.
class PickPrizeLandingDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player starts a game.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    /// A stage whose coin prize is advertised.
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

/// Opens after a loss: the player pays to continue, or gives up the prizes.
class PickPrizeLoseDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player paid.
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

/// Asks for confirmation before leaving, and tells how close the jackpot is.
class PickPrizeExitDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player stays. Less than 0 stages: no jackpot is left.
    static platform::Task<bool> Display(int stagesTillJackpot);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnResumeClicked() { CloseWith(true); }

    platform::Ref<platform::Text> bodyText;
};

} // namespace client
