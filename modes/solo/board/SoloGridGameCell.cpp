#include "modes/solo/board/SoloGridGameCell.h"

#include "app/HapticsManager.h"
#include "modes/solo/rules/SoloCommands.h"
#include "platform/motion/Move.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ease;
using platform::Seconds;
using platform::Task;
using std::chrono::milliseconds;
using namespace std::chrono_literals;

void SoloGridGameCell::Describe(platform::Description& d) {
    d.Bind<&SoloGridGameCell::LetterContainer, &SoloGridGameCell::SelectedSwitch, &SoloGridGameCell::LetterSwitch,
           &SoloGridGameCell::EnteredLetter, &SoloGridGameCell::AnimationEnteredLetter,
           &SoloGridGameCell::RevealedMarker, &SoloGridGameCell::AnimationContainer>();
}

void SoloGridGameCell::Init(const game::SoloBoard& board, int cellIndex, std::function<void(int)> tapped) {
    index = cellIndex;
    onTapped = std::move(tapped);
    const auto& cell = game::CellAt(board, index);
    const auto hint = [&](int id) { return cell.is_hint_cell() && id >= 0 ? &board.hints(id) : nullptr; };
    if (cell.is_hint_cell() && !clues) clues = ClueCell::MakeIn(*node);
    SafeSetActive(clues, cell.is_hint_cell());
    if (cell.is_hint_cell())
        clues->Show(hint(cell.hint_id_horizontal()), hint(cell.hint_id_vertical()), GetLocale(board));
    SafeSetActive(LetterContainer, game::IsLetterCell(cell));
    SafeSetActive(AnimationContainer, false);
    SetSelection(Selection::None);
    Render(board);
}

void SoloGridGameCell::Render(const game::SoloBoard& board) {
    const auto& cell = game::CellAt(board, index);
    if (!game::IsLetterCell(cell)) return;
    LetterSwitch->SetState(game::IsRevealWrongActive(board) && game::IsWrong(cell) ? "wrong" : "normal");
    SafeSetText(EnteredLetter, cell.entered_letter());
    SafeSetText(AnimationEnteredLetter, cell.entered_letter());
    SafeSetActive(RevealedMarker, cell.isrevealed() || cell.islocked());
}

void SoloGridGameCell::SetSelection(Selection selection) {
    static constexpr const char* states[] = {"none", "highlight", "select"};
    SelectedSwitch->SetState(states[int(selection)]);
}

void SoloGridGameCell::OnPointerClick(platform::PointerEvent&) {
    if (!onTapped) return;
    onTapped(index);
    PlayExpression(HapticsExpression::ImpactLight);
}

void SoloGridGameCell::PlayEnterLetterTween() {
    letterTween.Stop();
    EnteredLetter->node->SetScale(.0001f);
    letterTween = platform::ScaleTo(*EnteredLetter->node, 1, {Seconds(.2), Ease::OutBack});
}

void SoloGridGameCell::OnDisabled() {
    letterTween.Finish();
    SafeSetActive(AnimationContainer, false);
}

Task<void> SoloGridGameCell::FadeHighlight(milliseconds duration) {
    AnimationContainer->opacity = 0;
    AnimationContainer->node->SetActive(true);
    AnimationContainer->node->SetScale(1);
    co_await platform::FadeTo(*AnimationContainer, 1, {Seconds(.2), Ease::InSine});
    co_await platform::Wait(duration);
    co_await platform::FadeTo(*AnimationContainer, 0, {Seconds(.2), Ease::OutSine});
    AnimationContainer->node->SetActive(false);
}

Task<void> SoloGridGameCell::PlayHintSolvedFeedback(int letterIndex, int numLetters) {
    constexpr auto letterDelay = 150ms;
    const auto highlight = FadeHighlight(letterDelay * numLetters + 600ms);
    co_await platform::Wait(200ms + letterDelay * letterIndex);
    platform::PunchScale(*AnimationContainer->node, {.1f, .1f, .1f}, Seconds(.3), {1, 1});
    co_await highlight;
}

Task<void> SoloGridGameCell::PlayCellRevealedFeedback(milliseconds delay, milliseconds longestDelay) {
    co_await platform::Wait(delay);
    co_await FadeHighlight(longestDelay - delay + 200ms);
}

} // namespace client
