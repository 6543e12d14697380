#pragma once

#include "modes/brain_challenge/BrainDays.h"
#include "ui/BaseDialog.h"

namespace client {

const game::DailyBrainChallengeState& BrainState();

class ShopBundleSingleItem;

/// Asks for the daily goal in minutes.
class DailyBrainChallengeStartDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player began a challenge. `source` names the caller for analytics.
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

/// Shows today's goal and the challenge's progress.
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

/// Celebrates a completed day or a completed challenge.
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
