#pragma once

#include "match/board/TurnProgressBar.h"
#include "platform/draw/Text.h"

namespace client {

class EndTurnVideo;
class NativeAdView;
class PlayerProfilePic;
class StateSwitch;
class WackyModeStanding;

/// While somebody else has the turn: who, what the last turn brought, and what the player could do meanwhile. In a duel
/// the answer comes within seconds, and who leaves has lost: there it only says who plays.
class MatchTurnWaitingState : public platform::Component {
public:
    /// He would rather play on elsewhere.
    platform::Signal<MatchExit> chosen;

    void Setup(const Match& match, const game::QuibbletGameState& state, bool hasNextMatch);
    /// Others may begin to wait for him meanwhile.
    void FollowNextMatch(bool hasNextMatch);
    /// The opponent may be playing just now.
    void ShowOpponent(const Match& match, bool isLive);
    /// What his turn has moved elsewhere, one after the other. Later ones push the first up.
    platform::Task<void> ShowProgress(std::vector<TurnProgress> moved);
    /// An experiment: the answer is there, and he says when he wants to see it.
    platform::Task<void> ShowPlayButton();
    /// Ends when no video runs any more; whether there was one.
    platform::Task<bool> AwaitW2ECompleteIfShowing();

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void ShowButtons();
    void ShowBell();
    bool HasLargeAd() const;
    void MakeRoomForBoard();
    /// The player's own, which he could play meanwhile.
    bool HasPuzzle() const;
    void OnPlayClicked() { playClicked.Resolve(); }
    void PlaceAd();
    void OnNextMatchClicked() { chosen(MatchExit::NextMatch); }
    void OnNewMatchClicked() { chosen(MatchExit::NewMatch); }
    void OnLobbyClicked() { chosen(MatchExit::Lobby); }
    /// He wants to hear when it is his turn. What becomes of that stands in the button's place.
    void OnBellClicked() { WrapErrors(Ring()); }
    platform::Task<void> Ring();
    /// The player's own puzzle, while the other one takes his time.
    void OnNextMatchSoloClicked();

    platform::Ref<PlayerProfilePic> WaitingForPlayerProfile;
    platform::Ref<platform::Text> AwaitingPlayerTextLabel, TurnSummaryLabel, BellText;
    platform::Ref<platform::Node> LiveMark, NextMatchButton, NewMatchButton, LobbyButton, SoloPlace, SoloButton,
        AdRectangle, Bell;
    platform::Ref<EndTurnVideo> Video;
    platform::Ref<StateSwitch> headerSwitch;     // simple, normal
    platform::Ref<StateSwitch> playButtonSwitch; // waiting, play
    platform::Ref<WackyModeStanding> wackyModeStanding;
    platform::Ref<platform::Node> wackyNewMatchButton, wackyNewMatchIcon;
    platform::Ref<NativeAdView> NativeAd;
    platform::Ref<platform::Node> ProgressRow;
    std::vector<platform::Ref<TurnProgressBar>> Progress;

    platform::Promise<void> playClicked;
    bool isWacky = false, isDuel = false, hasNextMatch = false;
    bool hasProgress = false, hadLargeAd = false, hasRung = false;
    platform::Seconds nextLook{0};
};

} // namespace client
