#pragma once

#include "match/rules/MatchHooks.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// Names, pictures and scores above the board. The displayed scores count up while a turn is shown.
class QuibbletsScoreDisplay : public BoardPart {
public:
    /// Shows the scores of the match. Leaves out the points of `unseenTurn`, an opponent's turn that has not been shown
    /// yet.
    void SyncScore(const game::QuibbletTurn* unseenTurn = nullptr);
    /// Shows the result of a wacky match until another match is opened.
    void DisplayWackyMatchOver(MatchEnding outcome);
    /// Adds `amount` to the displayed score, but never exceeds the real score.
    void TickScoreUp(std::int64_t playerId, int amount);
    /// Returns the node to which the player's earned points fly.
    platform::Ref<platform::Node> ScoreNodeOf(std::int64_t playerId) const {
        return (playerId == Model().MyPlayerId() ? MyScore : TheirScore).front()->node;
    }
    /// Writes the opponent's name in its cosmetic style.
    void ShowOpponentName(TextLabel& label) const;
    /// Shows the picture of the player or of the opponent.
    void ShowPicture(PlayerProfilePic& picture, bool isMine) const;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void UpdateFromMatch();
    void ShowPlayers();
    std::string MakeOpponentKey() const;
    void ShowScores();
    int ScoreOf(std::int64_t playerId) const;
    void DrawDuelTimer();
    void AnimateOpponentTimer(std::int64_t seconds);
    /// Refills the opponent's ring when the service has extended the opponent's time.
    void ExtendTheirTimer(const Match& match);
    /// Puts a ring around the picture of the active player; with `playerId` 0, around neither. In a duel the picture of
    /// the waiting player is dimmed.
    void ShowActivePlayer(std::int64_t playerId);

    std::vector<platform::Ref<platform::Text>> MyScore, TheirScore;
    platform::Ref<platform::Text> MyProfileName;
    platform::Ref<TextLabel> TheirProfileName;
    std::vector<platform::Ref<PlayerProfilePic>> MyProfilePic, TheirProfilePic;
    platform::Ref<platform::Node> MyTurnRing, TheirTurnRing, TheirOnlineState;
    platform::Ref<platform::Node> NormalLayout, wackyModeOverLayout; // only one of the two is visible
    platform::Ref<StateSwitch> wackyModeStateSwitch;                 // states: won, lost, draw
    platform::Ref<platform::Image> MyDuelTimerFill, TheirDuelTimerFill;
    /// `fullRingSeconds`: the time left at which the ring of the player's timer is full. `shownSecondsLeft`: the time
    /// left that the ring shows now.
    float fullRingSeconds = 0, shownSecondsLeft = 0;
    std::int64_t opponentExpiresOn = 0; // the opponent's deadline for the turn, as last sent by the service
    std::string shownOpponentKey;       // the opponent's name and cosmetics as last drawn, to detect changes
    platform::Seconds nextUpdate{0};
    std::vector<platform::Ref<platform::OpacityGroup>> MyProfileCanvasGroup, TheirProfileCanvasGroup;
    int MyDisplayedScore = 0, TheirDisplayedScore = 0;
};

} // namespace client
