#include "social/friends/FriendDialogs.h"
#include "social/friends/PeopleDialogs.h"
#include "ui/Sample.h"

namespace client {
namespace {

PlayerProfile MakeFriend(std::int64_t id, const char* name, const char* avatar) {
    PlayerProfile profile;
    profile.PlayerId = id;
    profile.ScreenName = name;
    profile.AvatarUrl = fmt::format("Avatar:{}", avatar);
    return profile;
}

const Samples samples("friends", {
                                     {"List", [] { return FriendsListDialog::Display("sample"); }},
                                     {"Search", [] { return FriendsListSearchDialog::Display(); }},
                                     {"Suggestion", [] { return SuggestFriend(MakeFriend(2, "Marguerite", "Cat")); }},
                                     {"NewFriend", [] { return GreetNewFriend(MakeFriend(3, "Ben", "Fox"), true); }},
                                     {"Remove", [] { return AskToRemoveFriend(MakeFriend(3, "Ben", "Fox")); }},
                                     {"Block", [] { return AskToBlock(MakeFriend(4, "Konstantin", "Bear")); }},
                                 });

} // namespace
} // namespace client
