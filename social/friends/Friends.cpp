#include "social/friends/Friends.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/GameMatchManager.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/AddFriendWidget.h"
#include "social/friends/FriendCommands.h"
#include "social/friends/FriendsListManager.h"
#include "social/friends/PeopleList.h"
#include "social/friends/PlayerQuestion.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Whether the list of friends is available. It is unavailable offline.
static bool IsFriendsListAvailable() {
    return ServiceLocator::FriendsListManager && ServiceLocator::Social && !ServiceLocator::Social->IsOffline() &&
           ServiceLocator::FriendsListManager->IsFeatureUnlocked();
}

/// First suggests a new friend, if a suggestion is due. Then opens the list of friends, unless the player has started a
/// match with the suggested friend.
static platform::Task<void> OpenFriends() {
    if (!co_await ServiceLocator::FriendsListManager->SuggestFriend()) co_await FriendsListDialog::Display("button");
}

void RegisterFriends(Features& features) {
    game::AddFriendCommands(*features.commands);
    features.SocialManager(ServiceLocator::FriendsListManager);
    features.Widget<AddFriendWidget>();
    features.Widget<PeopleListView>();
    features.Widget<PersonRow>();
    features.Layout<BlockedPlayersDialog>("UI/Dialogs/BlockedPlayersListDialog");
    features.Layout<FriendsListDialog>("UI/Dialogs/Friends/FriendsListDialog");
    features.Layout<FriendsListSearchDialog>("UI/Dialogs/Friends/FriendsListSearchDialog");
    features.Layout<PlayerQuestionDialog>("UI/Dialogs/Friends/PlayerQuestionDialog");
    LocalNotifManager::Get().Add({"bot_friend_list_add", "", [](const ScheduleReminder& schedule) {
                                      if (ServiceLocator::FriendsListManager)
                                          ServiceLocator::FriendsListManager->ScheduleLocalNotifications(schedule);
                                  }});

    HomeEntries& home = HomeEntries::Get();
    home.AddButton(HomeShortcut::Friends,
                   {.icon = "Art/Icons/Friends",
                    .textKey = "friends_list_title",
                    .open = [] { WrapErrors(OpenFriends()); },
                    .isVisible = &IsFriendsListAvailable,
                    .badge = [] { return ServiceLocator::FriendsListManager->CountSuggestions(); }});
    home.AddButton(SettingsRow::BlockedPlayers, {.icon = "Art/Icons/Lock",
                                                 .textKey = "blocked_players_title",
                                                 .open = [] { WrapErrors(BlockedPlayersDialog::Display()); },
                                                 .isVisible =
                                                     [] {
                                                         const auto* matches = OnlineMatches();
                                                         return matches && matches->Service().Me() &&
                                                                !matches->Service().Me()->BlockedPlayers.empty();
                                                     }});
}

} // namespace client
