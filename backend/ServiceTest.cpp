#include "app/util/TempFolder.h"
#include "backend/Blobs.h"
#include "backend/Bots.h"
#include "backend/ChatHub.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"

namespace backend {

class ServiceTest : public testing::Test {
protected:
    static Int ErrorCodeOf(const json::object& answer) { return NumberOf(answer, "ErrorCode"); }

    json::object LastMail() const {
        std::ifstream file(host.Outbox());
        std::string line, last = "{}";
        while (std::getline(file, line)) last = line;
        return json::parse(last).as_object();
    }
    /// Returns the path of the signed URL for the player's save.
    std::string SaveUrlPath(ServiceClient& player, std::string_view action) {
        const json::object request{{"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"},
                                   {"Action", action},       {"UrlRequestId", "1"},
                                   {"PlayerId", 0},          {"MetaData", json::object()}};
        const auto answer = player.Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{request}}});
        const std::string url(answer.at("Urls").at("0").at("FullUrl").as_string());
        return url.substr(url.find("/Blob"));
    }

    ServiceHost host;
    ServiceClient anna{host.Address()}, boris{host.Address()};
};

TEST_F(ServiceTest, APlayerStartsSavesAndComesBackOnAnotherDevice) {
    anna.SignIn();
    EXPECT_GT(anna.id, 0);
    EXPECT_EQ(ErrorCodeOf(anna.SignIn("Identity/CreateAccount", anna.deviceKey)), 0)
        << "a repeated request returns the same account";
    const std::string read = SaveUrlPath(anna, "Get"), write = SaveUrlPath(anna, "Post");
    EXPECT_EQ(anna.Send("GET", read).status, 403) << "no save exists yet";
    const std::string save("\0progress\xff", 10);
    EXPECT_EQ(anna.Send("PUT", write, save).status, 200);

    host.Restart();
    boris.SignIn("Identity/Login", anna.deviceKey);
    EXPECT_EQ(boris.id, anna.id);
    EXPECT_EQ(boris.Send("GET", read).body, save);
    EXPECT_EQ(boris.Send("PUT", read, "other").status, 403) << "a URL for reading does not allow writing";
    std::string foreign = read;
    foreign.replace(foreign.find(std::to_string(anna.id)), 4, std::to_string(anna.id + 1));
    EXPECT_EQ(boris.Send("GET", foreign).status, 403);
}

TEST_F(ServiceTest, OnlyTheOwnerGetsSaveUrls) {
    anna.SignIn();
    boris.SignIn();
    for (const auto& [name, action] : {std::pair("GameSave", "Get"), {"ProfilePicture", "Post"}}) {
        const json::object request{{"BlobName", name}, {"Action", action}, {"PlayerId", anna.id}};
        for (auto* player : {&anna, &boris})
            EXPECT_EQ(
                player->Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{request}}}).contains("Urls"),
                player == &anna)
                << action << " " << name;
    }
}

