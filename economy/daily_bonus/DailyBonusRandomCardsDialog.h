#pragma once

#include "economy/daily_bonus/DailyCards.h"
#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows one card. The dialog decides which prize it has, and when it turns over.
class DailyBonusRandomCard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetHidden();
    void RevealImmediate(const game::Grant& grant, bool isSelected);
    /// Turns the card over. A selected card comes to the front and grows briefly.
    platform::Task<void> Reveal(game::Grant grant, platform::Seconds delay, bool isSelected);
    platform::Task<void> Hide(platform::Seconds delay);
    /// Moves the card's back to `point`; ResetBackToOrigin moves it back.
    void FlyToPoint(const platform::Node& point, platform::Seconds delay);
    void ResetBackToOrigin(platform::Seconds delay);

    bool isWon = false;

private:
    void OnClick();
    void Fill(const game::Grant& grant);

    platform::Ref<platform::Node> HiddenState, RevealedState, SelectedState, RevealPFX, IconContainer, TimerContainer;
    platform::Ref<platform::Node> Missed; // fades the prizes that were not won
    platform::Ref<platform::Text> QuantityLabel, NameLabel, TimerLabel;
};

/// The daily cards. A prize is granted before its card turns.
class DailyBonusRandomCardsDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player watched a video for another pick, once the dialog is closed.
    static platform::Task<bool> Display(int etid);
    static void Describe(platform::Description& d);

    void OnCardTapped(DailyBonusRandomCard& card) { WrapErrors(Pick(platform::Ref(&card))); }

private:
    using Cards = std::vector<platform::Ref<DailyBonusRandomCard>>;

    void Show() override;
    void OnPlayAgainClicked() { WrapErrors(PlayAgain()); }
    void OnHurried() { hurry.Resolve(); }
    /// Shows all cards face up, then turns and shuffles them.
    platform::Task<void> DoIntroAnimation();
    platform::Task<void> Pick(platform::Ref<DailyBonusRandomCard> card);
    platform::Task<void> Reveal(platform::Ref<DailyBonusRandomCard> card, game::Grant grant);
    platform::Task<void> PlayAgain();
    platform::Task<void> ShuffleRemainingCards();
    /// Updates the buttons and the countdown.
    void Render();

    int Etid() const { return GetSubject<int>(); }
    const game::DailyBonusState& State() const;
    /// Returns the prizes not won and the cards that are only for show, shuffled.
    std::vector<game::Grant> OtherGrants() const;
    Cards Remaining() const;

    Cards cards;
    platform::Ref<platform::Node> ShufflePoint;
    platform::Ref<StateSwitch> stateSwitch, playAgainSwitch;
    platform::Ref<TimeLeftLabel> timeLeftLabel;
    platform::Promise<void> hurry;
    bool isBusy = false;
};

} // namespace client
