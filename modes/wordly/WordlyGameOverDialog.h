#pragma once

#include "modes/wordly/WordlyManager.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"
#include "ui/widgets/WordTiles.h"

namespace client {

/// Shown when the player did not find the word. Shows the answer, and for a daily word the time until the next one.
class WordlyGameOverDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player wants to play another word. Only boards with random words offer this.
    static platform::Task<bool> Display(WordlyActiveBoardWord word);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnContinueClicked() { Close(); }
    void OnPlayAgainClicked() { CloseWith(true); }

    platform::Ref<TimeLeftLabel> nextPuzzleTimerText;
    platform::Ref<WordTiles> correctWordTiles;
    platform::Ref<platform::Node> timerContainer, playAgainButton;
};

} // namespace client
