#pragma once

#include "modes/wordly/WordlyPlayButtons.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The leaderboard screen: the points for today's words, the best players, and the next word.
class WordlyLeaderboardView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    void OnShowing(bool back) override;

    /// One word of today.
    struct WordView {
        platform::Ref<StateSwitch> Switch;
        std::vector<platform::Ref<platform::Text>> Word, Points; // one for each background
        static void Describe(platform::Description& d) {
            d.Bind<&WordView::Switch, &WordView::Word, &WordView::Points>();
        }
    };

private:
    platform::Task<void> Setup();
    void ShowWords(const std::vector<WordlyActiveBoardWord>& words);
    void ShowLeaderboard();
    void Play(int gameBoardEtid);
    void OnHelpClicked();
    void OnHelpLeaderboardClicked();

    platform::Ref<ResourceWidget> CoinWidget;
    platform::Ref<TimeLeftLabel> TimerLabel;
    platform::Ref<EventLeaderboardWidget> ranking;
    platform::Ref<StateSwitch> BottomSwitch;
    platform::Ref<WordlyPlayButtons> playButtons;
    platform::Ref<platform::Text> MyTotalPoints;
    std::vector<WordView> WordsOfTheDay;
};

/// Explains the points for a word by the number of guesses.
class WordlyLeaderboardHelpDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    std::vector<platform::Ref<platform::Text>> PointsPerGuess; // for a word found with guess 1, 2, 3…
    platform::Ref<platform::Text> ZeroPointGuess;
};

} // namespace client
