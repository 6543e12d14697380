#pragma once

#include "modes/wordly/WordlyPlayButtons.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The leaderboard screen. Shows the player's points for today's words, the ranking, and a button for the next word.
class WordlyLeaderboardView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    void OnShowing(bool back) override;

    /// Shows one of today's words.
    struct WordView {
        platform::Ref<StateSwitch> Switch;
        // One text for each state of `Switch`, since the states have different backgrounds.
        std::vector<platform::Ref<platform::Text>> Word, Points;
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

/// Explains how many points a word earns, depending on the number of guesses.
class WordlyLeaderboardHelpDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    /// Points for a word found with one guess, with two guesses, and so on.
    std::vector<platform::Ref<platform::Text>> PointsPerGuess;
    platform::Ref<platform::Text> ZeroPointGuess;
};

} // namespace client
