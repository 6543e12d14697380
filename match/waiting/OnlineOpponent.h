#pragma once

#include "match/rules/MatchHooks.h"
#include "match/waiting/Opponent.h"
#include "platform/scene/Canvas.h"

namespace client {

class BotMatchList;
class MatchTurnWaitingState;

/// The opponent in an online match: a person on another device, or one of the service's bots.
class OnlineOpponent : public Opponent {
public:
    /// Sent when the player leaves the match during the opponent's turn. The argument says where the player goes next.
    platform::Signal<MatchExit> exitChosen;

    bool PlaysIn(const Match& match) const override;
    platform::Task<void> TakeTurn() override;

    platform::Task<void> PrepareDuelTurn();

    /// Shows how the last turn of a match has advanced other features, such as achievements. Call this before the
    /// match's result is shown.
    platform::Task<void> ShowLastProgress();

    /// Shows whether the opponent is playing right now. Has no effect in duels and during the player's own turn.
    void ShowLiveDisplay(bool isLive);

    /// Whether a dialog, the chat or a lesson is open. In that case, the opponent's turn is shown only after the player
    /// has closed it.
    bool IsPlayerBusy() const;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void UpdateFromMatch();
    void OnJourneyClicked();
    void PopulateWaitingOverlay();
    /// Shows the opponent, and whether the opponent has the match open right now.
    void ShowOpponentStatus(const Match& match);
    /// Whether the opponent has played, or the match has ended, since the board was last updated.
    bool HasMatchAdvanced() const;
    /// Shows an opponent who has just joined the match and has not taken a turn yet.
    platform::Task<void> ShowJoinedOpponent(Match match);
    /// Loads the match again after the opponent has played, and updates the board. May show an ad first. Returns false
    /// if the board cannot be loaded.
    platform::Task<bool> BeginLiveReload(Match match, bool hasWatched);
    /// After the opponent's reply, waits until no dialog, chat or lesson covers the board. If a rewarded video is still
    /// running then, also waits for its end. Returns whether a video was running.
    platform::Task<bool> AwaitPlayerReady();
    /// Returns how long to delay a bot's reply that has already arrived, so that the bot seems to need time for its
    /// turn. Returns 0 for players who are not in the experiment.
    std::chrono::milliseconds SimulatedBotDelay(const game::QuibbletGameState& newState) const;

    platform::Ref<MatchTurnWaitingState> NotYourTurnOverlay;
    platform::Ref<client::BotMatchList> BotMatchList;
    platform::Ref<platform::Node> DuelJourneyFtueStartOverlay;
    std::optional<TurnSummary> lastTurn; // the turn that the player has just taken, until the waiting screen opens
    platform::Promise<void> matchAdvanced;
    platform::Seconds lastWaitingMatchPollTime{0}, liveOverlayStartTime{0};
    platform::Time waitingSince;
    bool isLiveOverlayVisible = false, hasJustPlayed = false;
};

} // namespace client
