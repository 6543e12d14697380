#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

inline constexpr const char *PickPrizeTutorial = "UI/PickPrize/PickPrizeTutorialDialog",
                            *PickPrizeReminder = "UI/PickPrize/PickPrizeReminderDialog";

/// Before a game: what can be won, and while it rests, what ends that.
class PickPrizeLandingDialog : public AnswerDialog<bool> {
public:
    /// Whether he plays.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    /// A stage whose coins are advertised.
    struct AdvertisedStage {
        int Stage = 0; // from 1
        platform::Ref<platform::Node> Container;
        platform::Ref<platform::Text> StageLabel, AmountLabel;
        static void Describe(platform::Description& d);
    };

    void Show() override { Setup(); }
    void Setup();
    void OnPlayClicked() { CloseWith(true); }
    platform::Errand<void> PlayAgain(bool withVideo);
    void OnPlayAgainVideoClicked() { WrapErrors(PlayAgain(true)); }
    void OnPlayAgainCoinsClicked() { WrapErrors(PlayAgain(false)); }

    std::vector<AdvertisedStage> stages;
    platform::Ref<platform::Node> tileContainer, tileIconContainer, playButton, playAgainRvButton, playAgainCoinButton,
        timerContainer;
    platform::Ref<platform::Text> playAgainCoinCostLabel, exitButtonLabel;
    platform::Ref<TimeLeftLabel> timerLabel, exitButtonTime; // the button says when to come back
    bool isBusy = false;
};

/// A card has lost: pay and go on, or leave what was won.
class PickPrizeLoseDialog : public AnswerDialog<bool> {
public:
    /// Whether he has paid.
    static platform::Task<bool> Display(std::vector<game::Grant> atStake);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Errand<void> Continue();
    void OnContinueClicked() { WrapErrors(Continue()); }

    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    platform::Ref<platform::Text> coinCostText;
    platform::Ref<platform::Node> rewardContainer;
    bool isBusy = false;
};

/// Asks whether he takes what he has, so close to the jackpot.
class PickPrizeExitDialog : public AnswerDialog<bool> {
public:
    /// Whether he stays. Less than 0: no jackpot is left.
    static platform::Task<bool> Display(int stagesTillJackpot);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnResumeClicked() { CloseWith(true); }

    platform::Ref<platform::Text> bodyText;
};

} // namespace client
