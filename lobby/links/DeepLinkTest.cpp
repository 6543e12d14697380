#include "lobby/links/DeepLinkManager.h"

#include "analytics/consent/ConsentData.h"
#include "app/util/Trial.h"
#include "content/TestTemplates.h"
#include "lobby/invite/InstallAttribution.h"
#include "lobby/invite/InstallAttributionDialog.h"
#include "lobby/promotions/XPromoManager.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/lobby/NewMatches.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/MessageHub.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "social/account/ChangePasswordDialog.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/Reminders.h"

namespace client {

static bool OpenLink(const std::string& url) { return platform::Devices::Get().messages.OpenLink(url); }

class DeepLinkTest : public OnlineTest {
protected:
    void OpenAndWait(const std::string& url) {
        OpenLink(url);
        RunUntilIdle();
    }
    static std::string MakeLink(backend::ServiceClient& inviter) {
        inviter.SignIn();
        const json::object response =
            inviter.Ask("Links/Link/Create", {{"URL", "AppAction=InvitedByPlayer"}, {"IsAppLink", true}});
        const std::string id(response.at("StructuredLink").as_object().at("UniqueID").as_string());
        return fmt::format("{}47/{}p", PersonalInviteLinkManager::HostName, id);
    }
};

TEST_F(DeepLinkTest, NewPlayerSeesInvitationAfterFirstMatches) {
    backend::ServiceClient inviter(host.Address());
    const std::string link = MakeLink(inviter);
    OpenAndWait(link);
    EXPECT_FALSE(driver.IsShown("InviteReceivedDialog"))
        << "the invitation waits until the player has finished the first matches";
    Start(); // restarts the game before the player has finished the first matches
    EXPECT_FALSE(driver.IsShown("InviteReceivedDialog"));
    const auto isInvitationShown = [&] {
        game::SetCounter(*GameState::Player, "MatchesStarted", 3);
        HomeEntries::Get().promptBecameDue();
        RunUntilIdle();
        return driver.IsShown("InviteReceivedDialog");
    };
    ASSERT_TRUE(isInvitationShown());
    Start(); // restarts the game before the player has answered the invitation
    ASSERT_TRUE(isInvitationShown());
    Tap("InviteReceivedDialog/play");
    ASSERT_EQ(OnlineMatches()->AllMatches().size(), 1u);
    EXPECT_EQ(OnlineMatches()->AllMatches().begin()->second.OpponentId(), inviter.id);
    EXPECT_TRUE(ServiceLocator::Social->IsFriend(inviter.id));
    const auto me = json::value(ServiceLocator::Social->Me().PlayerId);
    const auto listInstalls = [&] {
        return inviter.Ask("Social/Init").at("CurrentPlayer").as_object().at("InstallAttributions").as_array();
    };
    EXPECT_EQ(listInstalls(), json::array({me})) << "the new player is counted for the inviter";
    inviter.Ask("Social/ClaimInstallAttribution", {{"ClaimedPids", json::serialize(me)}});
    EXPECT_TRUE(listInstalls().empty());
}

TEST_F(DeepLinkTest, ShowsInvitationOnAnyPage) {
    backend::ServiceClient inviter(host.Address());
    const std::string link = MakeLink(inviter);
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    ServiceLocator::UI->ActiveScene()->ShowScreen(NewMatchScreen());
    RunUntilIdle();
    OpenAndWait(link);
    OpenAndWait(link); // the player follows the link a second time
    ASSERT_TRUE(driver.IsShown("InviteReceivedDialog"));
    host.Fail("Social/Match/CreateCustomMatch", 10);
    Tap("InviteReceivedDialog/play");
    host.Fail("Social/Match/CreateCustomMatch", 0);
    PressBack(); // closes the alert
    ASSERT_TRUE(driver.IsShown("InviteReceivedDialog")) << "the player can try again";
    Tap("InviteReceivedDialog/play");
    EXPECT_TRUE(HomeEntries::Get().isMatchShown());
    EXPECT_FALSE(driver.IsShown("InviteReceivedDialog"));
}

TEST_F(DeepLinkTest, ReportsAndShowsInvitationsFollowedOfflineLater) {
    backend::ServiceClient first(host.Address()), second(host.Address());
    const std::array links{MakeLink(first), MakeLink(second)};
    const auto countInstalls = [](backend::ServiceClient& inviter) {
        return inviter.Ask("Social/Init").at("CurrentPlayer").as_object().at("InstallAttributions").as_array().size();
    };
    SetApiHost("127.0.0.1:9"); // simulates a service that cannot be reached
    for (const std::string& link : links) OpenAndWait(link);
    EXPECT_EQ(countInstalls(first), 0u);
    SetApiHost(host.Address());
    Start();
    EXPECT_EQ(countInstalls(first), 1u);
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    HomeEntries::Get().promptBecameDue();
    for (int invitation = 0; invitation < 2; ++invitation) {
        RunUntilIdle();
        ASSERT_TRUE(driver.IsShown("InviteReceivedDialog")) << invitation;
        PressBack();
    }
    EXPECT_EQ(platform::Devices::Get().store.preferences.GetString("InvitedBy"), "")
        << "invitations that were shown must not be shown again";
}

TEST_F(DeepLinkTest, RewardsEachInviteMilestoneOnce) {
    WrapErrors(Enqueue(game::CreateSaveInviteLinkCommand("ends today", GameTime::Now() + std::chrono::hours(23))));
    Await(ServiceLocator::PersonalInviteLinkManager->GenerateInviteLinkIfRequired());
    OpenAndWait(fmt::format("{}47/{}p", PersonalInviteLinkManager::HostName, GameState::Player->record.invite_link()));
    EXPECT_EQ(platform::Devices::Get().store.preferences.GetString("InvitedBy"), "")
        << "players cannot invite themselves";
    for (int i = 0; i < 2; ++i) {
        backend::ServiceClient newcomer(host.Address());
        newcomer.SignIn();
        newcomer.Ask("Links/Link/Click", {{"UniqueId", GameState::Player->record.invite_link() + "s"}});
    }
    const auto haveFriendsJoined = [] { return ServiceLocator::Social->Me().ClaimableInstallAttributions.size() == 2; };
    EXPECT_TRUE(Until(haveFriendsJoined));
    Await(ServiceLocator::Social->ClaimInstallAttributions());
    EXPECT_TRUE(haveFriendsJoined()) << "the friends stay claimable until the player gets the reward";
    const int coinsBefore = CoinsHeld();
    ServiceLocator::UI->AddHUDElement("UI/Carousel/InstallAttributionItem");
    RunUntilIdle();
    Tap("InstallAttributionItem/invite");
    driver.Tap("InstallAttributionDialog/claim");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 10) << "the reward for the first friend";
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 10) << "the reward is saved, although the service no longer lists the friends";
    EXPECT_TRUE(ServiceLocator::Social->Me().ClaimableInstallAttributions.empty());
    const auto& attributionState = GameState::Player->record.install_attribution();
    EXPECT_EQ(attributionState.rewarded_installs_size(), 2);
    EXPECT_EQ(game::CountInvitedFriends(*GameState::Player, {}).reachedTier, -1);
    EXPECT_EQ(game::CountInvitedFriends(*GameState::Player, {3}).reachedTier, 1)
        << "a third friend reaches the next milestone";
    std::vector<std::int64_t> friendIds(attributionState.rewarded_installs().begin(),
                                        attributionState.rewarded_installs().end());
    for (const int coins : {10, 30}) { // the same two friends bring nothing more; a third friend brings 20 coins
        WrapErrors(Enqueue(game::CreateClaimInstallAttributionCommand(friendIds)));
        RunUntilIdle();
        EXPECT_EQ(CoinsHeld(), coinsBefore + coins);
        friendIds.push_back(3);
    }
    for (int id = 4; id < 15; ++id) friendIds.push_back(id);
    WrapErrors(Enqueue(game::CreateClaimInstallAttributionCommand(friendIds)));
    RunUntilIdle();
    EXPECT_EQ(attributionState.num_rewarded_tiers(), 4) << "there are no rewards after the last milestone";
    WrapErrors(InstallAttributionDialog::Display());
    RunUntilIdle();
    EXPECT_EQ(Read("InstallAttributionDialog/rewardsFor"), "For 10 friends");
}