TEST(DatabaseTest, TruncatedFilesAreRepaired) {
    const client::TempFolder folder;
    const auto file = folder.Path() / "service.db";
    {
        Database data(file);
    }
    std::filesystem::resize_file(file, 20'000); // cut off, as by a full disk
    for (int start = 0; start < 2; ++start) {
        Database data(file);
        data.Run("INSERT INTO install (player, at) VALUES (?, 1)", start);
        EXPECT_EQ(data.Find<Int>("SELECT COUNT(*) FROM install"), start + 1);
    }
    EXPECT_TRUE(exists(folder.Path() / "service.db.damaged"));
}

TEST_F(ServiceTest, NewPlayersHaveASelectableAvatar) {
    for (int player = 0; player < 12; ++player) {
        ServiceClient somebody(host.Address());
        somebody.SignIn();
        const auto answer = somebody.Ask("Social/Init");
        const auto& avatar = answer.at("CurrentPlayer").at("AvatarUrl");
        EXPECT_EQ(std::ranges::count(answer.at("AvatarOptions").as_array(), avatar), 1) << avatar;
        EXPECT_NE(avatar, "Avatar:Anon");
    }
}

TEST_F(ServiceTest, TheLaterDeviceHoldsTheSession) {
    anna.SignIn();
    boris.SignIn("Identity/Login", anna.deviceKey);
    const auto createSession = [](ServiceClient& device) {
        return TextOf(device.Repeat("Storage/StorageSession", {{"ShouldCreate", true}}, 700), "SessionId");
    };
    const auto isValid = [](ServiceClient& device, const std::string& session) {
        return FlagOf(device.Ask("Storage/StorageSession", {{"ShouldCreate", false}, {"SessionId", session}}),
                      "SessionValid");
    };
    const std::string first = createSession(anna);
    ChatSocket chat(host.Address(), anna.playerToken);
    const std::string second = createSession(boris);
    const auto ping = [&] {
        chat.Send("Ping", {});
        chat.Await("Pong");
    };
    EXPECT_THROW(ping(), std::exception) << "the old device is notified at once";
    EXPECT_FALSE(isValid(anna, first));
    EXPECT_EQ(createSession(anna), first) << "a repeated request returns the old session, which is no longer valid";
    ServiceClient clara(host.Address());
    clara.SignIn();
    createSession(clara);
    EXPECT_TRUE(isValid(boris, second));
    const std::string third =
        TextOf(boris.Ask("Storage/StorageSession", {{"ShouldCreate", true}, {"BeganOn", 9}}), "SessionId");
    boris.Ask("Storage/StorageSession", {{"ShouldCreate", true}, {"BeganOn", 5}});
    EXPECT_TRUE(isValid(boris, third)) << "a delayed request for an older session does not replace the new one";

    const std::string write = SaveUrlPath(anna, "Post"), read = SaveUrlPath(anna, "Get");
    anna.session = first;
    boris.session = third;
    EXPECT_EQ(boris.Send("PUT", write, "what he has done since").status, 200);
    EXPECT_EQ(anna.Send("PUT", write, "on its way for a minute").status, 409);
    host.Do([&](Service& service) {
        Reply writing = service.Handle({.method = "PUT", .target = write, .body = "half written", .session = third});
        service.GetContext().data.Run("UPDATE player SET session = 'of a third device'");
        EXPECT_EQ(Service::RunToEnd(std::move(writing)).status, 409);
    });
    EXPECT_EQ(anna.Send("GET", read).body, "what he has done since");
}

TEST_F(ServiceTest, DamagedSavesAreReplacedByTheLatestBackup) {
    anna.SignIn();
    const std::string read = SaveUrlPath(anna, "Get");
    const auto writeSave = [&](const char* name, const char* save) {
        host.Do([&](Service& service) { WriteBlob(service.GetContext(), {anna.id, "GameSave", name}, save); });
    };
    const auto runSql = [&](const char* sql) {
        host.Do([&](Service& service) { service.GetContext().data.Run(sql); });
    };
    writeSave("PlayerState-11-Archive-2026-3-6", "on Friday");
    runSql("UPDATE blob SET changed = changed - 1");
    writeSave("PlayerState-11-Archive-2026-3-7", "on Saturday");
    writeSave("PlayerState-11", "today");
    EXPECT_EQ(anna.Send("GET", read).body, "today");
    runSql("UPDATE blob SET bytes = 'tod' || x'0000' WHERE id = 'PlayerState-11'");
    EXPECT_EQ(anna.Send("GET", read).body, "on Saturday");
    runSql("DELETE FROM blob WHERE id = 'PlayerState-11'");
    EXPECT_EQ(anna.Send("GET", read).body, "on Saturday");
    runSql("UPDATE blob SET bytes = ''");
    EXPECT_EQ(anna.Send("GET", read).status, 403) << "no copy is left";
}

TEST_F(ServiceTest, RequestsRequireValidTokensAndSignatures) {
    anna.SignIn();
    boris.SignIn();
    const std::string borisToken = boris.playerToken;
    const struct {
        const char* name;
        std::string account, player;
        Refusal refusal;
    } cases[] = {{"no token", "", "", Refusal::BadToken},
                 {"another account's player", boris.accountToken, anna.playerToken, Refusal::BadToken},
                 {"modified token", boris.accountToken + "0", borisToken, Refusal::BadToken},
                 {"player token instead of account token", borisToken, borisToken, Refusal::BadToken}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        boris.accountToken = c.account;
        boris.playerToken = c.player;
        EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/Init")), Int(c.refusal));
    }
    const auto setExpiry = [&](Int seconds) {
        host.Do([&](Service& service) {
            service.GetContext().data.Run("UPDATE account SET expires = ?", ServiceContext::DeviceNow() + seconds);
        });
    };
    setExpiry(60);
    EXPECT_GT(anna.Ask("Identity/RefreshAccount").at("Account").at("sessionTokenExpires").as_int64(),
              ServiceContext::DeviceNow() + day)
        << "the session of an active player is extended";
    setExpiry(0);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Init")), Int(Refusal::ExpiredToken));
    anna.SignIn("Identity/Login", anna.deviceKey);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Init")), 0) << "signing in again creates a valid session";
    host.Do([](Service& service) { service.GetContext().settings.signingSalt = "salt"; });
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Init")), Int(Refusal::Unknown))
        << "requests with a wrong signature are rejected";
}

TEST_F(ServiceTest, EqualTryIdsCreateSeparateAccounts) {
    for (ServiceClient* player : {&anna, &boris}) {
        const json::array credentials{{{"credentialType", 1}, {"credentialKey", NewKey()}}};
        const auto created =
            player->Ask("Identity/CreateAccount", {{"TryId", "1"}, {"credentials", credentials}, {"appId", 47}});
        player->UseAccount(created.at("Account").as_object());
    }
    EXPECT_NE(anna.id, boris.id);
}

TEST_F(ServiceTest, ANewPasswordComesByMailAndEndsAllSessions) {
    anna.SignIn();
    const auto email = [](const char* password) -> json::object {
        return {{"credentials",
                 {{"credentialType", 2}, {"credentialKey", "Anna@Example.org"}, {"credentialValue", password}}},
                {"appId", 47}};
    };
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Identity/AttachCredentials", email("the first"))), 0);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Identity/AttachCredentials", email("another"))), Int(Refusal::EmailTaken))
        << "the first password stays valid";
    boris.SignIn();
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Identity/AttachCredentials", email("mine"))), Int(Refusal::EmailTaken));
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Identity/Login", email("wrong"))), Int(Refusal::AccountNotFound));
    const json::object borisEmail{
        {"credentials",
         {{"credentialType", 2}, {"credentialKey", "boris@example.org"}, {"credentialValue", "his own"}}}};
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Identity/AttachCredentials", borisEmail)), 0);

    const std::string read = SaveUrlPath(anna, "Get"), write = SaveUrlPath(anna, "Post");
    EXPECT_EQ(anna.Send("PUT", write, "hers").status, 200);
    const json::object photo{{"BlobName", "ProfilePicture"}, {"Action", "Post"}};
    const auto signedPhoto = anna.Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{photo}}});
    std::string picture(signedPhoto.at("Urls").at("0").at("FullUrl").as_string());
    const auto match = anna.Ask("Social/Match/FindMatch", {{"IsBotMatch", true}}).at("NewMatch");
    std::string board(match.at("WriteStorageURL").at("FullUrl").as_string());
    for (std::string* address : {&picture, &board}) {
        address->erase(0, address->find("/Blob"));
        EXPECT_EQ(anna.Send("PUT", *address, "hers").status, 200);
    }
    EXPECT_NE(ErrorCodeOf(anna.Ask("Links/Link/Give", {{"Receiver", boris.playerToken}})), 0)
        << "only guests can be merged into an account";
    const auto shiftClock = [&](Int seconds) {
        host.Do([&](Service&) { ServiceContext::SetTestDate(ServiceContext::DeviceNow() + seconds); });
    };
    shiftClock(7 * day);
    EXPECT_EQ(anna.Send("GET", read).status, 200) << "URLs are valid for at least a week";
    shiftClock(2 * day);
    EXPECT_EQ(anna.Send("GET", read).status, 403) << "URLs expire";
    shiftClock(-9 * day);

    const auto answer = boris.Ask("Identity/ResetPassword", {{"email", "anna@example.org"}});
    EXPECT_EQ(TextOf(answer, "Token"), "") << "the token is sent only by mail";
    const std::string link = TextOf(LastMail(), "Link");
    const auto linkParameter = [&](std::string_view name) {
        const auto begin = link.find(name) + name.size();
        return link.substr(begin, link.find('&', begin) - begin);
    };
    const json::object passwordChange{
        {"token", linkParameter("&token=")}, {"hash", linkParameter("&hash=")}, {"password", "second"}};
    shiftClock(hour);
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Identity/ChangePasswordWithToken", passwordChange)),
              Int(Refusal::PasswordLinkExpired));
    shiftClock(-minute);
    EXPECT_EQ(ErrorCodeOf(boris.Repeat("Identity/ChangePasswordWithToken", passwordChange, 500)), 0);
    EXPECT_EQ(ErrorCodeOf(boris.Repeat("Identity/ChangePasswordWithToken", passwordChange, 500)), 0)
        << "a repeated request succeeds";
    EXPECT_NE(ErrorCodeOf(boris.Repeat("Identity/ChangePasswordWithToken", passwordChange, 501)), 0)
        << "a token works only once";
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Init")), Int(Refusal::BadToken));
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Identity/Login", borisEmail)), 0) << "passwords of other accounts do not change";
    EXPECT_EQ(ErrorCodeOf(boris.SignIn("Identity/Login", boris.deviceKey)), 0)
        << "device keys of other accounts stay valid";
    EXPECT_THROW(ChatSocket(host.Address(), anna.playerToken), std::exception)
        << "the old session cannot connect to the chat";
    EXPECT_EQ(anna.Send("GET", read).status, 403) << "old URLs of the save are invalid";
    for (const std::string& address : {write, picture, board}) EXPECT_EQ(anna.Send("PUT", address, "his").status, 403);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Identity/Login", email("the first"))), Int(Refusal::AccountNotFound));
    EXPECT_NE(ErrorCodeOf(ServiceClient(host.Address()).SignIn("Identity/CreateAccount", anna.deviceKey)), 0)
        << "the old device key cannot create a new account";
    EXPECT_EQ(ErrorCodeOf(anna.SignIn("Identity/Login", anna.deviceKey)), Int(Refusal::PasswordChanged))
        << "other devices must sign in with the new password";
    const auto account = anna.Ask("Identity/Login", email("second")).at("Account").as_object();
    anna.UseAccount(account);
    const json::array& credentials = account.at("credentials").as_array();
    ASSERT_EQ(credentials.size(), 2u);
    EXPECT_EQ(ErrorCodeOf(boris.SignIn("Identity/Login", TextOf(credentials[1].as_object(), "credentialKey"))), 0);

    EXPECT_EQ(ErrorCodeOf(anna.Ask("Identity/DeleteAccount", {{"Password", "the first"}})),
              Int(Refusal::AccountNotFound));
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Identity/DeleteAccount", {{"Password", "second"}})), 0);
    EXPECT_EQ(ErrorCodeOf(anna.SignIn("Identity/Login", anna.deviceKey)), Int(Refusal::AccountDeleted));
}

