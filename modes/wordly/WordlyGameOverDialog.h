#pragma once

#include "modes/wordly/WordlyManager.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"
#include "ui/widgets/WordTiles.h"

namespace client {

/// The word that was not found, and when the next one comes.
class WordlyGameOverDialog : public AnswerDialog<bool> {
public:
    /// Whether the player wants another word; only boards that draw at random have one.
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