TEST_F(DeepLinkTest, EscapesPlayerNameInInvitationMail) {
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateScreenName("Tom & Ann", "Fox")), 0);
    EXPECT_TRUE(PersonalInviteLinkManager::GetShareBody('e', true).contains("Tom &amp; Ann"));
    WrapErrors(Enqueue(game::CreateSaveInviteLinkCommand("his-link", GameTime::Now())));
    const std::string copiedText = PersonalInviteLinkManager::GetShareBody('c', false);
    EXPECT_TRUE(copiedText.contains("Tom & Ann") && copiedText.contains("/his-linkc"));
    EXPECT_FALSE(PersonalInviteLinkManager::HasShareableLink()) << "the link has expired";
}

TEST_F(RunningGameTest, ResetLinkOnlyOpensPasswordDialog) {
    const std::string linkPrefix = PersonalInviteLinkManager::HostName;
    for (const std::string url :
         {"?AppAction=ConfirmResetPassword&token=a", "?AppAction=Fly&token=a&hash=b", "47/..", "47/"}) {
        OpenLink(linkPrefix + url);
        RunUntilIdle();
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << url;
    }
    EXPECT_FALSE(OpenLink("https://play.tarnwick.example.evil.test/?AppAction=ConfirmResetPassword&token=a&hash=b"));
    const std::string resetLink = linkPrefix + "?AppAction=ConfirmResetPassword&token=a%2Fb&hash=c";
    for (int i = 0; i < 2; ++i) {
        OpenLink(resetLink);
        RunUntilIdle();
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ChangePasswordDialog>());
    }
    PressBack();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<ChangePasswordDialog>()) << "opening the link twice shows one dialog";
    engine.reset();
    engine = std::make_unique<platform::Engine>(); // starts the game again, and opens the same link meanwhile
    StartGame(*engine);
    OpenLink(resetLink);
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ChangePasswordDialog>());
    PressBack();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<ChangePasswordDialog>()) << "a link must be followed only once";
}

