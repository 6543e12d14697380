#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/GameButton.h"

namespace client {

/// Lets the player choose letters to swap.
class LetterPickerDialog : public AnswerDialog<std::vector<int>> {
public:
    struct Options {
        std::vector<std::string> Letters;
        bool IsSingle = false; // only one letter can be chosen: a new choice replaces the old one
        /// The payment to take when the player confirms the choice. If the payment fails, the dialog stays open.
        std::optional<PaidOffer> Payment = {};
        bool CanClose = true;
    };
    /// Returns the indices of the letters to swap; empty if the player closes the dialog.
    static platform::Task<std::vector<int>> Display(Options options);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override;

private:
    struct Tile {
        platform::Ref<GameButton> button;
        platform::Ref<platform::Text> letter;
        static void Describe(platform::Description& d) { d.Bind<&Tile::button, &Tile::letter>(); }
    };
    void Show() override;
    void DragLetter(int index, platform::Vec2 finger);
    void SetChosen(int index, bool isChosen);
    void OnSwapClicked() { WrapErrors(PayAndClose()); }
    platform::Task<void> PayAndClose();

    std::vector<Tile> letters;
    platform::Ref<platform::Text> CoinCost, BagLabel;
    platform::Ref<platform::Node> CoinPrice, CloseButton;
    platform::Ref<GameButton> SwapButton;
    std::set<int> chosen;
    bool isBusy = false;
};

/// Lets the player choose the new letter of a super swap.
class SuperSwapPickLetterDialog : public AnswerDialog<std::string> {
public:
    /// Returns the new letter in lower case; empty if the player cancels.
    static platform::Task<std::string> Display(std::string replacedLetter, std::set<std::string> lettersToChooseFrom,
                                               bool paidWithCoins);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override { WrapErrors(CancelConfirm()); }

private:
    void Show() override;
    void OnCancelClicked() { WrapErrors(CancelConfirm()); }
    platform::Task<void> CancelConfirm();
    void OnContinueClicked() { CloseWith(selectedLetter); }

    platform::Ref<GameButton> letterItemTemplate, continueButton;
    platform::Ref<platform::Text> givenLetter, newLetter;
    platform::Ref<platform::Node> newTile;
    /// The marks around the letters. Only the mark of the chosen letter is visible.
    std::map<std::string, platform::Ref<platform::Node>> marks;
    std::string selectedLetter;
};

} // namespace client
