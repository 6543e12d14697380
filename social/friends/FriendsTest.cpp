// Tests friends with the real service. The other players are clients without a window.
#include "match/lifecycle/OnlineTest.h"
#include "platform/draw/Image.h"
#include "platform/widgets/TextField.h"
#include "services/social/matches/MatchManager.h"
#include "social/friends/FriendCommands.h"
#include "social/friends/FriendsListManager.h"
#include "social/friends/PeopleList.h"
#include "social/profile/PlayerCard.h"
#include "state/ISimulationManager.h"
#include "state/ProfileMetadata.h"
#include "state/Tuning.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

class FriendsTest : public OnlineTest {
protected:
    FriendsTest() { UnlockByTurns(24); }
    FriendsListManager& Friends() const { return *ServiceLocator::FriendsListManager; }
};

TEST_F(FriendsTest, PlayersCanBeFoundAddedAndRemoved) {
    const OnlinePlayer& other = SignIn();
    EXPECT_EQ(Await(other.social->UpdateScreenName("Wilhelmina", "Avatar:Owl")), 0);
    WrapErrors(FriendsListDialog::Display("test"));
    RunUntilIdle();
    const auto findPlayerAndTapButton = [&] {
        Tap("find");
        driver.Tap("SearchInput");
        driver.Type("wilhel");
        driver.Tap("search");
        ASSERT_TRUE(Until([&] { return driver.IsShown("FriendsListSearchDialog/PrimaryButton"); }));
        Tap("FriendsListSearchDialog/PrimaryButton");
    };
    const auto findAndAdd = [&] {
        findPlayerAndTapButton();
        ASSERT_TRUE(Until([&] { return driver.IsShown("PlayerQuestionDialog"); }));
    };
    findAndAdd();
    EXPECT_TRUE(Friends().IsPlayerFriend(other.id));
    EXPECT_EQ(Friends().GetFriendStatsCount().Human, 1);
    PressBack(); // declines the offer of a match
    EXPECT_TRUE(Until([&] { return Read("FriendsListSearchDialog/PrimaryText") == Loc::alize("home_play"); }));
    PressBack(); // returns to the list of friends, which now contains the new friend
    ASSERT_TRUE(Until([&] { return driver.IsShown("MoreButton"); }));
    Tap("invite");
    EXPECT_TRUE(driver.IsShown("ShareDialog"));
    PressBack();
    for (const bool isSure : {false, true}) {
        Tap("MoreButton");
        Tap("rare");
        isSure ? Tap("RedButton") : PressBack();
        EXPECT_EQ(Friends().IsPlayerFriend(other.id), !isSure);
    }
    findAndAdd();
    Tap("PlayerQuestionDialog/GreenButton"); // starts a match at once
    const auto isPlaying = [&] { return driver.IsShown("StartGameBtn") && !ServiceLocator::UI->IsDialogOpen(); };
    EXPECT_TRUE(isPlaying()) << "no dialog covers the board";
    PressBack();
    WrapErrors(FriendsListDialog::Display("test"));
    RunUntilIdle();
    findPlayerAndTapButton(); // the player found is already a friend, so the button starts a match
    EXPECT_TRUE(isPlaying());
    PressBack();
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(false, other.id, false)), 0);
    // The player card opens only for players with statistics.
    const auto stats = game::GenerateMetadata(*GameState::Player, GameTime::Now());
    EXPECT_TRUE(Await(other.social->UpdatePlayerMeta({json::serialize(stats), 1}, 1)));
    WrapErrors(PlayerCard::Display(Await(ServiceLocator::Social->RefreshPlayerProfiles({other.id})).at(other.id)));
    RunUntilIdle();
    Tap("addFriend");
    Tap("PlayerQuestionDialog/GreenButton");
    EXPECT_TRUE(isPlaying());
}

