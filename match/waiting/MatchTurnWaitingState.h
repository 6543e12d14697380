#pragma once

#include "match/board/TurnProgressBar.h"
#include "platform/draw/Text.h"

namespace client {

class EndTurnVideo;
class NativeAdView;
class PlayerProfilePic;
class StateSwitch;
class WackyModeStanding;

class MatchTurnWaitingState : public platform::Component {
public:
    /// Sent when the player leaves the match, with the destination.
    platform::Signal<MatchExit> exitChosen;

    void Setup(const Match& match, const game::QuibbletGameState& state, bool hasNextMatch);
    /// Updates the buttons that lead to the next match or to a new one. `hasNextMatch`: whether another match is
    /// waiting for the player's turn. Call this whenever that has changed.
    void UpdateNextMatch(bool hasNextMatch);
    /// Shows the opponent's picture, and a text that tells whether the opponent is playing right now (`isLive`). If the
    /// match is complete, the text tells its result instead.
    void ShowOpponent(const Match& match, bool isLive);
    /// Shows how far the turn has advanced other features, such as achievements. Fills one progress bar after another.
    /// If there are more features than bars, shows the remaining features in the first bars again. In a duel, shows
    /// nothing.
    platform::Task<void> ShowProgress(std::vector<TurnProgress> progress);
    /// Shows the play button, and completes when the player taps it. In a duel, shows no button and completes at once.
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
    /// Whether to offer the solo puzzle, which the player can solve while waiting.
    bool HasSoloPuzzle() const;
    void OnPlayClicked() { playClicked.Resolve(); }
    void PlaceAd();
    void OnNextMatchClicked() { exitChosen(MatchExit::NextMatch); }
    void OnNewMatchClicked() { exitChosen(MatchExit::NewMatch); }
    void OnLobbyClicked() { exitChosen(MatchExit::Lobby); }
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
