#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "backend/Blobs.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"

namespace backend {

namespace {

/// What must not be lost, by what it belongs to.
using Kept = std::map<std::string, std::string>;

Kept Read(Database& data) {
    Kept kept;
    for (const char* sql : {"SELECT 'account ' || id, '' FROM account", "SELECT 'key ' || key, account FROM credential",
                            "SELECT 'player ' || id, account FROM player WHERE account > 0",
                            "SELECT 'friend ' || follower, followed FROM follow",
                            "SELECT 'match ' || m.key, m.turns || m.board || group_concat(s.player) FROM match m "
                            "JOIN (SELECT * FROM seat ORDER BY match, place) s ON s.match = m.id GROUP BY m.id",
                            "SELECT 'save ' || owner, bytes FROM blob"})
        for (auto& [name, value] : data.All<std::string, std::string>(sql)) kept[name] = std::move(value);
    return kept;
}

/// A file in which many have played.
class UsedFile {
public:
    explicit UsedFile(int players) {
        ServiceHost host;
        std::vector<Id> known;
        const std::string board =
            json::serialize(json::value(R"({"history":[],"letters":")" + std::string(9000, 'a') + R"("})"));
        for (int i = 0; i < players; ++i) {
            ServiceClient player(host.Address());
            player.SignIn();
            host.Do([&](Service& service) {
                WriteBlob(service.GetWorld(), {player.id, "GameSave", "PlayerState-11"},
                          std::string(std::size_t(i * 997 % 30'000), char('a' + i % 26)));
            });
            if (!known.empty()) {
                const Id other = known[std::size_t(i * 7) % known.size()];
                const auto made = player.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", other}});
                player.Ask("Social/Match/StartMatch", {{"MatchId", made.at("NewMatch").at("UniqueId")},
                                                       {"StoreGameStateOnMatch", true},
                                                       {"SerializedGameState", board}});
                player.Ask("Social/UpdateFollowing", {{"FollowingPid", other}, {"IsFollowing", true}});
            }
            known.push_back(player.id);
            if (i == players - 1) // with the journal that a killed service leaves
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

private:
    client::TempFolder folder;
};

void Overwrite(const std::filesystem::path& file, std::streamoff at, std::string_view bytes) {
    std::fstream damaged(file, std::ios::in | std::ios::out | std::ios::binary);
    damaged.seekp(at);
    damaged.write(bytes.data(), std::streamsize(bytes.size()));
}

/// One page after the other is damaged, each in a fresh copy. Only matches and saves that lay on it may be missing.
const client::Trial damagedPages("damaged_pages", 12, 100, [](int seed, int rounds) {
    constexpr Id pageSize = 8192;
    UsedFile used(150);
    const auto whole = used.Copy("whole.db", true);
    Database original(whole);
    const Kept before = Read(original);
    const auto trees = original.All<std::string>("SELECT DISTINCT name FROM dbstat ORDER BY name");
    std::mt19937 dice(static_cast<unsigned>(seed));
    int hit = 0;
    for (int round = 0; round < rounds; ++round) {
        const std::string& tree = trees[dice() % trees.size()]; // most pages hold saves
        const auto pages =
            original.All<Id, std::string, Id>("SELECT pageno, pagetype, ncell FROM dbstat WHERE name = ?", tree);
        const auto& [page, kind, cells] = pages[dice() % pages.size()];
        SCOPED_TRACE(fmt::format("page {}: {} {}", page, tree, kind));
        const auto file = used.Copy(fmt::format("{}.db", round), true);
        std::string rubbish(pageSize, '\0');
        if (dice() % 2) std::ranges::generate(rubbish, [&] { return char(dice()); });
        Overwrite(file, std::streamoff((page - 1) * pageSize), rubbish);
        Suspect(file);
        Database mended(file);
        const Kept after = Read(mended);
        const bool holdsRows = (tree == "match" || tree == "blob") && kind != "internal";
        Id missing = 0;
        for (const auto& [name, value] : before)
            if (const auto found = after.find(name); found == after.end() || found->second != value) {
                const bool mayBeMissing = name.starts_with(tree == "match" ? "match" : "save");
                EXPECT_TRUE(holdsRows && mayBeMissing) << name;
                ++missing;
            }
        EXPECT_LE(missing, kind == "overflow" ? 1 : cells);
        hit += missing > 0;
        if (testing::Test::HasFailure()) break;
    }
    fmt::print("{} of {} pages held matches or saves\n", hit, rounds);
    return fmt::format("{} damaged pages, and nobody is lost", rounds);
});

} // namespace

TEST(SalvageTest, EachDamageKeepsItsFileAndWhatCanBeRead) {
    UsedFile used(20);
    for (const bool isClosed : {false, true}) {
        SCOPED_TRACE(isClosed ? "closed" : "killed, with a journal");
        const auto file = used.Copy(isClosed ? "closed.db" : "killed.db", isClosed);
        Kept before;
        {
            const auto whole = used.Copy(isClosed ? "closed-whole.db" : "killed-whole.db", isClosed);
            Database data(whole);
            before = Read(data);
        }
        Overwrite(file, 0, std::string(8192, '\0'));
        {
            Database data(file);
            EXPECT_EQ(Read(data), before);
        }
        Overwrite(file, 100, std::string(3000, '?'));
        Database data(file);
        EXPECT_EQ(Read(data), before);
        // The journal of the killed one still had the first page.
        for (const char* aside : {".damaged", ".damaged-2"})
            if (isClosed || std::string_view(aside) == ".damaged")
                EXPECT_GT(std::filesystem::file_size(file.string() + aside), 100'000) << aside;
    }
}

TEST(SalvageTest, DamageIsFoundBesideTheRunningServiceAndMendedWhenItStartsAnew) {
    UsedFile used(20);
    const auto file = used.Copy("service.db", true);
    const std::string mark = file.string() + ".suspect";
    Id page = 0;
    {
        Database data(file);
        page = data.Find<Id>("SELECT pageno FROM dbstat WHERE name = 'player_name' LIMIT 1").value();
    }
    Overwrite(file, std::streamoff((page - 1) * 8192), std::string(8192, '?'));
    {
        Database running(file);
        const std::jthread watch = WatchForDamage(file);
        for (int i = 0; i < 500 && !std::filesystem::exists(mark); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(std::filesystem::exists(mark));
    Database mended(file);
    EXPECT_EQ(mended.Find<std::string>("PRAGMA quick_check"), "ok");
    EXPECT_FALSE(std::filesystem::exists(mark));
}

/// The mended file is ready, and of the damaged one the journal has left its place already.
TEST(SalvageTest, AServiceThatIsKilledWhileFilesChangePlacesLosesNothing) {
    UsedFile used(5);
    Kept before;
    {
        Database whole(used.Copy("whole.db", true));
        before = Read(whole);
    }
    const auto file = used.Copy("service.db", true);
    used.Copy("service.db.mended", true);
    Overwrite(file, 0, std::string(std::filesystem::file_size(file), '\0'));
    Database data(file);
    EXPECT_EQ(Read(data), before);
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
}

} // namespace backend