TEST_F(FriendsTest, ALateResponseDoesNotReplaceTheResultsOfANewerSearch) {
    for (const char* name : {"Wilhelmina", "Theodora"})
        EXPECT_EQ(Await(SignIn().social->UpdateScreenName(name, "Avatar:Owl")), 0);
    WrapErrors(FriendsListSearchDialog::Display());
    RunUntilIdle();
    const auto search = [this](const char* term) {
        driver.Find("SearchInput")->Get<platform::TextField>()->SetText(term);
        driver.Tap("search");
    };
    host.SlowDown(0, std::chrono::milliseconds(500));
    search("wilhel");
    Until([] { return false; }, 10); // sends the request
    host.Recover();
    search("theodo");
    ASSERT_TRUE(Until([&] { return Read("FriendsListSearchDialog/NameLabel") == "Theodora"; }));
    RunUntilIdle();
    EXPECT_EQ(Read("FriendsListSearchDialog/NameLabel"), "Theodora");
}

TEST_F(FriendsTest, ALateResponseDoesNotRemoveANewerFriend) {
    const std::int64_t firstFriend = SignIn().id, secondFriend = SignIn().id;
    const auto& social = ServiceLocator::Social;
    host.SlowDown(0, std::chrono::milliseconds(300));
    platform::Task<int> delayedUpdate = social->UpdateFollowingStatus(true, firstFriend, false);
    ASSERT_TRUE(Until([&] {
        bool isStored = false;
        host.Do([&](backend::Service& service) {
            isStored = bool(
                service.GetContext().data.Find<backend::Id>("SELECT 1 FROM follow WHERE followed = ?", firstFriend));
        });
        return isStored;
    }));
    host.Recover();
    EXPECT_EQ(Await(social->UpdateFollowingStatus(true, secondFriend, false)), 0);
    EXPECT_EQ(Await(std::move(delayedUpdate)), 0);
    EXPECT_TRUE(social->IsFriend(firstFriend) && social->IsFriend(secondFriend));
}

TEST_F(FriendsTest, AGuestWhoSignsInToAnAccountStaysAFriend) {
    backend::ServiceClient guest(host.Address()), account(host.Address());
    guest.SignIn();
    account.SignIn();
    const auto& social = ServiceLocator::Social;
    EXPECT_EQ(Await(social->UpdateFollowingStatus(true, guest.id, false)), 0);
    guest.Ask("Links/Link/Give", {{"Receiver", account.playerToken}});
    EXPECT_TRUE(Until([&] { return social->IsFriend(account.id); }, 300));
    EXPECT_FALSE(social->IsFriend(guest.id)) << "nobody plays as this guest any more";
}

TEST_F(FriendsTest, FriendsAndSearchResultsShowTheirCosmeticAvatar) {
    const OnlinePlayer& other = SignIn();
    EXPECT_EQ(Await(other.social->UpdateScreenName("Wilhelmina", "Avatar:Owl")), 0);
    auto metadata = game::GenerateMetadata(*GameState::Player, GameTime::Now());
    metadata["CosmeticAvatarId"] = 12;
    EXPECT_TRUE(Await(other.social->UpdatePlayerMeta({json::serialize(metadata), 1}, 1)));
    const auto foundPlayers = Await(ServiceLocator::Social->SearchForPlayers("wilhel")).value();
    ASSERT_EQ(foundPlayers.size(), 1u);
    EXPECT_EQ(foundPlayers[0].CosmeticAvatarId, 12);
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, other.id, false)), 0);
    Start();
    EXPECT_EQ(Await(Friends().LoadAllFriendsProfiles()).at(0).CosmeticAvatarId, 12);
}

