#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// The player's matches besides the one on the board. Buttons that lead to them tell how many wait for him.
class OtherMatches : public BoardPart {
public:
    platform::Signal<> changed;
    /// The one to go on with: first those that wait for him, the oldest of each kind first, then those that he can only
    /// look at. Empty for none.
    std::string Next() const;
    /// Whether one waits for him: for his move, or to show how it ended.
    bool HasWaiting() const;
    /// Whether the card that begins a turn leads to them, in the one place that it has for such things.
    bool IsWayShown() const { return BackToLobbyBtn && BackToLobbyBtn->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void PopulateOtherGamesBadge();

    bool IsWayOffered() const;

    platform::Ref<platform::Node> BackToLobbyBtn;
    std::vector<platform::Ref<platform::Node>> OtherMovesBadge;
    std::vector<platform::Ref<platform::Text>> OtherMovesValue;
    bool isCardDue = false;
};

} // namespace client
