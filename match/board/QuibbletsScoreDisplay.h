#pragma once

#include "match/rules/MatchNews.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// Names, pictures and scores above the board. The scores shown are its own: they count up while a turn is presented.
class QuibbletsScoreDisplay : public BoardPart {
public:
    /// Back in line with the match. The opponent's turn that is still to be shown does not count yet.
    void SyncScore(const game::QuibbletTurn* unseen = nullptr);
    /// Where the result of a match by odd rules stays, until another match is opened.
    void DisplayWackyMatchOver(MatchEnding outcome);
    /// Never above what he has.
    void TickScoreUp(std::int64_t playerId, int amount);
    /// Where points fly that he has earned.
    platform::Ref<platform::Node> MarkerOf(std::int64_t playerId) const {
        return (playerId == Played().MyPlayerId() ? MyScore : TheirScore).front()->node;
    }
    /// The opponent's, in the style that he wears.
    void ShowOpponentName(TextLabel& label) const;
    /// Shows the player there, or his opponent, as everywhere else.
    void ShowPicture(PlayerProfilePic& place, bool isMine) const;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    /// Follows the match.
    void Follow();
    void ShowPlayers();
    std::string LookOfOpponent() const;
    void ShowScores();
    int ScoreOf(std::int64_t playerId) const;
    /// In a duel a ring around each picture shows how long that player has left; it is full again after any help.
    void DrawDuelTimer();
    void RunTheirTimer(std::int64_t seconds);
    /// The service tells how much more time the opponent was given.
    void FollowTheirTime(const Match& match);
    /// Who plays has a ring; with 0 nobody does. In a duel whoever has to wait is pale.
    void SetTurnOf(std::int64_t playerId);

    std::vector<platform::Ref<platform::Text>> MyScore, TheirScore;
    platform::Ref<platform::Text> MyProfileName;
    platform::Ref<TextLabel> TheirProfileName;
    std::vector<platform::Ref<PlayerProfilePic>> MyProfilePic, TheirProfilePic;
    platform::Ref<platform::Node> MyTurnRing, TheirTurnRing, TheirOnlineState;
    platform::Ref<platform::Node> NormalLayout, wackyModeOverLayout; // one of the two shows
    platform::Ref<StateSwitch> wackyModeStateSwitch;                 // won, lost, draw
    platform::Ref<platform::Image> MyDuelTimerFill, TheirDuelTimerFill;
    float fullTurn = 0, shownLeft = 0; // seconds of my own
    std::int64_t theirEnd = 0;         // as the service told last
    std::string shownLook;             // of the opponent, who may join later, or change it between two turns
    platform::Seconds nextLook{0};
    std::vector<platform::Ref<platform::OpacityGroup>> MyProfileCanvasGroup, TheirProfileCanvasGroup;
    int MyDisplayedScore = 0, TheirDisplayedScore = 0;
};

} // namespace client