TEST(LinkOriginTest, AcceptsLinksToConfiguredServiceOnly) {
    platform::Devices::Use({});
    const platform::Engine engine;
    const auto isFollowed = [](const char* service) {
        const ServiceRedirection serviceOverride(service);
        std::make_shared<DeepLinkManager>()->Init();
        return OpenLink("https://play.example.org:8443/?AppAction=ConfirmResetPassword&token=a&hash=b");
    };
    EXPECT_TRUE(isFollowed("play.example.org:8443"));
    EXPECT_FALSE(isFollowed("play.example.org:84"));
    EXPECT_FALSE(isFollowed("127.0.0.1:8443"));
}

TEST(ChangePasswordTest, RefusesWeakPasswords) {
    const struct {
        const char *password, *fault;
    } cases[] = {{"", "password_set_missing"},
                 {"five5", "password_set_length_too_short"},
                 {"тайна", "password_set_length_too_short"},
                 {"mypassword", "password_set_invalid_word"},
                 {"orange-tea", nullptr}};
    for (const auto& [password, fault] : cases) EXPECT_STREQ(FindPasswordErrorKey(password), fault) << password;
}

namespace {

/// Returns the text with some random bytes removed, repeated or replaced.
std::string DamageText(std::string text, Random& random) {
    for (int edits = 1 + random.Next(4); edits > 0 && !text.empty(); --edits) {
        const auto position = std::size_t(random.Next(int(text.size())));
        switch (random.Next(4)) {
        case 0: text.erase(position, std::size_t(1 + random.Next(8))); break;
        case 1: text.insert(position, text.substr(position, std::size_t(random.Next(30)))); break;
        case 2: text[position] = char(random.Next(256)); break;
        default: text[position] = text[std::size_t(random.Next(int(text.size())))];
        }
    }
    return text;
}

std::string ReadDamagedTexts(int seed, int rounds) {
    platform::Devices::Use({});
    platform::Engine engine;
    ServiceLocator::Time = std::make_shared<TimeManager>();
    GameState::Player = std::make_shared<game::LivePlayer>(std::make_shared<TestTemplates>());
    GameState::LoadComplete = false;
    const auto links = std::make_shared<DeepLinkManager>();
    links->Init();
    platform::WrapErrors(links->Activate());
    Random random(seed);
    int understood = 0;
    for (int i = 0; i < rounds; ++i) {
        OpenLink(PersonalInviteLinkManager::HostName +
                 DamageText("47/0a1b2c3dp?AppAction=ConfirmResetPassword&token=a%2Fb&hash=cd", random));
        platform::MainLoop::Get().RunReady();
        understood += std::exchange(GameState::GoToResetPassword, false);
        understood += ConsentData::ParseAdditionalConsent(DamageText("2~1.35.41~dv.9.21", random)).has_value();
        GameState::ProductConfiguration.set_x_promos_configuration(DamageText(
            R"([{"Id":1,"StartTime":1,"EndTime":4102444800,"JsonPayload":"{\"Prefab\":\"a\",\"ActionUrl\":)"
            R"(\"https://a.b\",\"SplashImage\":\"https://a.b\",\"Rewards\":[{\"grantSubjectId\":\"x\"}]}"}])",
            random));
        XPromoManager().Init();
        LocalNotifManager::Get().NotificationClicked(DamageText(R"({"statsId":"a","link":"75968"})", random));
    }
    GameState::ProductConfiguration.Clear();
    return fmt::format("{} rounds, {} damaged texts were still parsed", rounds, understood);
}

const Trial damagedTexts("damaged_texts", 300, 25'000, &ReadDamagedTexts);

} // namespace

} // namespace client
