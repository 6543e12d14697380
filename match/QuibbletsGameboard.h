#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// The board on which a match is played, for whoever shows one. Each duty has a part of its own on the same node, on
/// one of the floors below: `flow` has the match as a whole, `board` what lies there, `turn` what is played. A part
/// reaches down alone; see docs/board.md.
class QuibbletsGameboard : public BoardPart {
public:
    /// Binds the board to a match, with the turn as the player left it. Then call StartGameLoop.
    void RenderGameboard(Match match, game::QuibbletGameState state);
    /// A turn begins. Whatever still runs of an earlier one ends. A lesson may say which letters the
    /// tray gets.
    void StartGameLoop(std::vector<std::string> initialTrayContents = {});
    /// The player leaves: the turn is saved, everything stops.
    void ExitMatchView();
    /// The match was left, or is over and was looked at. Says where the player goes.
    platform::Signal<MatchExit>& MatchDone() const;
    /// Another match that the player could go on with; empty for none.
    std::string NextMatch() const;
    using BoardPart::Played;

    /// Whether the player goes elsewhere, whatever leads there: a duel that is left is given up, so he is asked.
    platform::Task<bool> MayLeave();
    void OnBackClicked();
    /// Closes what is open, then leaves.
    void OnEscapePressed();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    bool IsAtTurnOf(const Match& match) const;
    /// While the player is at his turn the opponent may give up, or he has played it on another device. Then nobody
    /// would count this one any more.
    void Follow(const Match& match);
    platform::Task<void> ShowAsItIs(Match match);
    /// The back key is easily touched in the middle of a turn.
    platform::Task<void> PromptEscape();
    void GoBackToLobby();
    bool IsLeftWithoutQuestion() const;
    platform::Task<void> PromptLeaving();
    /// What he answers; then a duel is given up.
    platform::Task<bool> IsLeft();
    /// All that the parts are doing.
    void EndFlows();
    void OnPaused(bool paused) override;
    void OnQuitting() override { Played().SaveLocalTurnState(); }

    bool isAsking = false;
};

/// The board that the player looks at; none while he is elsewhere.
std::shared_ptr<QuibbletsGameboard> ShownBoard();

} // namespace client
