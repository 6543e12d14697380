#include "modes/wordly/WordlyGameOverDialog.h"

#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> WordlyGameOverDialog::Display(WordlyActiveBoardWord word) {
    return ShowForAnswer<bool>("UI/Wordly/WordlyGameOverDialog", std::move(word));
}

void WordlyGameOverDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyGameOverDialog::nextPuzzleTimerText, &WordlyGameOverDialog::correctWordTiles,
           &WordlyGameOverDialog::timerContainer, &WordlyGameOverDialog::playAgainButton,
           &WordlyGameOverDialog::OnContinueClicked, &WordlyGameOverDialog::OnPlayAgainClicked>();
}

void WordlyGameOverDialog::Show() {
    const auto& word = GetSubject<WordlyActiveBoardWord>();
    correctWordTiles->SetWord(word.word);
    SafeSetActive(playAgainButton, !word.period);
    SafeSetActive(timerContainer, word.period.has_value());
    if (word.period)
        nextPuzzleTimerText->Show(
            {.End = word.period->end, .TextKey = "wordly_next_word", .Format = &TimeLeftLabel::TwoParts});
}

} // namespace client
