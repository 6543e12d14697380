#include "social/friends/Friends.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "match/lifecycle/GameMatchManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/FriendDialogs.h"
#include "social/friends/FriendsCommands.h"
#include "social/friends/FriendsListManager.h"
#include "social/friends/PeopleDialogs.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"

namespace client {

namespace {

bool HasFriends() {
    return OnlineMatches() && FriendsListManager::IsFeatureUnlocked() &&
           game::GetCounterValue(*GameState::Player, "MatchesStarted") > 0;
}

/// Whoever has shown interest in the player meanwhile comes first.
platform::Task<void> OpenFriends(std::string source) {
    if (auto profile = co_await ServiceLocator::FriendsListManager->GetAddFriendAutoPrompt())
        co_await SuggestFriend(std::move(*profile));
    co_await FriendsListDialog::Display(std::move(source));
}

} // namespace

void RegisterFriends(Features& features) {
    game::AddFriendsCommands(*features.commands);
    features.Manager(ServiceLocator::FriendsListManager);
    features.Widget<PersonCell>();
    features.Layout<AboutPlayerDialog>("UI/Dialogs/Friends/AboutPlayerDialog");
    features.Layout<BlockedPlayersDialog>("UI/Dialogs/BlockedPlayersListDialog");
    features.Layout<FriendsListDialog>("UI/Dialogs/Friends/FriendsListDialog");
    features.Layout<FriendsListSearchDialog>("UI/Dialogs/Friends/FriendsListSearchDialog");
    LocalNotifManager::Get().Add({.StatsId = "bot_friend_list_add",
                                  .Schedule = &FriendsListManager::ScheduleLocalNotifications,
                                  .Feature = game::KnownETs::FeatureFriendsList});

    HomeEntries& home = HomeEntries::Get();
    home.Destination(game::KnownETs::FeatureFriendsList,
                     [](const std::string& source) { WrapErrors(OpenFriends(source)); });
    home.Button(HomeShortcut::Friends, {.icon = "Art/Icons/Friends",
                                        .textKey = "home_friends",
                                        .open = [] { WrapErrors(OpenFriends("button")); },
                                        .isWanted = &HasFriends});
    home.Button(SettingsRow::BlockedPlayers, {.icon = "Art/Icons/Lock",
                                              .textKey = "settings_blocked_players",
                                              .open = [] { WrapErrors(BlockedPlayersDialog::Display()); },
                                              .isWanted =
                                                  [] {
                                                      const auto* matches = OnlineMatches();
                                                      return matches && matches->Service().Me() &&
                                                             !matches->Service().Me()->BlockedPlayers.empty();
                                                  },
                                              .settings = HomeButton::Settings::StayOpen});
}

} // namespace client
