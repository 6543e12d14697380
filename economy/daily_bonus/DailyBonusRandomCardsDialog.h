#pragma once

#include "economy/daily_bonus/DailyCards.h"
#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One of the daily cards. The dialog sets its prize and turns it over.
class DailyBonusRandomCard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetHidden();
    void RevealImmediate(const game::Grant& grant, bool isSelected);
    /// Turns the card over. A selected card comes to the front and grows briefly.
    platform::Task<void> Reveal(game::Grant grant, platform::Seconds delay, bool isSelected);
    platform::Task<void> Hide(platform::Seconds delay);
    /// Moves the reverse side of the card to `point`. ResetBackToOrigin returns it to its place.
    void FlyToPoint(const platform::Node& point, platform::Seconds delay);
    void ResetBackToOrigin(platform::Seconds delay);

    bool isWon = false;

private:
    void OnClick();
    void ShowReward(const game::Grant& grant);

    platform::Ref<platform::Node> HiddenState, RevealedState, SelectedState, RevealPFX, IconContainer, TimerContainer;
    platform::Ref<platform::Node> Missed; // overlay that fades a prize that was not won
    platform::Ref<platform::Text> QuantityLabel, NameLabel, TimerLabel;
};

/// Shows the daily cards and lets the player pick. A prize is granted before its card turns over.
class DailyBonusRandomCardsDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and waits until it is closed. Returns whether the player watched a video for another pick.
    static platform::Task<bool> Display(int etid);
    static void Describe(platform::Description& d);

    void OnCardTapped(DailyBonusRandomCard& card) { WrapErrors(PickCard(platform::Ref(&card))); }

private:
    using Cards = std::vector<platform::Ref<DailyBonusRandomCard>>;

    void Show() override;
    void OnPlayAgainClicked() { WrapErrors(PlayAgain()); }
    void OnSkipIntroClicked() { introSkipped.Resolve(); }
    /// Shows all cards face up, then turns them over and shuffles them.
    platform::Task<void> DoIntroAnimation();
    platform::Task<void> PickCard(platform::Ref<DailyBonusRandomCard> card);
    platform::Task<void> Reveal(platform::Ref<DailyBonusRandomCard> card, game::Grant grant);
    platform::Task<void> PlayAgain();
    platform::Task<void> ShuffleRemainingCards();
    /// Updates the buttons and the countdown.
    void Render();

    int Etid() const { return GetSubject<int>(); }
    const game::DailyBonusState& State() const;
    /// Returns the prizes to show on the remaining cards, in random order. Some of these prizes are only shown, and
    /// cannot be won.
    std::vector<game::Grant> UnwonGrants() const;
    Cards RemainingCards() const;

    Cards cards;
    platform::Ref<platform::Node> ShufflePoint;
    platform::Ref<StateSwitch> stateSwitch, playAgainSwitch;
    platform::Ref<TimeLeftLabel> timeLeftLabel;
    platform::Promise<void> introSkipped;
    bool isBusy = false;
};

} // namespace client
