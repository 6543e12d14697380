#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"
#include "ui/widgets/WordTiles.h"

namespace client {

/// Shows the player's statistics for a board, with a chart of the guesses needed. The player can share the last result.
class WordlyBoardStatsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(WordlyActiveBoardWord word);
    static void Describe(platform::Description& d);

    struct Parameters : AnswerDialogParams<bool> {
        WordlyActiveBoardWord activeWord;
    };
    /// The bar for the words found with a certain number of guesses. The last bar also includes all higher numbers.
    struct Bar {
        platform::Ref<platform::Node> bar;
        platform::Ref<platform::Image> barFill;
        platform::Ref<platform::Text> guessCountText;
        static void Describe(platform::Description& d) { d.Bind<&Bar::bar, &Bar::barFill, &Bar::guessCountText>(); }
    };

private:
    void Show() override;
    void ShowGraph(const google::protobuf::RepeatedField<int>& counts);
    void OnShareClicked();
    void OnHomeClicked() { Close(); }

    platform::Ref<platform::Node> wordCompleteContainer, timeStatItem, timerContainer, HardMode;
    platform::Ref<WordTiles> correctWordTiles;
    platform::Ref<TimeLeftLabel> nextPuzzleTimerText;
    platform::Ref<platform::Text> timeText, timeBestText, playedText, winPercText, streakText, streakBestText;
    std::vector<Bar> barItems;
};

} // namespace client
