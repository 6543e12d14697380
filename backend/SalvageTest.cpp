#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "backend/Blobs.h"
#include "backend/Community.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "platform/core/Files.h"
#include "platform/core/TestFolders.h"

namespace backend {

namespace {

/// The data that must survive damage, by kind and id.
using Snapshot = std::map<std::string, std::string>;

Snapshot TakeSnapshot(Database& data) {
    Snapshot snapshot;
    for (const char* sql : {"SELECT 'account ' || id, '' FROM account", "SELECT 'key ' || key, account FROM credential",
                            "SELECT 'player ' || id, account FROM player WHERE account > 0",
                            "SELECT 'friend ' || follower, followed FROM follow",
                            "SELECT 'match ' || m.key, m.turns || b.text || group_concat(s.player) FROM match m "
                            "JOIN board b ON b.match = m.id JOIN (SELECT * FROM seat ORDER BY match, place) s ON "
                            "s.match = m.id GROUP BY m.id",
                            "SELECT 'save ' || owner, bytes FROM blob"})
        for (auto& [name, value] : data.All<std::string, std::string>(sql)) snapshot[name] = std::move(value);
    return snapshot;
}

Settings WithCommunity() {
    Settings settings;
    settings.community = ReadCommunity(platform::SourceFolder() / "data/community");
    return settings;
}

/// A database that many players have used.
class UsedDatabase {
public:
    explicit UsedDatabase(int players, const Settings& settings = {}) {
        ServiceHost host(settings);
        std::vector<Id> playerIds;
        const std::string board =
            json::serialize(json::value(R"({"history":[],"letters":")" + std::string(9000, 'a') + R"("})"));
        for (int i = 0; i < players; ++i) {
            ServiceClient player(host.Address());
            player.SignIn();
            host.Do([&](Service& service) {
                WriteBlob(service.GetContext(), {player.id, "GameSave", "PlayerState-11"},
                          std::string(std::size_t(i * 997 % 30'000), char('a' + i % 26)));
            });
            if (!playerIds.empty()) {
                const Id other = playerIds[std::size_t(i * 7) % playerIds.size()];
                const auto created = player.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", other}});
                player.Ask("Social/Match/StartMatch", {{"MatchId", created.at("NewMatch").at("UniqueId")},
                                                       {"StoreGameStateOnMatch", true},
                                                       {"SerializedGameState", board}});
                player.Ask("Social/UpdateFollowing", {{"FollowingPid", other}, {"IsFollowing", true}});
            }
            player.Ask("Social/Team/Create", {{"TeamName", fmt::format("Team {}", i)}, {"Emblem", "Emblem_01"}});
            playerIds.push_back(player.id);
            keys.push_back(player.deviceKey);
            // Copies the database with its write-ahead log, as if the service had been killed.
            if (i == players - 1)
                host.Do([&](Service&) {
                    for (const char* part : {"", "-wal"})
                        std::filesystem::copy(host.Folder() / ("service.db" + std::string(part)),
                                              folder.Path() / ("used.db" + std::string(part)));
                });
        }
    }
    std::filesystem::path Copy(const std::string& name, bool isClosed) {
        if (isClosed) Database merged(folder.Path() / "used.db");
        const auto copy = folder.Path() / name;
        for (const char* part : {"", "-wal"})
            if (std::filesystem::exists(folder.Path() / ("used.db" + std::string(part))))
                std::filesystem::copy(folder.Path() / ("used.db" + std::string(part)), copy.string() + part);
        return copy;
    }

    std::vector<std::string> keys; ///< device keys of the players

private:
    client::TempFolder folder;
};

/// The requests of a client at startup.
constexpr const char* startupActions[] = {"Social/Init", "Social/Match/RefreshMatches", "Social/Team/Refresh",
                                          "Social/League/Refresh"};

void Overwrite(const std::filesystem::path& file, std::streamoff at, std::string_view bytes) {
    std::fstream damaged(file, std::ios::in | std::ios::out | std::ios::binary);
    damaged.seekp(at);
    damaged.write(bytes.data(), std::streamsize(bytes.size()));
}

/// Damages one page of the database. Checks that nothing is lost except matches and saves on that page.
const client::Trial damagedPages("damaged_pages", 12, 100, [](int seed, int rounds) {
    constexpr Int pageSize = 8192;
    UsedDatabase used(150, WithCommunity());
    ServiceHost host(WithCommunity());
    const auto intactFile = used.Copy("whole.db", true);
    Database original(intactFile);
    const Snapshot before = TakeSnapshot(original);
    const auto trees = original.All<std::string>("SELECT DISTINCT name FROM dbstat ORDER BY name");
    std::mt19937 random(static_cast<unsigned>(seed));
    int roundsWithLosses = 0;
    for (int round = 0; round < rounds; ++round) {
        // Chooses a table first. Otherwise most damaged pages would contain saves.
        const std::string& tree = trees[random() % trees.size()];
        const auto pages =
            original.All<Int, std::string, Int>("SELECT pageno, pagetype, ncell FROM dbstat WHERE name = ?", tree);
        const auto& [page, kind, cells] = pages[random() % pages.size()];
        SCOPED_TRACE(fmt::format("page {}: {} {}", page, tree, kind));
        host.Stop();
        for (const auto& entry : std::filesystem::directory_iterator(host.Folder())) remove_all(entry);
        const auto file = host.Folder() / "service.db";
        std::filesystem::copy(intactFile, file);
        std::string garbage(pageSize, '\0');
        if (random() % 2) std::ranges::generate(garbage, [&] { return char(random()); });
        Overwrite(file, std::streamoff((page - 1) * pageSize), garbage);
        MarkDamaged(file);
        host.Start();
        Snapshot after;
        host.Do([&](Service& service) { after = TakeSnapshot(service.GetContext().data); });
        const bool holdsMatches = tree == "match" || tree == "board";
        const bool holdsRows = (holdsMatches || tree == "blob") && kind != "internal";
        Int missing = 0;
        for (const auto& [name, value] : before)
            if (const auto found = after.find(name); found == after.end() || found->second != value) {
                const bool mayBeMissing = name.starts_with(holdsMatches ? "match" : "save");
                EXPECT_TRUE(holdsRows && mayBeMissing) << name;
                ++missing;
            }
        EXPECT_LE(missing, kind == "overflow" ? 1 : cells);
        roundsWithLosses += missing > 0;
        ServiceClient player(host.Address());
        EXPECT_TRUE(FlagOf(player.SignIn("Identity/Login", used.keys[random() % used.keys.size()]), "Successful"));
        for (const char* action : startupActions) EXPECT_TRUE(FlagOf(player.Ask(action), "Successful")) << action;
        if (testing::Test::HasFailure()) break;
    }
    return fmt::format("{} damaged pages, of which {} held matches or saves; no account was lost", rounds,
                       roundsWithLosses);
});

/// Plays while the service's database is damaged. Like the game, it repeats unanswered requests and signs in again.
class RegularPlayer {
public:
    explicit RegularPlayer(const std::string& address) : client(address) { client.SignIn(); }

    void PlayEvening(int day) {
        Ask("Storage/StorageSession", {{"ShouldCreate", true}});
        for (const char* action : startupActions) Ask(action, {});
        Ask("Social/Match/FindMatch",
            {{"Format", "Default"}, {"Difficulty", "Easy"}, {"Locale", "en"}, {"QueueName", "Default"}});
        const std::string found = TransferSave("Get", "PlayerState-11", "GET");
        EXPECT_TRUE(found.empty() || saves.contains(found)) << "the service must return only saves that were uploaded";
        const std::string save = std::string(20'000, char('a' + day % 26)) + std::to_string(day);
        saves.insert(save);
        TransferSave("Post", "PlayerState-11", "PUT", save);
        TransferSave("Post", fmt::format("PlayerState-11-Archive-{}", day), "PUT", save);
    }
    int Accounts() const { return accounts; }

private:
    static constexpr int maxAttempts = 4;

    json::object Ask(std::string_view action, const json::object& members) {
        int error = 0;
        for (int attempt = 0; attempt < maxAttempts; ++attempt) try {
                json::object answer = client.Ask(action, members);
                error = int(NumberOf(answer, "ErrorCode"));
                if (FlagOf(answer, "Successful")) return answer;
                if (error < int(Refusal::BadToken) || error > int(Refusal::UnknownAccount)) return answer;
                const auto back = client.SignIn("Identity/Login", client.deviceKey);
                if (!FlagOf(back, "Successful") && ++accounts) client.SignIn();
            } catch (const std::exception&) { // the service has not answered
            }
        ADD_FAILURE() << action << " fails after all retries: " << error;
        return {};
    }
    std::string TransferSave(const char* action, const std::string& id, const char* method,
                             const std::string& bytes = {}) {
        const auto answer =
            Ask("Storage/GenerateSignedUrl",
                {{"RequestedUrls",
                  json::array{{{"BlobName", "GameSave"}, {"BlobId", id}, {"Action", action}, {"UrlRequestId", "1"}}}}});
        if (!answer.contains("Urls")) return {};
        const std::string url(answer.at("Urls").at("0").at("FullUrl").as_string());
        for (int attempt = 0; attempt < maxAttempts; ++attempt)
            if (const auto got = client.Send(method, url.substr(url.find("/Blob")), bytes); got.status != 500)
                return got.status == 200 ? got.body : "";
        ADD_FAILURE() << method << " fails after all retries";
        return {};
    }

    ServiceClient client;
    std::set<std::string> saves;
    int accounts = 1;
};

void DamageRandomPage(Database& data, const std::filesystem::path& file, std::mt19937& random) {
    constexpr Int pageSize = 8192;
    data.Find<Int>("PRAGMA wal_checkpoint(TRUNCATE)");
    const Int pages = data.Find<Int>("PRAGMA page_count").value();
    std::string garbage(random() % 3 ? pageSize : 1, '\0');
    if (random() % 2) std::ranges::generate(garbage, [&] { return char(random()); });
    const Int page =
        random() % 4 ? random() % pages : random() % 3; // often one of the first pages, which lead to all others
    Overwrite(file, page * pageSize + (garbage.size() > 1 ? 0 : random() % pageSize), garbage);
    data.Run("PRAGMA shrink_memory"); // drops the page cache, so that the damage is noticed
}

const client::Trial damagedWhilePlaying("damage_while_playing", 6, 300, [](int seed, int rounds) {
    ServiceHost host(WithCommunity());
    std::mt19937 random(static_cast<unsigned>(seed));
    std::vector<std::unique_ptr<RegularPlayer>> players;
    for (int i = 0; i < 5; ++i) players.push_back(std::make_unique<RegularPlayer>(host.Address()));
    for (int round = 0; round < rounds && !testing::Test::HasFailure(); ++round) {
        SCOPED_TRACE(fmt::format("evening {}", round));
        for (const auto& player : players) player->PlayEvening(round);
        host.Do([&](Service& service) {
            try {
                Database& data = service.GetContext().data;
                const auto duplicateTeams =
                    data.All<std::string>("SELECT name FROM team GROUP BY name HAVING COUNT(*) > 1");
                EXPECT_TRUE(duplicateTeams.empty()) << duplicateTeams.front() << " was founded twice";
                DamageRandomPage(data, host.Folder() / "service.db", random);
            } catch (const DamagedData&) { // damage from an earlier round; the service repairs it later
            }
        });
        if (random() % 4 == 0) host.Restart();
    }
    int lost = 0;
    for (const auto& player : players) lost += player->Accounts() - 1;
    int repaired = 0;
    for (const auto& entry : std::filesystem::directory_iterator(host.Folder()))
        repaired += entry.path().filename().string().starts_with("service.db.damaged");
    return fmt::format("{} evenings, {} damaged files, {} accounts lost", rounds, repaired, lost);
});

} // namespace

TEST(SalvageTest, RepairKeepsReadableRowsAndTheDamagedFile) {
    UsedDatabase used(20);
    for (const bool isClosed : {false, true}) {
        SCOPED_TRACE(isClosed ? "closed" : "killed, with a write-ahead log");
        const auto file = used.Copy(isClosed ? "closed.db" : "killed.db", isClosed);
        Snapshot before;
        {
            const auto intactFile = used.Copy(isClosed ? "closed-whole.db" : "killed-whole.db", isClosed);
            Database data(intactFile);
            before = TakeSnapshot(data);
        }
        Overwrite(file, 0, std::string(8192, '\0'));
        {
            Database data(file);
            EXPECT_EQ(TakeSnapshot(data), before);
        }
        Overwrite(file, 100, std::string(3000, '?'));
        Database data(file);
        EXPECT_EQ(TakeSnapshot(data), before);
        // The closed database was repaired twice. The killed one needed only one repair, so it has no ".damaged-2".
        for (const char* suffix : {".damaged", ".damaged-2"})
            if (isClosed || std::string_view(suffix) == ".damaged")
                EXPECT_GT(std::filesystem::file_size(file.string() + suffix), 100'000) << suffix;
    }
}

TEST(SalvageTest, WrongHeaderBytesLoseNothing) {
    UsedDatabase used(5);
    Snapshot before;
    {
        Database intactData(used.Copy("whole.db", true));
        before = TakeSnapshot(intactData);
    }
    const std::string header = platform::ReadFile(used.Copy("head.db", true)).value().substr(0, 100);
    for (std::size_t at = 0; at < header.size(); ++at) {
        SCOPED_TRACE(at);
        const auto file = used.Copy(fmt::format("{}.db", at), true);
        Overwrite(file, std::streamoff(at), std::string(1, char(header[at] ^ (at % 2 ? 0x41 : 1))));
        Snapshot snapshot;
        for (int attempt = 0; attempt < 2 && snapshot.empty(); ++attempt) try {
                Database data(file);
                snapshot = TakeSnapshot(data);
            } catch (const DamagedData&) { // tries again, as the service would
            }
        EXPECT_TRUE(snapshot == before);
    }
}

TEST(SalvageTest, FilesOfOlderVersionsAreRepaired) {
    const client::TempFolder folder;
    const Int newest = Database(folder.Path() / "newest.db").Find<Int>("PRAGMA user_version").value();
    for (const Int version : {Int(2), newest - 1}) { // no files of version 1 are in use
        SCOPED_TRACE(version);
        const auto file = folder.Path() / fmt::format("{}.db", version);
        Int page = 0;
        {
            Database older(file, std::size_t(version));
            older.Run("INSERT INTO account (id, expires) VALUES (7, 0)");
            older.Run(
                "INSERT INTO blob (owner, name, id, bytes, changed) VALUES (7, 'GameSave', 'one', 'his game', 0)");
            page = older.Find<Int>("SELECT pageno FROM dbstat WHERE name = 'player_name'").value();
        }
        Overwrite(file, std::streamoff((page - 1) * 8192), std::string(8192, '?'));
        MarkDamaged(file);
        Database repaired(file);
        EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
        EXPECT_EQ(repaired.Find<Int>("PRAGMA user_version"), newest);
        EXPECT_EQ(repaired.Find<std::string>("SELECT bytes FROM blob WHERE owner = 7"), "his game");
        repaired.Run("INSERT INTO account (expires) VALUES (0)");
        EXPECT_GT(repaired.LastId(), 1000) << "IDs of lost accounts are not reused";
    }
}

TEST(SalvageTest, BackgroundCheckMarksDamageForRepair) {
    UsedDatabase used(20);
    const auto file = used.Copy("service.db", true);
    const std::string markerFile = file.string() + ".suspect";
    Int page = 0;
    {
        Database data(file);
        page = data.Find<Int>("SELECT pageno FROM dbstat WHERE name = 'player_name' LIMIT 1").value();
    }
    Overwrite(file, std::streamoff((page - 1) * 8192), std::string(8192, '?'));
    {
        Database running(file);
        const std::jthread damageWatcher = WatchForDamage(file);
        for (int i = 0; i < 500 && !std::filesystem::exists(markerFile); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(std::filesystem::exists(markerFile));
    Database repaired(file);
    EXPECT_EQ(repaired.Find<std::string>("PRAGMA quick_check"), "ok");
    EXPECT_FALSE(std::filesystem::exists(markerFile));
}

TEST(SalvageTest, PlayersWithLostRowsCanPlayOn) {
    ServiceHost host(WithCommunity());
    ServiceClient guest(host.Address()), account(host.Address());
    guest.SignIn();
    account.SignIn();
    guest.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    guest.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", account.id}});
    host.Do([&](Service& service) {
        Database& data = service.GetContext().data;
        for (const char* table : {"account", "team", "match"}) data.Run(fmt::format("DELETE FROM {}", table));
        MarkDamaged(host.Folder() / "service.db");
        data.Reopen();
    });
    for (ServiceClient* player : {&guest, &account}) {
        const Int before = player->id;
        player->SignIn("Identity/Login", player->deviceKey);
        EXPECT_EQ(player->id, before);
    }
    EXPECT_TRUE(FlagOf(guest.Ask("Social/Init"), "Successful"));
    EXPECT_TRUE(FlagOf(guest.Ask("Links/Link/Give", {{"Receiver", account.playerToken}}), "Successful"));
}

TEST(SalvageTest, MigrationRemovesMembersOfLostTeams) {
    const client::TempFolder folder;
    const auto file = folder.Path() / "service.db";
    {
        Database older(file, 18);
        older.Run("INSERT INTO team (id, app, name, emblem, policy, min_level, language, created) "
                  "VALUES (1, 0, 'Poets', '', 0, 0, '', 0)");
        older.Run("INSERT INTO team_member (player, team, role, joined) VALUES (7, 1, 2, 0), (8, 2, 2, 0)");
    }
    EXPECT_EQ(Database(file).All<Id>("SELECT player FROM team_member"), std::vector<Id>{7});
}

TEST(SalvageTest, RepairReadsTheWal) {
    const client::TempFolder folder;
    const auto file = folder.Path() / "service.db", killed = folder.Path() / "killed.db";
    {
        Database data(file);
        data.Run("INSERT INTO account (id, expires) VALUES (7, 1)");
        data.Run("PRAGMA wal_checkpoint(TRUNCATE)");
        data.Run("UPDATE account SET expires = 2");
        for (const char* part : {"", "-wal"}) std::filesystem::copy(file.string() + part, killed.string() + part);
    }
    Overwrite(killed, 0, std::string(100, '\0'));
    EXPECT_EQ(Database(killed).Find<Int>("SELECT expires FROM account"), 2);
    EXPECT_TRUE(std::filesystem::exists(killed.string() + ".damaged-wal"))
        << "the old write-ahead log is not applied to the new file";
}

TEST(SalvageTest, NewerDatabasesAreNotOpened) {
    const client::TempFolder folder;
    const auto file = folder.Path() / "service.db";
    Database(file).Run("UPDATE setting SET value = 1000 WHERE name = 'version'");
    EXPECT_THROW(Database{file}, std::runtime_error);
}

/// Simulates that the service was killed while it replaced a damaged database, after it had moved away the WAL of the
/// damaged file.
TEST(SalvageTest, InterruptedReplacementIsCompleted) {
    UsedDatabase used(5);
    Snapshot before;
    {
        Database intactData(used.Copy("whole.db", true));
        before = TakeSnapshot(intactData);
    }
    const auto file = used.Copy("service.db", true);
    used.Copy("service.db.mended", true);
    Overwrite(file, 0, std::string(std::filesystem::file_size(file), '\0'));
    Database data(file);
    EXPECT_EQ(TakeSnapshot(data), before);
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
}

} // namespace backend
