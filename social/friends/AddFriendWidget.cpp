#include "social/friends/AddFriendWidget.h"

#include "app/ServiceLocator.h"
#include "platform/core/ReentrancyGuard.h"
#include "social/friends/FriendsListManager.h"

namespace client {

void AddFriendWidget::Describe(platform::Description& d) {
    d.Bind<&AddFriendWidget::stateSwitch, &AddFriendWidget::OnAddFriend>();
}

void AddFriendWidget::Init(std::int64_t id, std::string sourceName, bool canPlay) {
    playerId = id;
    source = std::move(sourceName);
    canPlayNow = canPlay;
    ShowFriendState();
}

void AddFriendWidget::ShowFriendState() {
    const auto& friends = ServiceLocator::FriendsListManager;
    stateSwitch->SetState(!friends || !friends->IsFeatureUnlocked() || playerId <= 0 ? "locked"
                          : friends->IsPlayerFriend(playerId)                        ? "friend"
                                                                                     : "notfriend");
}
void AddFriendWidget::Hide() { stateSwitch->SetState("locked"); }

platform::Task<void> AddFriendWidget::Add() {
    const ReentrancyGuard guard(isAdding);
    if (!guard) co_return;
    const bool isPlaying = co_await ServiceLocator::FriendsListManager->TryAddNewFriend(playerId, source, canPlayNow);
    ShowFriendState();
    if (isPlaying && OnAddFriendPlayingNow) OnAddFriendPlayingNow();
}

} // namespace client