TEST_F(ServiceTest, MailsAndStorageHaveQuotas) {
    const auto countMails = [&] {
        std::ifstream file(host.Outbox());
        return std::ranges::count(std::string(std::istreambuf_iterator<char>(file), {}), '\n');
    };
    const auto attach = [&](ServiceClient& player, std::string_view address) {
        const json::object email{{"credentialType", 2}, {"credentialKey", address}, {"credentialValue", "the first"}};
        return ErrorCodeOf(player.Ask("Identity/AttachCredentials", {{"credentials", email}}));
    };
    anna.SignIn();
    for (const char* invalidAddress :
         {"x;y@example.org", "\"x\"@example.org", "x(y)@example.org", "x:y@example.org", "x@y\n.org"})
        EXPECT_EQ(attach(anna, invalidAddress), Int(Refusal::BadEmail)) << invalidAddress;
    EXPECT_EQ(attach(anna, "anna@example.org"), 0);
    for (int i = 0; i < 30; ++i) anna.Ask("Identity/ResetPassword", {{"email", "anna@example.org"}});
    EXPECT_EQ(countMails(), 1);
    for (int i = 0; i < 25; ++i) {
        const std::string stranger = fmt::format("stranger{}@example.org", i);
        boris.SignIn();
        EXPECT_EQ(attach(boris, stranger), 0);
        boris.Ask("Identity/ResetPassword", {{"email", stranger}});
    }
    EXPECT_EQ(countMails(), 20);
    host.Do([](Service& service) { service.GetContext().data.Run("UPDATE install SET at = 0"); });
    anna.Ask("Identity/ResetPassword", {{"email", "anna@example.org"}});
    EXPECT_EQ(countMails(), 20) << "no second mail within a short time";
    boris.Ask("Identity/ResetPassword", {{"email", "stranger24@example.org"}});
    EXPECT_EQ(countMails(), 21) << "older accounts still get mails after the limit for new ones";
    host.Do([](Service&) { ServiceContext::SetTestDate(ServiceContext::DeviceNow() + day); });
    boris.SignIn();
    EXPECT_EQ(attach(boris, "newcomer@example.org"), 0);
    boris.Ask("Identity/ResetPassword", {{"email", "newcomer@example.org"}});
    EXPECT_EQ(countMails(), 22) << "new accounts get mails again the next day";
    host.Do([](Service& service) {
        for (int i = 0; i < 60; ++i)
            service.GetContext().data.Run("INSERT INTO credential (account, kind, key) VALUES (?, 2, ?)", 1000 + i,
                                          fmt::format("made{}@example.org", i));
    });
    boris.clientAddress = "his";
    for (int i = 0; i < 59; ++i) boris.Ask("Identity/ResetPassword", {{"email", fmt::format("made{}@example.org", i)}});
    EXPECT_EQ(countMails(), 72) << "at most 50 mails per day and client address";
    anna.Ask("Identity/ResetPassword", {{"email", "made59@example.org"}});
    EXPECT_EQ(countMails(), 73) << "the limit for one client address does not affect others";

    host.Do([](Service& service) {
        service.GetContext().settings.publicName = "play.example.org";
        EXPECT_TRUE(service.GetContext().TakeStorageQuota("his", 1 << 30, true));
        EXPECT_FALSE(service.GetContext().TakeStorageQuota("his", 1, true)) << "the daily quota for saves is used up";
        EXPECT_TRUE(service.GetContext().TakeStorageQuota("his", (1 << 30) - 1))
            << "other data have a higher quota than saves";
    });
    json::array scores;
    for (int i = 0; i < 20; ++i)
        scores.push_back({{"LeaderboardName", std::string(80, char('a' + i))}, {"LeaderboardScore", 1}});
    const auto fill = [&](ServiceClient& player) {
        for (int i = 0; i < 50; ++i) {
            for (json::value& score : scores) score.at("LeaderboardName").get_string().back() = char('0' + i);
            player.Ask("Social/RecordLeaderboard", {{"Scores", scores}});
        }
    };
    EXPECT_THROW(fill(boris), std::exception) << "the quota limits uploads until the next day";
    EXPECT_NO_THROW(fill(anna));

    EXPECT_EQ(anna.Send("PUT", SaveUrlPath(anna, "Post"), std::string((16 << 20) + 1, 'x')).status, 413);
    host.Do([&](Service& service) {
        ServiceContext& context = service.GetContext();
        for (const char* name : {"PlayerState-10", "PlayerState-39"})
            WriteBlob(context, {boris.id, "GameSave", name}, "his");
        for (int i = 10; i < 40; ++i)
            for (const char* name : {"PlayerState-{}", "PlayerState-11-Archive-{}"})
                WriteBlob(context, {anna.id, "GameSave", fmt::format(fmt::runtime(name), i)}, "x");
        EXPECT_LE(context.data.Find<Int>("SELECT COUNT(*) FROM blob").value(), 10);
        EXPECT_EQ(ReadBlob(context, {anna.id, "GameSave", "PlayerState-39"}), "x");
        EXPECT_EQ(ReadBlob(context, {boris.id, "GameSave", "PlayerState-10"}), "his");
    });
}