TEST_F(FriendsTest, NewNamesAndPicturesOfFriendsAppearAtOnce) {
    const OnlinePlayer& other = SignIn();
    const auto rename = [&](const char* name, const char* picture) {
        EXPECT_EQ(Await(other.social->UpdateScreenName(name, picture)), 0);
    };
    rename("Wilhelmina", "Avatar:Owl");
    const std::string match = ReceiveChallengeFrom(other);
    Start(); // restarts the game, which opens on the home screen
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, other.id, false)), 0);
    const auto isShownAs = [&](const char* name, const char* picture) {
        return Until([&] {
            const auto* pictureNode = driver.Find("playerProfile");
            const auto* image = pictureNode ? pictureNode->GetBelow<platform::Image>() : nullptr;
            return image && image->sprite == *platform::Sprite::Parse(picture) &&
                   pictureNode->Parent()->Find("nameText")->Get<platform::Text>()->GetText() == name;
        });
    };
    ASSERT_TRUE(isShownAs("Wilhelmina", "Art/Avatars/Owl"));
    rename("Theodora", "Avatar:Bear");
    EXPECT_TRUE(isShownAs("Theodora", "Art/Avatars/Bear"));
    host.CloseWebSockets();
    rename("Ottilie", "Avatar:Owl"); // the friend's new name does not arrive without a connection
    EXPECT_TRUE(Until([&] { return Await(Friends().LoadAllFriendsProfiles()).at(0).ScreenName == "Ottilie"; }));
    ServiceLocator::Matches->OnOpenMatchRequested(match);
    ASSERT_TRUE(Until([&] { return Read("TheirProfileName") == "Ottilie"; }));
    rename("Mathilda", "Avatar:Owl");
    EXPECT_TRUE(Until([&] { return Read("TheirProfileName") == "Mathilda"; })) << "the board shows the new name";
}

TEST_F(FriendsTest, DeletedAccountsDisappearFromTheFriends) {
    backend::ServiceClient other(host.Address());
    other.SignIn();
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, other.id, false)), 0);
    const auto friends = [&] { return Await(Friends().LoadAllFriendsProfiles()).size(); };
    EXPECT_EQ(friends(), 1u);
    other.Ask("Identity/DeleteAccount");
    EXPECT_TRUE(Until([&] { return friends() == 0; }, 200));
    Await(ServiceLocator::Social->Matches->UpdateBlockList(other.id, true));
    const auto readHint = [this](platform::Task<bool> dialog) {
        WrapErrors(std::move(dialog));
        RunUntilIdle();
        const std::string hint = Read("HintText");
        PressBack();
        return hint;
    };
    EXPECT_EQ(readHint(FriendsListDialog::Display("test")), Loc::alize("friends_list_empty"));
    EXPECT_EQ(readHint(BlockedPlayersDialog::Display()), Loc::alize("blocked_players_none"));
}

TEST_F(FriendsTest, FollowersAreSuggestedAsFriendsOnce) {
    const OnlinePlayer& other = SignIn();
    EXPECT_EQ(Await(other.social->UpdateFollowingStatus(true, Me(), false)), 0);
    EXPECT_TRUE(Until([&] { return Friends().CountSuggestions() == 1; })) << "suggestions arrive during the game";
    for (const bool isBlocked : {true, false}) {
        Await(ServiceLocator::Social->Matches->UpdateBlockList(other.id, isBlocked));
        EXPECT_EQ(Friends().CountSuggestions(), isBlocked ? 0 : 1);
    }
    Start();
    UnlockByTurns(24);
    EXPECT_EQ(Friends().CountSuggestions(), 1);
    auto suggestion = Friends().SuggestFriend();
    ASSERT_TRUE(Until([&] { return driver.IsShown("PlayerQuestionDialog"); }));
    PressBack();
    EXPECT_FALSE(Await(std::move(suggestion))) << "a closed suggestion adds no friend";
    EXPECT_FALSE(Friends().IsPlayerFriend(other.id));
    EXPECT_EQ(Friends().CountSuggestions(), 0);
    host.SetClockOffset(25 * 3600);
    Start();
    EXPECT_FALSE(Await(Friends().SuggestFriend())) << "each follower is suggested only once";
    const OnlinePlayer& follower = SignIn();
    EXPECT_EQ(Await(follower.social->UpdateFollowingStatus(true, Me(), false)), 0);
    ASSERT_TRUE(Until([&] { return Friends().CountSuggestions() == 1; }));
    suggestion = Friends().SuggestFriend();
    ASSERT_TRUE(Until([&] { return driver.IsShown("PlayerQuestionDialog"); }));
    const_cast<game::GlobalTuningComponent&>(game::Tuning(*GameState::Player)).set_friends_list_limit(1);
    Tap("PlayerQuestionDialog/GreenButton");
    EXPECT_TRUE(Friends().IsPlayerFriend(follower.id)) << "followers can be added up to the limit";
    PressBack(); // declines the offer of a match
    WrapErrors(Friends().TryAddNewFriend(other.id, "test", false));
    RunUntilIdle();
    EXPECT_FALSE(Friends().IsPlayerFriend(other.id)) << "the friends list is full";
    PressBack();
    const auto isFollowed = [&] { return Contains(ServiceLocator::Social->Me().FollowerPlayerIds, other.id); };
    EXPECT_TRUE(isFollowed());
    EXPECT_EQ(Await(other.social->UpdateFollowingStatus(false, Me(), false)), 0);
    EXPECT_TRUE(Until([&] { return !isFollowed(); })) << "the player is removed from the other's followers";
}

