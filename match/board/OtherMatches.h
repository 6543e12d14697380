#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// The player's matches besides the one on the board. Buttons that lead to them show how many wait for a move.
class OtherMatches : public BoardPart {
public:
    platform::Signal<> changed;
    /// Returns the id of the match to continue with; empty if there is none. Prefers matches that wait for the player,
    /// then those without an unpaid buy-in, then online matches, then the oldest move.
    std::string NextMatchId() const;
    /// Whether a match waits for the player's move, or has an unseen result.
    bool HasPendingMatch() const;
    /// Whether the "Your turn!" card shows its button to the other matches.
    bool IsLobbyButtonShown() const { return BackToLobbyBtn && BackToLobbyBtn->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void PopulateOtherGamesBadge();

    bool IsLobbyButtonAllowed() const;

    platform::Ref<platform::Node> BackToLobbyBtn;
    std::vector<platform::Ref<platform::Node>> OtherMovesBadge;
    std::vector<platform::Ref<platform::Text>> OtherMovesValue;
    bool isCardDue = false;
};

} // namespace client