TEST_F(ServiceTest, SlowPasswordChecksDoNotDelayOthers) {
    constexpr std::size_t requestCount = 20;
    anna.clientAddress = "hers";
    anna.SignIn();
    std::deque<ServiceClient> borisClients;
    std::vector<Int> answerNumbers(requestCount);
    for (std::size_t i = 0; i < requestCount; ++i) {
        borisClients.emplace_back(host.Address()).clientAddress = "his";
        borisClients.back().SignIn();
    }
    std::vector<std::jthread> threads;
    for (std::size_t i = 0; i < requestCount; ++i)
        threads.emplace_back([&, i] {
            const json::object email{{"credentialType", 2},
                                     {"credentialKey", fmt::format("{}@example.org", i)},
                                     {"credentialValue", "the first"}};
            answerNumbers[i] =
                NumberOf(borisClients[i].Ask("Identity/AttachCredentials", {{"credentials", email}}), "AnswerNumber");
        });
    // Waits 20 ms. All requests have arrived by then, and the service is still checking the first password.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    const Int annasNumber = NumberOf(anna.Ask("Social/Init"), "AnswerNumber");
    threads.clear();
    EXPECT_LT(std::ranges::count_if(answerNumbers, [&](Int number) { return number < annasNumber; }),
              std::ssize(answerNumbers) / 2);
}