TEST_F(FriendsTest, PlayersAreShownAsBlockedOnlyAfterTheServiceConfirmsIt) {
    const OnlinePlayer& other = SignIn();
    const auto isBlocked = [&] { return ServiceLocator::Social->Matches->Me()->IsBlocked(other.id); };
    const auto showCard = [&] {
        WrapErrors(PlayerCard::Display(Await(ServiceLocator::Social->RefreshPlayerProfiles({other.id})).at(other.id)));
        RunUntilIdle();
    };
    showCard();
    // Closes the message that this player has no statistics yet.
    Tap("AlertDialog/ButtonText");
    // Uploads statistics for the other player, since the player card opens only for players who have some.
    const auto stats = game::GenerateMetadata(*GameState::Player, GameTime::Now());
    EXPECT_TRUE(Await(other.social->UpdatePlayerMeta({json::serialize(stats), 1}, 1)));
    showCard();
    Tap("addFriend");
    EXPECT_TRUE(Friends().IsPlayerFriend(other.id));
    PressBack(); // declines the offer of a match
    Tap("blockButton");
    PressBack();
    EXPECT_FALSE(isBlocked()) << "not blocked before the player confirms";
    host.Fail("Social/Match/UpdateBlockList", 9);
    Tap("blockButton");
    Tap("RedButton");
    EXPECT_FALSE(isBlocked());
    Tap("AlertDialog/ButtonText"); // closes the error message
    host.Fail("Social/Match/UpdateBlockList", 0);
    Tap("blockButton");
    Tap("RedButton");
    EXPECT_TRUE(isBlocked());
    for (const bool opensFriendsList : {false, true}) { // both lists can unblock a player, after a confirmation
        Await(ServiceLocator::Social->Matches->UpdateBlockList(other.id, true));
        if (opensFriendsList)
            WrapErrors(FriendsListDialog::Display("test"));
        else if (const auto* row = HomeEntries::Get().FindVisible(SettingsRow::BlockedPlayers))
            row->button->open();
        ASSERT_TRUE(Until([&] { return driver.IsShown("PrimaryButton"); }));
        RunUntilIdle();
        Tap("PrimaryButton");
        PressBack();
        EXPECT_TRUE(isBlocked());
        Tap("PrimaryButton");
        Tap("ConfirmDialog/GreenButton");
        EXPECT_TRUE(Until([&] { return !isBlocked(); }));
        if (driver.IsShown("BlockedPlayersDialog")) PressBack();
    }
    Tap("PrimaryButton"); // after unblocking, the same button starts a match
    EXPECT_EQ(OnlineMatches()->AllMatches().begin()->second.OpponentId(), other.id);
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
}

TEST_F(FriendsTest, SeveralBotsCanSendFriendRequests) {
    for (const std::int64_t bot : {501, 502, 503}) Friends().TrySetBotAdds(bot);
    RunUntilIdle();
    const auto& timers = GameState::Player->record.friends_list_state().bot_add_timers();
    ASSERT_EQ(timers.size(), 2) << "the content limits the number of bot invitations";
    EXPECT_NEAR((game::ToTime(timers.at(502)) - game::ToTime(timers.at(501))) / std::chrono::hours(1), 48, 1);
    WrapErrors(Enqueue(game::CreateFriendsListInteractionCommand(502)));
    const game::Player& player = GameState::Player->record;
    EXPECT_TRUE(game::WasMetMoreRecently(player, 502, 501)) << "bots that the player has not played with come last";
    EXPECT_FALSE(game::WasMetMoreRecently(player, 501, 502));
}

} // namespace client
