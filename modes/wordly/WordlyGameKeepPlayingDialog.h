#pragma once

#include "modes/wordly/WordlyManager.h"
#include "modes/wordly/WordlyPlayButtons.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"
#include "ui/widgets/WordTiles.h"

namespace client {

/// Offers today's next word. In the leaderboard variant, also shows the results of today's words.
class WordlyGameKeepPlayingDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player continues with the next board, which is paid for by then. `lastWord` is the word that
    /// just ended.
    static platform::Task<bool> Display(NextWordlyBoard next, WordlyActiveBoardWord lastWord);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ShowDay();

    platform::Ref<StateSwitch> VariantSwitch;
    platform::Ref<platform::Text> header, LeaderboardPillText;
    platform::Ref<TimeLeftLabel> nextPuzzleTimerText;
    platform::Ref<platform::Node> answer, HardMode;
    platform::Ref<WordTiles> correctWordTiles;
    platform::Ref<WordlyPlayButtons> playButtons;
    std::vector<platform::Ref<StateSwitch>> LeaderboardGameSwitches; // one for each board of the day
};

} // namespace client