TEST_F(ServiceTest, UnreadAnswersDoNotDelayOthers) {
    const std::string save(16 << 20, 'x');
    std::deque<ServiceClient> borisClients;
    for (int i = 0; i < 8; ++i) borisClients.emplace_back(host.Address()).clientAddress = "his";
    borisClients[0].SignIn();
    borisClients[0].Send("PUT", SaveUrlPath(borisClients[0], "Post"), save);
    const std::string address = SaveUrlPath(borisClients[0], "Get");
    for (ServiceClient& client : borisClients) client.Begin("GET", address);

    anna.clientAddress = "hers";
    anna.SignIn();
    EXPECT_EQ(anna.Send("PUT", SaveUrlPath(anna, "Post"), save).status, 200);

    ChatSocket chat(host.Address(), anna.playerToken);
    chat.Send("RegisterForPresence", {{"PersonsOfInterest", json::array(10'000, 1000)}});
    chat.Send("Ping", {});
    EXPECT_NO_THROW(chat.Await("Pong")) << "the connection continues after the client has read the long response";
}

TEST_F(ServiceTest, DevicesAndLinksMoveToTheLatestAccount) {
    anna.SignIn();
    boris.SignIn();
    const auto devicesOf = [](ServiceClient& player) {
        return player.Ask("Social/Init").at("CurrentPlayer").at("DeviceTokens").as_array().size();
    };
    for (ServiceClient* player : {&anna, &boris})
        player->Ask("Social/Notifications", {{"Register", {{"Token", "of one phone"}}}});
    EXPECT_EQ(devicesOf(anna), 0u);
    EXPECT_EQ(devicesOf(boris), 1u);

    const auto linkOf = [](ServiceClient& player) -> json::object {
        const json::object request{{"URL", "AppAction=InvitedByPlayer"}, {"IsAppLink", true}};
        return {{"UniqueId", player.Ask("Links/Link/Create", request).at("StructuredLink").at("UniqueID")}};
    };
    const json::object followedLink = linkOf(anna);
    boris.Ask("Links/Link/Click", followedLink); // does not count: anna and boris become one player below
    ServiceClient earlier(host.Address()), invited(host.Address());
    for (ServiceClient* newcomer : {&earlier, &invited}) newcomer->SignIn();
    earlier.Ask("Links/Link/Click", followedLink);
    const json::object linkOfEarlier = linkOf(earlier);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Links/Link/Give", {{"Receiver", boris.playerToken}})), 0);
    const auto followed = invited.Ask("Links/Link/Click", followedLink).at("StructuredLink");
    EXPECT_EQ(followed.at("CreatedByPlayer"), boris.id);
    const auto secondClick = invited.Ask("Links/Link/Click", linkOfEarlier); // boris has already invited this player
    EXPECT_EQ(secondClick.at("StructuredLink").at("CreatedByPlayer"), earlier.id);
    host.SetClockOffset(80 * day);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Links/Link/Click", followedLink)), 0)
        << "the link is still valid, but only new players count";
    // This claim has no effect, because the player was invited by boris and not by anna.
    anna.Ask("Social/ClaimInstallAttribution", {{"ClaimedPids", std::to_string(invited.id)}});
    EXPECT_EQ(boris.Ask("Social/Init").at("CurrentPlayer").at("InstallAttributions").as_array().size(), 2u);
    const auto claim = [&](const std::string& players) {
        const auto paid = boris.Ask("Social/ClaimInstallAttribution", {{"ClaimedPids", players}});
        return paid.at("CurrentPlayer").at("InstallAttributions");
    };
    EXPECT_EQ(claim(std::to_string(earlier.id)), json::array{invited.id});
    EXPECT_EQ(claim(fmt::format("{},{}", earlier.id, invited.id)), json::array());

    invited.Ask("Social/Match/FindMatch", {{"IsBotMatch", true}});
    host.Do([&](Service& service) {
        service.GetContext().data.Run("INSERT INTO board (match, text) SELECT id, hex(zeroblob(17000000)) FROM match");
    });
    EXPECT_NE(ErrorCodeOf(invited.Ask("Links/Link/Give", {{"Receiver", anna.playerToken}})), 0)
        << "guests with very large boards cannot be merged";
    host.Do([&](Service& service) {
        service.GetContext().data.Run("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 2001) "
                                      "INSERT INTO follow SELECT ?, i FROM n",
                                      boris.id);
    });
    EXPECT_NE(ErrorCodeOf(earlier.Ask("Links/Link/Give", {{"Receiver", boris.playerToken}})), 0)
        << "an account with too many friends cannot take over a guest";
}

TEST_F(ServiceTest, FullOutboxStillTakesPasswordMails) {
    anna.SignIn();
    boris.SignIn();
    const json::object email{
        {"credentialType", 2}, {"credentialKey", "anna@example.org"}, {"credentialValue", "the first"}};
    anna.Ask("Identity/AttachCredentials", {{"credentials", email}});
    std::ofstream(host.Outbox()) << std::string(17 << 20, ' ') << "\n";
    anna.Ask("Identity/ResetPassword", {{"email", "anna@example.org"}});
    boris.Ask("Social/UpdateFollowing", {{"FollowingPid", anna.id}, {"IsFollowing", true}, {"SendPushNotif", true}});
    EXPECT_EQ(TextOf(LastMail(), "Kind"), "ResetPassword");
    EXPECT_GT(std::filesystem::file_size(host.Outbox()), 17u << 20) << "older messages are still in the outbox";
}

TEST_F(ServiceTest, ConnectionsAndPingsAreLimited) {
    anna.SignIn();
    std::deque<ChatSocket> sockets;
    for (int i = 0; i < 31; ++i) sockets.emplace_back(host.Address(), anna.playerToken);
    sockets.back().Send("Ping", {});
    EXPECT_NO_THROW(sockets.back().Await("Pong"));
    EXPECT_THROW(sockets.front().Await("NewMessage"), std::exception) << "the oldest connection is closed";
    const auto flood = [&] {
        for (int i = 0; i < 1000; ++i) sockets.back().SendPing();
        sockets.back().Send("Ping", {});
        sockets.back().Await("Pong");
    };
    EXPECT_THROW(flood(), std::exception) << "connections that send too many pings are closed";
}

TEST_F(ServiceTest, PresenceUpdatesAreLimited) {
    struct CountingConnection : ChatConnection {
        explicit CountingConnection(Id playerId) { player = playerId; }
        void Send(std::shared_ptr<const std::string>) override { ++frames; }
        void Drop() override {}
        std::size_t frames = 0;
    };
    host.Do([](Service& service) {
        ChatHub hub(service.GetContext());
        CountingConnection friendly(1), reconnecting(2);
        hub.Connect(friendly);
        json::array friendIds;
        for (Id player = 2; player < 102; ++player) friendIds.push_back(player);
        const std::string persons = json::serialize(json::object{{"PersonsOfInterest", std::move(friendIds)}});
        hub.Receive(friendly,
                    json::serialize(json::object{{"CommandType", "RegisterForPresence"}, {"Payload", persons}}));
        std::list<CountingConnection> friends;
        for (Id player = 2; player < 102; ++player) hub.Connect(friends.emplace_back(player));
        EXPECT_EQ(friendly.frames, 1 + friends.size()) << "each friend's status is sent once";
        for (CountingConnection& connection : friends) hub.Disconnect(connection);
        for (int i = 0; i < 1000; ++i) {
            hub.Connect(reconnecting);
            hub.Disconnect(reconnecting);
        }
        EXPECT_LE(friendly.frames, 301u);
        hub.Disconnect(friendly);
    });
}

TEST_F(ServiceTest, PasswordGuessesAreLimited) {
    anna.SignIn();
    const auto askAs = [](ServiceClient& player, const char* action, const char* password) {
        const json::object credentials{
            {"credentialType", 2}, {"credentialKey", "anna@example.org"}, {"credentialValue", password}};
        return ErrorCodeOf(player.Ask(action, {{"credentials", credentials}, {"appId", 47}}));
    };
    const auto ask = [&](const char* action, const char* password) { return askAs(anna, action, password); };
    ASSERT_EQ(ask("Identity/AttachCredentials", "the right"), 0);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ask("Identity/Login", "wrong"), Int(Refusal::AccountNotFound));
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ask("Identity/AttachCredentials", "wrong"), Int(Refusal::EmailTaken));
    for (const int seconds : {0, 30}) {
        host.SetClockOffset(seconds);
        EXPECT_NE(ask("Identity/Login", "the right"), 0);
    }
    host.SetClockOffset(61);
    EXPECT_EQ(ask("Identity/Login", "the right"), 0) << "further attempts do not extend the delay of one minute";

    anna.clientAddress = "hers";
    boris.clientAddress = "his";
    for (int i = 0; i < 6; ++i) EXPECT_NE(askAs(boris, "Identity/Login", "wrong"), 0);
    host.Do([](Service& service) {
        for (auto& [account, guesses] : service.GetContext().passwordGuesses)
            guesses.wrong = 1000; // simulates a thousand wrong guesses, as made in a day
    });
    EXPECT_EQ(ask("Identity/Login", "the right"), 0) << "wrong guesses from other addresses do not lock out the player";
    for (ServiceClient* player : {&boris, &anna})
        for (int i = 0; i < 4; ++i) EXPECT_NE(askAs(*player, "Identity/Login", "wrong"), 0);
    EXPECT_NE(ask("Identity/Login", "the right"), 0) << "the total number of wrong guesses is limited";
    host.SetClockOffset(200);
    host.Do([](Service& service) {
        service.GetContext().data.Run(
            "UPDATE credential SET password = x'000102030405060708090a0b0c0d0e0fa7cb14e4238d0156"
            "d37d7beed47ea318d6c8a34b4cbac276167ffdb1fd1cb12d' WHERE kind = 2");
    });
    EXPECT_EQ(ask("Identity/Login", "secret-1"), 0) << "passwords in the old hash format still work";
}

TEST(ServerTest, SilentClientsAreDisconnected) {
    using std::chrono::milliseconds;
    ServiceHost host({}, {.clientTimeout = milliseconds(50)}),
        other({}, {.idleTimeout = milliseconds(400), .tick = milliseconds(5)});
    ServiceClient silent(host.Address()), slow(other.Address());
    for (ServiceClient* client : {&silent, &slow}) client->SignIn();
    std::this_thread::sleep_for(milliseconds(500));
    EXPECT_THROW(silent.Ask("Identity/RefreshAccount"), std::exception);
    EXPECT_NO_THROW(slow.Ask("Identity/RefreshAccount")) << "a connected client keeps the service running";
}

TEST_F(ServiceTest, ProviderSignInFindsItsAccount) {
    const struct {
        const char* action;
        int kind;
    } cases[] = {{"AppleConnect", 3}, {"GoogleConnect", 4}, {"FacebookConnect", 5}, {"FacebookConnectLimited", 5}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.action);
        ServiceClient first(host.Address()), second(host.Address());
        first.SignIn();
        second.SignIn();
        const std::string action = fmt::format("Identity/{}", c.action);
        const json::object proof{{"AuthToken", fmt::format("test:{}", c.action)}};
        const auto linked = first.Ask(action, proof).at("Account");
        EXPECT_EQ(linked.at("credentials").at(1).at("credentialType"), c.kind);
        EXPECT_EQ(second.Ask(action, proof).at("Account").at("AccountId"), linked.at("AccountId"));
        EXPECT_NE(ErrorCodeOf(second.Ask(action, {{"AuthToken", "anybody"}})), 0);
        const json::object guess{{"credentialType", c.kind}, {"credentialKey", proof.at("AuthToken")}};
        EXPECT_NE(ErrorCodeOf(second.Ask("Identity/Login", {{"credentials", guess}})), 0)
            << "a user name without a token is rejected";
        const json::object device{{"credentialType", 1}, {"credentialKey", NewKey()}};
        const json::array credentials{json::object{{"credentialType", c.kind}, {"credentialKey", "test:of another"}},
                                      device};
        EXPECT_NE(ErrorCodeOf(second.Ask("Identity/CreateAccount", {{"credentials", credentials}})), 0)
            << "a new account also needs a valid token";
    }
}

TEST_F(ServiceTest, DeletedAccountsAreReportedAsDeleted) {
    anna.SignIn();
    const std::string read = SaveUrlPath(anna, "Get"), write = SaveUrlPath(anna, "Post");
    anna.Send("PUT", write, "save");
    ChatSocket chat(host.Address(), anna.playerToken);
    EXPECT_EQ(ErrorCodeOf(anna.Repeat("Identity/DeleteAccount", {}, 900)), 0);
    EXPECT_EQ(ErrorCodeOf(anna.Repeat("Identity/DeleteAccount", {}, 900)), 0) << "a repeated request succeeds";
    EXPECT_THROW(chat.Await("NewMessage"), std::exception) << "the chat connection is closed";
    EXPECT_EQ(anna.Send("PUT", write, "late").status, 403) << "deleted saves cannot be written again";
    EXPECT_EQ(anna.Send("GET", read).status, 403);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Init")), Int(Refusal::AccountDeleted));
    EXPECT_EQ(ErrorCodeOf(boris.SignIn("Identity/Login", anna.deviceKey)), Int(Refusal::AccountDeleted));
}

TEST_F(ServiceTest, DeletingAnAccountRemovesPersonalData) {
    for (const auto& [player, name] : {std::pair(&anna, std::string("anna")), {&boris, "boris"}}) {
        player->SignIn();
        const json::object email{
            {"credentialType", 2}, {"credentialKey", name + "@example.org"}, {"credentialValue", "the first"}};
        const std::pair<const char*, json::object> requests[] = {
            {"Identity/AttachCredentials", {{"credentials", email}}},
            {"Social/UpdateScreenName", {{"NewScreenName", name}}},
            {"Social/UpdatePrivateProfile", {{"PrivateName", name + " smith"}, {"PrivateAvatarUrl", name}}},
            {"Social/UpdateMeta", {{"ClientMeta", name}}},
            {"Social/UpdateFollowing", {{"FollowingPid", CompetingBots().front()}, {"IsFollowing", true}}},
            {"Social/Notifications", {{"Register", {{"Token", name + "'s phone"}}}}},
            {"Social/SocialNetwork", {{"Facebook", {{"AuthToken", "test:" + name}, {"FacebookUserId", player->id}}}}}};
        for (const auto& [action, body] : requests) EXPECT_EQ(ErrorCodeOf(player->Ask(action, body)), 0) << action;
        std::string save;
        while (save.size() < 200'000) save += name; // long enough to be stored in pieces
        for (const std::string& next : {save, name}) player->Send("PUT", SaveUrlPath(*player, "Post"), next);
    }
    const auto countColumnsWith = [&](const char* name) {
        int columns = 0;
        host.Do([&](Service& service) {
            Database& data = service.GetContext().data;
            for (const std::string& table :
                 data.All<std::string>("SELECT name FROM sqlite_master WHERE type = 'table'"))
                for (const std::string& column : data.All<std::string>("SELECT name FROM pragma_table_info(?)", table))
                    columns +=
                        data.Find<Int>(fmt::format("SELECT 1 FROM {} WHERE instr(\"{}\", ?)", table, column), name)
                            .has_value();
        });
        return columns;
    };
    const int countBefore = countColumnsWith("anna");
    EXPECT_GE(countBefore, 9);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Identity/DeleteAccount", {{"Password", "the first"}})), 0);
    host.Do([](Service& service) {
        while (WipeFreePiece(service.GetContext())) {
        }
    });
    EXPECT_EQ(countColumnsWith("anna"), 0);
    EXPECT_EQ(countColumnsWith("boris"), countBefore) << "data of other players are kept";
    EXPECT_EQ(boris.Ask("Social/Init").at("Friends").as_array().size(), 1u);
}

TEST_F(ServiceTest, PlayersFindAndFollowEachOther) {
    anna.SignIn();
    boris.SignIn();
    const std::pair<int, Refusal> lengths[] = {
        {2, Refusal::NameTooShort}, {3, Refusal()}, {32, Refusal()}, {33, Refusal::NameTooLong}};
    for (const auto& [length, refusal] : lengths)
        EXPECT_EQ(
            ErrorCodeOf(anna.Ask("Social/UpdateScreenName", {{"NewScreenName", fmt::format("{:я>{}}", "", length)}})),
            Int(refusal))
            << length;
    for (const char* avatar : {"Avatar:Owl", "Avatar:Cat"})
        EXPECT_EQ(
            ErrorCodeOf(anna.Ask("Social/UpdateScreenName", {{"NewScreenName", "100%_Анна"}, {"AvatarUrl", avatar}})),
            0);
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/UpdateScreenName", {{"NewScreenName", "100%_Ан\u202E\nна "}})),
              Int(Refusal::NameTaken))
        << "the name looks the same as an existing one";
    const auto searchPlayers = [&](const char* term) {
        return boris.Ask("Social/Search/FindPlayer", {{"QueryArgs", {{"SearchTerm", term}}}})
            .at("SearchResults")
            .as_object();
    };
    EXPECT_TRUE(searchPlayers("100%").contains(std::to_string(anna.id)));
    anna.Ask("Social/UpdateProfilePicture", {{"ProfilePictureTimestamp", 1}});
    for (int i = 0; i < 2; ++i) boris.Ask("Social/PlayerReporting/ProfilePicture", {{"PlayerId", anna.id}});
    const auto seen = searchPlayers("100%").at(std::to_string(anna.id)).as_object();
    EXPECT_FALSE(seen.contains("DeviceTokens")) << "device tokens are private";
    EXPECT_EQ(seen.at("ProfilePictureReports"), 1) << "a picture is hidden only after two players have reported it";
    const auto renewed = anna.Ask("Social/UpdateProfilePicture", {{"ProfilePictureTimestamp", 2}});
    EXPECT_EQ(renewed.at("CurrentPlayer").at("ProfilePictureReports"), 0) << "a new picture starts without reports";
    EXPECT_TRUE(searchPlayers("100%_аННа").contains(std::to_string(anna.id))) << "the search ignores case";
    EXPECT_TRUE(searchPlayers("%").empty()) << "a percent sign is not a wildcard";
    const std::string longest = fmt::format("{:字>32}", "");
    boris.Ask("Social/UpdateScreenName", {{"NewScreenName", longest}});
    EXPECT_EQ(anna.Ask("Social/Search/FindPlayer", {{"QueryArgs", {{"SearchTerm", longest}}}})
                  .at("SearchResults")
                  .as_object()
                  .size(),
              1u);
    anna.Ask("Social/UpdatePrivateProfile", {{"PrivateName", "Anna Smith"}});
    boris.Ask("Social/UpdateFollowing", {{"FollowingPid", anna.id}, {"IsFollowing", true}});
    EXPECT_FALSE(boris.Ask("Social/Init").at("Friends").at(0).as_object().contains("PrivateName"))
        << "private names are visible only to players whom their owner follows";
    anna.Ask("Social/UpdateFollowing", {{"FollowingPid", boris.id}, {"IsFollowing", true}});
    EXPECT_EQ(boris.Ask("Social/Init").at("Friends").at(0).at("PrivateName"), "Anna Smith");
    EXPECT_EQ(boris.Ask("Social/Init").at("Friends").at(0).at("ScreenName"), "100%_Анна");
    anna.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", boris.id}, {"IsAdd", true}});
    EXPECT_FALSE(boris.Ask("Social/Init").at("Friends").at(0).as_object().contains("PrivateName"))
        << "blocked players do not see the private name";

    ChatSocket chat(host.Address(), anna.playerToken);
    chat.Send("JoinRoom", {});
    chat.Await("RoomJoinResult");
    boris.Ask("Social/UpdateFollowing", {{"FollowingPid", CompetingBots().front()}, {"IsFollowing", true}});
    const auto unfollowed = boris.Ask("Social/UpdateFollowing", {{"FollowingPid", anna.id}, {"IsFollowing", false}});
    EXPECT_EQ(unfollowed.at("CurrentPlayer").at("FollowingPlayerIds"), json::array{CompetingBots().front()});
    // Waits for the message that makes anna's client reload her profile, because the list of her followers has changed.
    while (TextOf(chat.Await("NewMessage"), "Subject") != "Profile") {
    }
}

/// Checks that followers are not notified of new statistics, which clients send after each turn. Each notification
/// would make the followers' clients request the profile again.
TEST_F(ServiceTest, FriendsAreNotifiedOfVisibleChangesOnly) {
    ServiceClient clara(host.Address());
    for (ServiceClient* player : {&anna, &boris, &clara}) player->SignIn();
    boris.Ask("Social/UpdateFollowing", {{"FollowingPid", anna.id}, {"IsFollowing", true}});
    ChatSocket chat(host.Address(), boris.playerToken);
    chat.Send("JoinRoom", {});
    chat.Await("RoomJoinResult");
    const auto countProfileUpdates = [&](const char* action, const char* meta) {
        anna.Ask(action, {{"ClientMeta", meta}});
        clara.Ask("Social/UpdateFollowing", {{"FollowingPid", boris.id}}); // marks the end of boris's messages
        int count = 0;
        while (NumberOf(chat.Await("NewMessage"), "SentBy") != clara.id) ++count;
        return count;
    };
    EXPECT_EQ(countProfileUpdates("Social/UpdateMeta", R"({"CosmeticAvatarId": 12, "Coins": 100})"), 1);
    EXPECT_EQ(countProfileUpdates("Social/UpdateMeta", R"({"CosmeticAvatarId": 12, "Coins": 95})"), 0);
    EXPECT_EQ(countProfileUpdates("Social/Init", R"({"Coins": 120, "CosmeticAvatarId": 12})"), 0)
        << "an unchanged avatar is not announced at the next start";
    EXPECT_EQ(countProfileUpdates("Social/UpdateMeta", R"({"Coins": 120, "CosmeticAvatarId": 13})"), 1);
    EXPECT_EQ(boris.Ask("Social/Init").at("Friends").at(0).at("ClientTrustedMeta"),
              R"({"Coins": 120, "CosmeticAvatarId": 13})");
}

TEST_F(ServiceTest, MalformedRequestsAreAnswered) {
    anna.SignIn();
    const std::string tokens =
        fmt::format(R"("UserSessionToken":"{}","GameSessionToken":"{}")", anna.accountToken, anna.playerToken);
    const std::string values[] = {"null", "[]", "{}", "-1", "1e300", R"("\u0000")", R"([[1],{"a":[]}])"};
    std::vector<std::string> actions;
    host.Do([&](Service& service) { actions = service.ActionNames(); });
    ASSERT_GT(actions.size(), 60u);
    for (const std::string& action : actions) {
        if (action == "Identity/DeleteAccount") continue;
        std::vector<std::string> parts;
        for (const auto part : std::views::split(action, '/')) parts.emplace_back(part.begin(), part.end());
        const std::string target =
            fmt::format("/{}?Action={}{}", parts[0], parts[1], parts.size() > 2 ? "&SubAction=" + parts[2] : "");
        for (const std::string& value : values) {
            std::string body = "{" + tokens;
            for (const char* name : {"credentials", "MatchId", "Scores", "Queries", "RequestedUrls", "PlayerIds",
                                     "TeamId", "EventId", "Amount", "ExpiryMessages", "SerializedGameState", "Register",
                                     "QueryArgs", "Facebook", "OpponentPlayerId", "BatchSize"})
                body += fmt::format(R"(,"{}":{})", name, value);
            EXPECT_EQ(anna.Send("POST", target, body + "}").status, 200) << action << " with " << value;
        }
    }
    EXPECT_NE(ErrorCodeOf(anna.Ask("Social/ResolveProfiles", {{"PlayerIds", json::array(150'000, 1)}})), 0)
        << "requests with too many player IDs are rejected";
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Init")), 0);
    for (const char* target : {"/Blob/x", "/Blob/1/a/b?expires=99999999999&signature=1", "/", "//", "/ws", "/Social"})
        anna.Send("GET", target);
}

TEST_F(ServiceTest, BuildContentIsPublished) {
    const auto content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
    const auto publication = ReadPublication(content);
    ASSERT_GE(publication.files.size(), 4u);
    for (const auto& [path, bytes] : publication.files) EXPECT_FALSE(bytes.empty()) << path;
    EXPECT_EQ(anna.Send("GET", "/../service.db").status, 404);
}

TEST(PublicServiceTest, UrlsUseThePublicName) {
    const auto content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
    ServiceHost host({.publicName = "play.example.org:8443", .content = content});
    ServiceClient anna(host.Address());
    anna.SignIn();
    const json::object request{{"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"}, {"Action", "Get"}};
    const auto save = anna.Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{request}}});
    const auto match = anna.Ask("Social/Match/FindMatch", {{"IsBotMatch", true}}).at("NewMatch");
    const json::object email{
        {"credentialType", 2}, {"credentialKey", "anna@example.org"}, {"credentialValue", "the first"}};
    anna.Ask("Identity/AttachCredentials", {{"credentials", email}});
    anna.Ask("Identity/ResetPassword", {{"email", "anna@example.org"}});
    std::ifstream outbox(host.Outbox());
    std::string mail;
    std::getline(outbox, mail);
    for (const json::value& address : {save.at("Urls").at("0").at("FullUrl"), match.at("ReadStorageURL").at("FullUrl"),
                                       json::parse(mail).at("Link")})
        EXPECT_TRUE(address.as_string().starts_with("https://play.example.org:8443/")) << address;
    EXPECT_EQ(anna.Ask("Social/Init").at("Chat").at("ChatUrl"), "wss://play.example.org:8443/");
    const auto configuration = json::parse(anna.Send("GET", "/Discover").body).at("appDetails").at("appConfiguration");
    EXPECT_EQ(configuration.at("cdnUrl"), "play.example.org:8443");
    const std::string version(configuration.at("Android").at("defaultManifestVersion").as_string());
    const auto response = anna.Send("GET", fmt::format("/Manifests/prod/manifest-android-{}.bytes", version));
    game::AssetManifest manifest;
    ASSERT_TRUE(manifest.ParseFromString(response.body));
    for (const auto& [name, details] : manifest.contents())
        if (name.ends_with("GameData.bin"))
            EXPECT_EQ(
                anna.Send("GET", fmt::format("/Assets/prod/android/GameData-{}-android.bin", details.version())).status,
                200);
}

TEST(PublicServiceTest, UnsafeSettingsAreRefusedWithAPublicName) {
    const client::TempFolder folder;
    const struct {
        const char* name;
        Settings settings;
    } cases[] = {{"trial service", {.publicName = "play.example.org", .isTrial = true}},
                 {"sample secret for requests",
                  {.publicName = "play.example.org", .signingSalt = "5804f7a0871ff21523124a29dcbd637b"}},
                 {"sample secret for rewards",
                  {.publicName = "play.example.org", .helpSalt = "f558bffc-c8b6-490f-afc7-b8660ce8cdc5"}},
                 {"URL instead of a host name", {.publicName = "https://play.example.org"}}};
    for (auto [name, settings] : cases) {
        settings.folder = folder.Path();
        EXPECT_THROW(Service{settings}, std::runtime_error) << name;
    }
    EXPECT_NO_THROW(Service({.folder = folder.Path(), .publicName = "play.example.org", .signingSalt = "mine"}));
}

TEST_F(ServiceTest, DiscoveryAnswerIsValid) {
    const auto response = anna.Send("GET", "/Discover?Action=Discover&AppId=47");
    game::ServiceDiscoveryResponse answer;
    ASSERT_TRUE(google::protobuf::util::JsonStringToMessage(response.body, &answer).ok()) << response.body;
    EXPECT_EQ(answer.app_details().app_id(), 47);
    EXPECT_TRUE(answer.app_details().has_app_configuration() && answer.has_full_catalog());
    host.ChangeDiscovery({{"appDetails", {{"appConfiguration", {{"appDown", true}}}}}});
    EXPECT_TRUE(anna.Send("GET", "/Discover").body.contains("\"appDown\":true"));
    EXPECT_NEAR(std::stod(answer.current_time_nano()) / 1e9, double(ServiceContext::DeviceNow()), 10);
}

} // namespace backend
