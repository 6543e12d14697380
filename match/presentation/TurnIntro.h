#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// What the player sees before he may act: who plays, what the opponent did, and a button that starts his time. Until
/// he presses it a cover lies over the board, so that nobody reads the clues in advance.
class TurnIntro : public BoardPart {
public:
    /// The board is bound to another match. `isCovered`: this turn's intro begins with the cover.
    void Reset(bool isCovered);
    /// The pair of players at the start of a match; then the board is open for what the opponent did.
    platform::Task<void> DoTurnIntroIfNecessary();
    /// Shows the start button and waits until the player has started the turn.
    platform::Task<void> ShowCountDownTimer();

    void OnStartTurnClicked() { startClicked.Resolve(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    /// Whoever does not begin his turn in a live match has lost it in the end.
    void ShowTimeToStart();
    /// Whoever opens the game for the first time is on the board at once, where a lesson waits: no time runs yet.
    bool IsVeryFirstTurn() const;
    platform::Task<void> DoMatchIntroIfNecessary();
    platform::Task<void> ShowMatchSplash();
    /// In a match with somebody else.
    void ShowWinStreaks();
    platform::Task<void> CountUpSeconds();
    void ShowPreviousTurn();
    /// Of a board that has one.
    void ShowTheme();
    void FadePreviousScore(bool fadeIn);
    platform::Task<void> FadeCover(bool covered);

    platform::Ref<platform::OpacityGroup> BoardCover, StartMatchSplash, StartTurnSplash, PreviousTurnContainer;
    platform::Ref<PlayerProfilePic> SplashMyPic, SplashTheirPic;
    platform::Ref<platform::Text> SplashMyName, TimeRemainingText, PreviousTurnLabel, myWinStreakAmt, theirWinStreakAmt,
        SplashBoard, StartWithinText;
    platform::Ref<TextLabel> SplashTheirName;
    platform::Ref<platform::Image> ModeIcon; // of a match by other rules
    platform::Ref<platform::Image> TurnThemeIcon;
    platform::Ref<platform::Text> TurnThemeName;
    platform::Ref<platform::Node> TurnTheme, VsText, ClockArm, LastTurnText;
    platform::Promise<void> startClicked, hurry;
    std::int64_t secondsToStart = -1;
};

} // namespace client
