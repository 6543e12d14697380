#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// Covers the board until the player starts the clock, so that the clues cannot be read in advance.
class TurnIntro : public BoardPart {
public:
    /// Prepares the screen for another match: hides the splash screens, and covers or uncovers the board.
    void Reset(bool isCovered);
    /// Before the player's first turn, shows the intro of the match. If the opponent has taken the last turn, then
    /// uncovers the board, so that the player can watch that turn.
    platform::Task<void> DoTurnIntroIfNecessary();
    /// Shows the start button and waits until the player has started the turn. In the first turn of a new player's
    /// first match, only uncovers the board.
    platform::Task<void> ShowCountDownTimer();

    void OnStartTurnClicked() { startClicked.Resolve(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    /// Shows how much time is left to begin the turn in a duel against a person.
    void ShowTimeToStart();
    /// Whether this is the first turn of a new player's first match.
    bool IsVeryFirstTurn() const;
    platform::Task<void> DoMatchIntroIfNecessary();
    platform::Task<void> ShowMatchSplash();
    /// In online matches, shows the winning streaks of both players and the size of the board.
    void ShowWinStreaks();
    /// Animates the number from 0 to the turn's time limit.
    platform::Task<void> CountUpSeconds();
    void ShowPreviousTurn();
    /// Shows the theme of the board, if it has one.
    void ShowTheme();
    void FadePreviousScore(bool fadeIn);
    platform::Task<void> FadeCover(bool isCovered);

    platform::Ref<platform::OpacityGroup> BoardCover, StartMatchSplash, StartTurnSplash, PreviousTurnContainer;
    platform::Ref<PlayerProfilePic> SplashMyPic, SplashTheirPic;
    platform::Ref<platform::Text> SplashMyName, TimeRemainingText, PreviousTurnLabel, myWinStreakAmt, theirWinStreakAmt,
        SplashBoard, StartWithinText;
    platform::Ref<TextLabel> SplashTheirName;
    platform::Ref<platform::Image> ModeIcon; // icon of the wacky mode; hidden in other matches
    platform::Ref<platform::Image> TurnThemeIcon;
    platform::Ref<platform::Text> TurnThemeName;
    platform::Ref<platform::Node> TurnTheme, VsText, ClockArm;
    platform::Ref<platform::Node> LastTurnText; // announces the final turn of the match
    platform::Promise<void> startClicked, splashSkipped;
    std::int64_t secondsToStart = -1;
};

} // namespace client
