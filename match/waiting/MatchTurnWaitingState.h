#pragma once

#include "match/board/TurnProgressBar.h"
#include "platform/draw/Text.h"

namespace client {

class EndTurnVideo;
class NativeAdView;
class PlayerProfilePic;
class StateSwitch;
class WackyModeStanding;

/// Shown during the opponent's turn: who plays, the score of the last turn, and what the player can do meanwhile. In a
/// duel it only shows who plays, since a player who leaves loses the match.
class MatchTurnWaitingState : public platform::Component {
public:
    /// Sent when the player leaves the match, with the destination.
    platform::Signal<MatchExit> exitChosen;

    void Setup(const Match& match, const game::QuibbletGameState& state, bool hasNextMatch);
    /// Updates the buttons if other matches start or stop waiting for the player.
    void UpdateNextMatch(bool hasNextMatch);
    /// Shows the opponent. `isLive`: the opponent is playing right now.
    void ShowOpponent(const Match& match, bool isLive);
    /// Shows the progress that the turn made in other features, one after the other. If there are more bars than fit,
    /// later ones replace earlier ones.
    platform::Task<void> ShowProgress(std::vector<TurnProgress> progress);
    /// Shows a button that opens the opponent's reply. Completes when the player presses it; in a duel, at once. Called
    /// only in an experiment, when the reply has arrived.
    platform::Task<void> ShowPlayButton();
    /// Waits until no video is running. Returns whether a video was running.
    platform::Task<bool> AwaitW2ECompleteIfShowing();

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void ShowButtons();
    void UpdateNotificationButton();
    bool HasLargeAd() const;
    void MakeRoomForBoard();
    /// Whether a solo puzzle is waiting, to be played meanwhile.
    bool HasSoloPuzzle() const;
    void OnPlayClicked() { playClicked.Resolve(); }
    void PlaceAd();
    void OnNextMatchClicked() { exitChosen(MatchExit::NextMatch); }
    void OnNewMatchClicked() { exitChosen(MatchExit::NewMatch); }
    void OnLobbyClicked() { exitChosen(MatchExit::Lobby); }
    /// Asks for the permission to send notifications when it is the player's turn. The button's text then shows the
    /// answer.
    void OnNotificationsClicked() { WrapErrors(AskForNotificationPermission()); }
    platform::Task<void> AskForNotificationPermission();
    /// Opens the solo puzzle.
    void OnNextMatchSoloClicked();

    platform::Ref<PlayerProfilePic> WaitingForPlayerProfile;
    platform::Ref<platform::Text> AwaitingPlayerTextLabel, TurnSummaryLabel, NotificationButtonText;
    platform::Ref<platform::Node> LiveMark, NextMatchButton, NewMatchButton, LobbyButton, SoloPlace, SoloButton,
        AdRectangle, NotificationButton;
    platform::Ref<EndTurnVideo> Video;
    platform::Ref<StateSwitch> headerSwitch;     // states: simple, normal
    platform::Ref<StateSwitch> playButtonSwitch; // states: waiting, play
    platform::Ref<WackyModeStanding> wackyModeStanding;
    platform::Ref<platform::Node> wackyNewMatchButton, wackyNewMatchIcon;
    platform::Ref<NativeAdView> NativeAd;
    platform::Ref<platform::Node> ProgressRow;
    std::vector<platform::Ref<TurnProgressBar>> Progress;

    platform::Promise<void> playClicked;
    bool isWacky = false, isDuel = false, hasNextMatch = false;
    bool hasProgress = false, hadLargeAd = false, hasEnabledNotifications = false;
    platform::Seconds nextUpdate{0};
};

} // namespace client
