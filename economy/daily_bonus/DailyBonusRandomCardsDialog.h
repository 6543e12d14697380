#pragma once

#include "economy/daily_bonus/DailyCards.h"
#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One of the cards. It shows only what it is told.
class DailyBonusRandomCard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetHidden();
    void RevealImmediate(const game::Grant& grant, bool isSelected);
    /// The card that was won comes to the front, and grows for a moment.
    platform::Task<void> Reveal(game::Grant grant, platform::Seconds delay, bool isSelected);
    platform::Task<void> Hide(platform::Seconds delay);
    /// The back of the card flies there, or to its place again.
    void FlyToPoint(const platform::Node& point, platform::Seconds delay);
    void ResetBackToOrigin(platform::Seconds delay);

    bool isWon = false;

private:
    void OnClick();
    void Fill(const game::Grant& grant);

    platform::Ref<platform::Node> HiddenState, RevealedState, SelectedState, RevealPFX, IconContainer, TimerContainer;
    platform::Ref<platform::Node> Missed; // pales what another pick would have brought
    platform::Ref<platform::Text> QuantityLabel, NameLabel, TimerLabel;
};

/// The cards of the day. What is won has reached the player before a card turns.
class DailyBonusRandomCardsDialog : public AnswerDialog<bool> {
public:
    /// Ends when it is closed; whether he has watched a video for another pick.
    static platform::Task<bool> Display(int etid);
    static void Describe(platform::Description& d);

    void OnCardTapped(DailyBonusRandomCard& card) { WrapErrors(Pick(platform::Ref(&card))); }

private:
    using Cards = std::vector<platform::Ref<DailyBonusRandomCard>>;

    void Show() override;
    void OnPlayAgainClicked() { WrapErrors(PlayAgain()); }
    void OnHurried() { hurry.Resolve(); }
    /// Shows all that there is, turns it over and mixes it.
    platform::Task<void> DoIntroAnimation();
    platform::Task<void> Pick(platform::Ref<DailyBonusRandomCard> card);
    platform::Task<void> Reveal(platform::Ref<DailyBonusRandomCard> card, game::Grant grant);
    platform::Task<void> PlayAgain();
    platform::Task<void> ShuffleRemainingCards();
    /// What he can do now.
    void Render();

    int Etid() const { return About<int>(); }
    const game::DailyBonusState& State() const;
    /// What lies there beside the prizes that he has.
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
