#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/GameButton.h"

namespace client {

/// The player chooses among his letters those that he gives away: a tap moves one down into the bag, or back, and a
/// finger can carry it there.
class LetterPickerDialog : public AnswerDialog<std::vector<int>> {
public:
    struct Choice {
        std::vector<std::string> Letters;
        bool IsSingle = false; // another one takes the place of the first
        /// What pressing the button takes. He chooses on while he is at the shop, or when it fails.
        std::optional<PaidOffer> Payment = {};
        bool CanClose = true;
    };
    /// The places in the list of the chosen letters; none when the player keeps them all.
    static platform::Task<std::vector<int>> Display(Choice choice);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override;

private:
    struct Tile {
        platform::Ref<GameButton> button;
        platform::Ref<platform::Text> letter;
        static void Describe(platform::Description& d) { d.Bind<&Tile::button, &Tile::letter>(); }
    };
    void Show() override;
    void Carry(int index, platform::Vec2 finger);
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

/// Which letter of the alphabet the player wants instead.
class SuperSwapPickLetterDialog : public AnswerDialog<std::string> {
public:
    /// Which lower-case letter he takes for the given one. Empty when he gives it up, which takes a second question: it
    /// is paid already.
    static platform::Task<std::string> Display(std::string given, std::set<std::string> lettersToChooseFrom,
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
    std::map<std::string, platform::Ref<platform::Node>> marks; // around the letter that is chosen
    std::string selectedLetter;
};

} // namespace client
