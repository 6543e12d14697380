#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/PeopleList.h"
#include "social/friends/PlayerQuestion.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/Sample.h"

namespace client {
namespace {

json::object CreateProfileJson(int id, const char* name, const char* avatar) {
    return {{"PlayerId", id}, {"AppId", 1}, {"ScreenName", name}, {"AvatarUrl", fmt::format("Avatar:{}", avatar)}};
}

platform::Task<bool> OpenFriends() {
    const char* avatars[] = {"Owl", "Bear", "Cat", "Frog", "Panda", "Rabbit"};
    const char* names[] = {"Wilhelmina#12", "Max", "Ana Clara da Silva Pereira", "Jo#7", "Oksana", "Tim"};
    json::array friends;
    for (int i = 0; i < 12; ++i) {
        friends.push_back(CreateProfileJson(100 + i, names[i % 6], avatars[i % 6]));
        (*GameState::Player->record.mutable_versus_stats())[100 + i].mutable_my_stats()->set_games_played(i * i * 11);
    }
    ServiceLocator::Social->AddFriends(&friends);
    return FriendsListDialog::Display("sample");
}

platform::Task<bool> OpenBlockedPlayers() {
    json::object blocked;
    for (const auto& [id, name, avatar] :
         {std::tuple(200, "Max", "Bear"), {201, "Oksana", "Panda"}, {202, "Wilhelmina#12", "Owl"}}) {
        ServiceLocator::Social->CacheProfile(CreateProfileJson(id, name, avatar));
        blocked[std::to_string(id)] = 0;
    }
    const json::object me{{"PlayerId", 1}, {"Scores", json::object()}, {"BlockList", blocked}};
    ServiceLocator::Social->Matches->Init({{"MatchState", {{"MatchParticipant", me}}}});
    return BlockedPlayersDialog::Display();
}

const Samples friendsSamples("social/friends",
                             {{"BlockedPlayers", &OpenBlockedPlayers},
                              {"FriendsList", &OpenFriends},
                              {"FriendsSearch", [] { return FriendsListSearchDialog::Display(); }},
                              {"RemoveFriend", [] {
                                   PlayerProfile profile =
                                       PlayerProfile::Parse(CreateProfileJson(7, "Wilhelmina#12", "Owl"));
                                   return PlayerQuestionDialog::Display(
                                       {.Profile = profile,
                                        .Header = Loc::alize("friends_list_remove_title", {{"name", "Wilhelmina"}}),
                                        .Body = Loc::alize("friends_list_remove_desc"),
                                        .Yes = Loc::alize("friends_list_remove"),
                                        .IsWarning = true});
                               }}});

} // namespace
} // namespace client
