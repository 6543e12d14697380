#pragma once

#include "modes/brain_challenge/BrainDays.h"
#include "ui/BaseDialog.h"

namespace client {

/// How far the player is.
const game::DailyBrainChallengeState& BrainState();

class ShopBundleSingleItem;

/// Asks how many minutes a day it shall be.
class DailyBrainChallengeStartDialog : public AnswerDialog<bool> {
public:
    /// True when the player has begun a challenge. The source says what led there, for analytics.
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    struct Params;
    void Show() override;
    void OnButtonSelected(const std::string& index) { Select(std::stoi(index)); }
    void Select(int index);
    void OnStartClicked() { WrapErrors(BeginChallenge()); }
    platform::Task<void> BeginChallenge();
    void OnCloseClicked();

    struct MinuteButton {
        platform::Ref<StateSwitch> stateSwitch;
        std::vector<platform::Ref<platform::Text>> labels;
        static void Describe(platform::Description& d) { d.Bind<&MinuteButton::stateSwitch, &MinuteButton::labels>(); }
    };
    std::vector<MinuteButton> minuteButtons;
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<BrainDays> days;
    int selectedIndex = 1;
    bool isStarting = false;
};

/// Today's goal, and how far the challenge is.
class DailyBrainChallengeStartedDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnGoClicked();
    platform::Ref<platform::Text> bodyText, minuteText;
    platform::Ref<BrainDays> days;
};

/// A day is full, or with it the whole challenge.
class DailyBrainChallengeCompletedDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    struct Params;
    void Show() override;
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<BrainDays> days;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewards;
};

} // namespace client
