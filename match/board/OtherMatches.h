#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

class OtherMatches : public BoardPart {
public:
    platform::Signal<> changed;
    /// Returns the id of the match to continue with; empty if there is none.
    std::string NextMatchId() const;
    /// Whether another match waits for the player's move, or has a result that the player has not seen.
    bool HasPendingMatch() const;
    /// Whether the "Your turn!" card shows the button that leads to the other matches.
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
