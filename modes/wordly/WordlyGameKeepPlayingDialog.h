#pragma once

#include "modes/wordly/WordlyManager.h"
#include "modes/wordly/WordlyPlayButtons.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"
#include "ui/widgets/WordTiles.h"

namespace client {

/// Offers the next of today's words. If the daily leaderboard is running, also shows the results of today's words so
/// far.
class WordlyGameKeepPlayingDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player accepted the board `next` and paid its price.
    static platform::Task<bool> Display(NextWordlyBoard next, WordlyActiveBoardWord lastWord);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ShowWordsOfTheDay();

    platform::Ref<StateSwitch> VariantSwitch;
    platform::Ref<platform::Text> header, LeaderboardPillText;
    platform::Ref<TimeLeftLabel> nextPuzzleTimerText;
    platform::Ref<platform::Node> answer, HardMode;
    platform::Ref<WordTiles> correctWordTiles;
    platform::Ref<WordlyPlayButtons> playButtons;
    std::vector<platform::Ref<StateSwitch>> LeaderboardGameSwitches; // results of today's boards; the rest are hidden
};

} // namespace client
