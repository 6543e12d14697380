#pragma once

#include "platform/core/Task.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class AddFriendWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Init(std::int64_t playerId, std::string source, bool canPlayNow);
    void ShowFriendState();
    void Hide();
    /// Called when the player has added the friend and started a match against the friend.
    std::function<void()> OnAddFriendPlayingNow;

private:
    void OnAddFriend() { WrapErrors(Add()); }
    platform::Task<void> Add();

    platform::Ref<StateSwitch> stateSwitch; // states: "locked", "friend" or "notfriend"
    std::int64_t playerId = 0;
    std::string source;
    bool canPlayNow = false, isAdding = false;
};

} // namespace client
