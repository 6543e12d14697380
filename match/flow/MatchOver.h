#pragma once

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

    /// One that the player could go on with; empty for none.
    std::string OtherMatch() const;

private:
    void OnCreated() override;
    void OnGameOverStatsButtonClicked();
    void OnNextMatchClicked() { Leave(MatchExit::NextMatch); }
    void OnBackToLobbyClicked() { Leave(MatchExit::Lobby); }
    void Leave(MatchExit exit) { WrapErrors(HandleClose(exit)); }
    platform::Task<void> HandleClose(std::optional<MatchExit> exit);
    /// Once, after a match that he has won.
    static platform::Errand<void> AskForRating();

    platform::Ref<GameOverOverlay> overlay;
    platform::Ref<platform::Text> GameEndText;
    platform::Ref<platform::Node> GameOverBottom, NextMatchButton, LobbyButton;
    std::optional<MatchResult> result;
};

} // namespace client
