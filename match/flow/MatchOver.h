#pragma once

#include "match/game_over/GameOverBottomOverlay.h"
#include "match/game_over/GameOverOverlay.h"
#include "match/turn/BoardPart.h"

namespace client {

/// What follows when a match is over: it is noted, the player sees how it ended, and chooses what comes next. The
/// finished board can be looked at as long as he likes.
class MatchOver : public BoardPart {
public:
    platform::Signal<MatchExit> chosen;

    platform::Task<void> ShowMatchOverState();
    void Hide();
    /// Whether it was open.
    bool CloseOverlay();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnGameOverStatsButtonClicked();
    /// After a match by odd rules: a dialog that goes by itself, then the board with the result above it.
    platform::Task<void> ShowWackyMatchOverState();
    /// From a puzzle of the day.
    bool LeadsHome() const;
    /// Whether another match waits for him, to which the board leads.
    bool HasNextMatch() const;
    /// Whether there is any other to go on with, whoever is to move there. The result leads to it.
    bool HasOtherMatch() const;
    /// The opponent may have begun to play again, or have given it up.
    void FollowHisWish();
    void Leave(MatchExit exit) { WrapErrors(HandleClose(exit)); }
    platform::Task<void> HandleClose(std::optional<MatchExit> exit);
    /// Before whoever has seen the result for the first time goes on. `isLive`: the other one waits for him, or will.
    platform::Task<void> AskWhatFollows(bool isLive);
    /// Once, after a match that he has won.
    static platform::Errand<void> AskForRating();
    /// Who goes home from his first matches may be asked whether he wants no more lessons. Whether he stays.
    platform::Task<bool> IsHeldByLessons() const;
    /// Which of the matches that a newcomer plays one after another this is; -1 for others, as nobody is challenged
    /// again unasked.
    int CountFirstMatches() const;

    platform::Ref<GameOverOverlay> overlay;
    platform::Ref<GameOverBottomOverlay> GameOverBottom;
    std::optional<MatchResult> result;
};

} // namespace client
