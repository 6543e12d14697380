#pragma once

#include "match/rules/MatchNews.h"
#include "match/waiting/Opponent.h"
#include "platform/scene/Canvas.h"

namespace client {

class BotMatchList;
class MatchTurnWaitingState;

/// Somebody who plays elsewhere, or one of the service's computers. His turn is there as soon as the service tells of
/// it; where it cannot, we ask now and then.
class OnlineOpponent : public Opponent {
public:
    /// The player goes on with something else meanwhile.
    platform::Signal<MatchExit> chosen;

    bool PlaysIn(const Match& match) const override;
    platform::Task<void> TakeTurn() override;

    /// In a duel a computer that has the first turn takes its time for it; later there may be an ad between the turns.
    platform::Task<void> PlayDuelTurn();

    /// An experiment: what the turn that has ended the match has moved elsewhere, before it is told how it ended.
    platform::Task<void> ShowLastProgress();

    /// He has begun to play, or has gone again.
    void ShowLiveDisplay(bool isLive);

    /// What the player is in the middle of comes first: a dialog, the chat, a lesson.
    bool IsPlayerBusy() const;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void Follow();
    void OnJourneyClicked();
    void PopulateWaitingOverlay();
    /// Whether he plays now or has yet to come.
    void ShowWho(const Match& match);
    /// Whether the match has gone on since it was shown.
    bool HasNews() const;
    /// Somebody has taken the empty seat. He may be known before he plays.
    platform::Task<void> Welcome(Match match);
    /// Fetches the match as it is now. Whether it is on the board.
    platform::Task<bool> BeginLiveReload(Match match, bool hasWatched);
    /// Until he is free for the answer. Whether he has watched a video.
    platform::Task<bool> AwaitPlayer();
    /// An experiment: a computer's answer that is there at once lets one wait as long as he would have.
    std::chrono::milliseconds DelayOf(const game::QuibbletGameState& answer) const;

    platform::Ref<MatchTurnWaitingState> NotYourTurnOverlay;
    platform::Ref<client::BotMatchList> BotMatchList;
    platform::Ref<platform::Node> DuelJourneyFtueStartOverlay;
    std::optional<TurnNews> lastTurn; // until its progress was shown
    platform::Promise<void> news;
    platform::Seconds lastWaitingMatchPollTime{0}, liveOverlayStartTime{0};
    platform::Time waitingSince;
    bool isLiveOverlayVisible = false, hasJustPlayed = false;
};

} // namespace client
