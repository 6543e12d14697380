#include "modes/wordly/WordlyGameOverDialog.h"

#include "ui/SafeSetExtensions.h"

namespace client {

namespace {
struct GameOverParameters : AnswerDialogParams<bool> {
    WordlyActiveBoardWord word;
};
} // namespace

platform::Task<bool> WordlyGameOverDialog::Display(WordlyActiveBoardWord word) {
    auto parameters = std::make_shared<GameOverParameters>();
    parameters->AssetName = "UI/Wordly/WordlyGameOverDialog";
    parameters->word = std::move(word);
    return ShowForAnswer(std::move(parameters));
}

void WordlyGameOverDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyGameOverDialog::nextPuzzleTimerText, &WordlyGameOverDialog::correctWordTiles,
           &WordlyGameOverDialog::timerContainer, &WordlyGameOverDialog::playAgainButton,
           &WordlyGameOverDialog::OnContinueClicked, &WordlyGameOverDialog::OnPlayAgainClicked>();
}

void WordlyGameOverDialog::Show() {
    const auto& word = ParametersAs<GameOverParameters>().word;
    correctWordTiles->SetWord(word.word);
    SafeSetActive(playAgainButton, !word.period);
    SafeSetActive(timerContainer, word.period.has_value());
    if (word.period)
        nextPuzzleTimerText->Show(
            {.End = word.period->end, .TextKey = "wordly_next_word", .Format = &TimeLeftLabel::TwoParts});
}

} // namespace client
