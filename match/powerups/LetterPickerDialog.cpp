#include "match/powerups/LetterPickerDialog.h"

#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/input/PointerEvents.h"
#include "platform/motion/Move.h"
#include "platform/scene/Arrangers.h"
#include "platform/scene/Engine.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace client {

using platform::Seconds;
using platform::Task;

namespace {

struct SuperSwapPickLetterDialogParameters : AnswerDialogParams<std::string> {
    std::string replacedLetter;
    std::set<std::string> lettersToChooseFrom;
    bool paidWithCoins = false;
};

constexpr float bagDistance = 316; // distance from the tray down to the bag

} // namespace

Task<std::vector<int>> LetterPickerDialog::Display(Options options) {
    return ShowForAnswer<std::vector<int>>("UI/Match/LetterPickerDialog", std::move(options));
}

void LetterPickerDialog::Describe(platform::Description& d) {
    using Dialog = LetterPickerDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::letters, &Dialog::CoinCost, &Dialog::CoinPrice, &Dialog::BagLabel, &Dialog::CloseButton,
           &Dialog::SwapButton, &Dialog::OnSwapClicked>();
}

void LetterPickerDialog::Show() {
    const auto& options = GetSubject<LetterPickerDialog::Options>();
    for (int i = 0; i < int(letters.size()); ++i) {
        const bool hasLetter = i < int(options.Letters.size());
        letters[i].button->node->SetActive(hasLetter);
        if (!hasLetter) continue;
        letters[i].letter->SetText(ToUpper(options.Letters[i]));
        letters[i].button->tapped.Add(*this, [this, i] { SetChosen(i, !chosen.contains(i)); });
        auto& touches = *letters[i].button->node->Get<platform::PointerEvents>();
        touches.drag.Add(*this, [this, i](platform::PointerEvent& event) { DragLetter(i, event.position); });
        touches.dragEnd.Add(*this, [this, i](platform::PointerEvent&) {
            SetChosen(i, letters[i].button->node->AnchoredPosition().y < -bagDistance / 2);
        });
    }
    const auto price = options.Payment ? options.Payment->Price() : std::nullopt;
    const bool takesCoins = price && price->Etid == game::KnownETs::Coins;
    CoinPrice->SetActive(takesCoins);
    if (takesCoins) CoinCost->SetText(FormatNumber(price->Amount));
    CloseButton->SetActive(options.CanClose);
    BagLabel->SetText(Loc::alize(game::General, options.IsSingle ? "swap_panel_bag_one" : "swap_panel_bag"));
    SwapButton->interactable = false;
}

void LetterPickerDialog::DragLetter(int index, platform::Vec2 finger) {
    auto& letter = *letters[index].button->node;
    StopTweens(letter);
    const auto place = platform::Engine::Get().ScreenToWorld(finger);
    letter.SetWorldPosition({place.x, place.y, letter.WorldPosition().z});
    letter.Parent()->Parent()->Get<platform::Row>()->SetEnabled(false); // keeps the other letters in their places
    letter.Parent()->SetAsLastSibling();                                // drawn over its neighbours
}

void LetterPickerDialog::SetChosen(int index, bool isChosen) {
    if (isChosen && GetSubject<LetterPickerDialog::Options>().IsSingle) chosen.clear();
    isChosen ? void(chosen.insert(index)) : void(chosen.erase(index));
    PlayClip(isChosen ? "TrashIn" : "LetterSnap");
    for (int i = 0; i < int(letters.size()); ++i)
        MoveTo(*letters[i].button->node, {0, chosen.contains(i) ? -bagDistance : 0},
               {Seconds(.2), platform::Ease::OutCubic});
    SwapButton->interactable = !chosen.empty(); // otherwise the player would pay for an empty choice
}

Task<void> LetterPickerDialog::PayAndClose() {
    const ReentrancyGuard guard(isBusy);
    const auto& payment = GetSubject<LetterPickerDialog::Options>().Payment;
    if (!guard || (payment && !co_await Pay(*payment))) co_return;
    CloseWith({chosen.begin(), chosen.end()});
}

void LetterPickerDialog::OnEscapePressed() {
    if (GetSubject<LetterPickerDialog::Options>().CanClose) Close();
}

Task<std::string> SuperSwapPickLetterDialog::Display(std::string replacedLetter,
                                                     std::set<std::string> lettersToChooseFrom, bool paidWithCoins) {
    auto parameters = std::make_shared<SuperSwapPickLetterDialogParameters>();
    parameters->AssetName = "UI/Match/SuperSwapPickLetterDialog";
    parameters->replacedLetter = std::move(replacedLetter);
    parameters->lettersToChooseFrom = std::move(lettersToChooseFrom);
    parameters->paidWithCoins = paidWithCoins;
    return ShowForAnswer(std::move(parameters));
}

void SuperSwapPickLetterDialog::Describe(platform::Description& d) {
    using Dialog = SuperSwapPickLetterDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::letterItemTemplate, &Dialog::continueButton, &Dialog::givenLetter, &Dialog::newTile,
           &Dialog::newLetter, &Dialog::OnCancelClicked, &Dialog::OnContinueClicked>();
}

void SuperSwapPickLetterDialog::Show() {
    const auto& selectableLetters = ParametersAs<SuperSwapPickLetterDialogParameters>().lettersToChooseFrom;
    givenLetter->SetText(ToUpper(ParametersAs<SuperSwapPickLetterDialogParameters>().replacedLetter));
    continueButton->interactable = false;
    for (char c = 'a'; c <= 'z'; ++c) {
        const std::string letter(1, c);
        auto& item = platform::Copy(*letterItemTemplate->node, letterItemTemplate->node->Parent());
        item.SetName("letter_" + letter);
        item.SetActive(true);
        item.Find("caption")->Get<platform::Text>()->SetText(ToUpper(letter));
        auto& button = *item.Get<GameButton>();
        button.interactable = selectableLetters.contains(letter);
        marks[letter] = item.Find("mark");
        button.tapped.Add(*this, [this, letter] {
            if (!selectedLetter.empty()) marks[selectedLetter]->SetActive(false);
            marks[letter]->SetActive(true);
            newTile->SetActive(true);
            newLetter->SetText(ToUpper(letter));
            selectedLetter = letter;
            continueButton->interactable = true;
        });
    }
}

Task<void> SuperSwapPickLetterDialog::CancelConfirm() {
    const bool paidWithCoins = ParametersAs<SuperSwapPickLetterDialogParameters>().paidWithCoins;
    const bool isSure = co_await ConfirmDialog::Display(
        ConfirmDisposition::Warning, Loc::alize(game::General, "super_swap_cancel_title"),
        Loc::alize(game::General, paidWithCoins ? "super_swap_cancel_coins" : "super_swap_cancel_body"),
        Loc::alize("super_swap_cancel_keep"), Loc::alize("super_swap_cancel_choose"));
    if (isSure) CloseWith("");
}

} // namespace client
