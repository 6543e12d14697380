// Tests for large saves, as after years of play.
#include "app/util/Trial.h"
#include "backend/Blobs.h"
#include "backend/KilledService.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"

namespace backend {

class SavesTest : public testing::Test {
protected:
    SavesTest() { anna.SignIn(); }
    void RunWithContext(const std::function<void(ServiceContext&)>& work) {
        host.Do([&](Service& service) { work(service.GetContext()); });
    }
    Int Count(const char* table) {
        Int count = 0;
        RunWithContext([&](ServiceContext& context) {
            count = context.data.Find<Int>(fmt::format("SELECT COUNT(*) FROM {}", table)).value();
        });
        return count;
    }
    Blob SaveBlob(std::string name = "PlayerState-11") const { return {anna.id, "GameSave", std::move(name)}; }
    std::string SignedPath(const char* method) {
        std::string url;
        RunWithContext([&](ServiceContext& context) { url = SignBlobUrl(context, method, SaveBlob())->url; });
        return url.substr(url.find("/Blob/"));
    }

    ServiceHost host;
    ServiceClient anna{host.Address()};
};

TEST_F(SavesTest, SavesOfAnySizeReuseFreePieces) {
    const std::string write = SignedPath("PUT"), read = SignedPath("GET");
    for (const std::size_t size : {1u, 65'536u, 65'537u, 3'000'000u, 5'000'000u, 3'000'000u, 10u}) {
        SCOPED_TRACE(size);
        const std::string save = RandomBytes(size);
        EXPECT_EQ(anna.Send("PUT", write, save).status, 200);
        EXPECT_TRUE(anna.Send("GET", read).body == save);
    }
    EXPECT_LE(Count("piece"), 3 + (5'000'000 + 3'000'000) / 65'536);
    EXPECT_EQ(Count("piece"), Count("free_piece"));
}

TEST_F(SavesTest, OldSaveStaysUntilTheNewOneIsComplete) {
    const std::string oldSave = RandomBytes(1'000'000), newSave = RandomBytes(1'000'000);
    RunWithContext([&](ServiceContext& context) {
        WriteBlob(context, SaveBlob(), oldSave);
        {
            BlobWriter unfinishedWriter(context, SaveBlob(), newSave);
            for (int i = 0; i < 3; ++i) unfinishedWriter.WriteNext();
            BlobWriter other(context, SaveBlob("PlayerState-12"), newSave); // a second write at the same time
            while (other.WriteNext()) unfinishedWriter.WriteNext();
            other.Commit();
            EXPECT_TRUE(ReadBlob(context, SaveBlob()) == oldSave);
        }
        EXPECT_TRUE(ReadBlob(context, SaveBlob("PlayerState-12")) == newSave);
        BlobReader reader(context, SaveBlob());
        reader.ReadNext();
        for (int i = 0; i < 2; ++i) WriteBlob(context, SaveBlob(), newSave); // the second reuses pieces being read
        while (reader.ReadNext()) {
        }
        EXPECT_TRUE(reader.bytes == newSave);
        BlobReader secondReader(context, SaveBlob());
        secondReader.ReadNext();
        WriteBlob(context, SaveBlob(), newSave); // resends, as if the answer were lost
        WriteBlob(context, SaveBlob("PlayerState-12"), oldSave);
        while (secondReader.ReadNext()) {
        }
        EXPECT_TRUE(secondReader.bytes == newSave);
    });
    anna.Ask("Identity/DeleteAccount");
    EXPECT_EQ(Count("piece"), Count("free_piece"));
}

TEST_F(SavesTest, NewestBackupReplacesADamagedSave) {
    RunWithContext([&](ServiceContext& context) {
        const std::string backup = RandomBytes(3'000'000);
        for (int day = 1; day < 9; ++day)
            WriteBlob(context, SaveBlob(fmt::format("PlayerState-11-Archive-2026-3-{}", day)), backup);
        WriteBlob(context, SaveBlob(), RandomBytes(3'000'000));
        EXPECT_EQ(context.data.Find<Int>("SELECT COUNT(*) FROM blob"), 2);
        context.data.Run("UPDATE piece SET bytes = 'x' WHERE id = (SELECT json_extract(pieces, '$[3]') FROM blob "
                         "WHERE id = 'PlayerState-11')");
        EXPECT_TRUE(ReadBlob(context, SaveBlob()) == backup);
    });
}

TEST_F(SavesTest, RepairedSavesAreNotOverwritten) {
    const std::string save = RandomBytes(200'000);
    RunWithContext([&](ServiceContext& context) {
        WriteBlob(context, SaveBlob(), save);
        MarkDamaged(host.Folder() / "service.db");
        context.data.Reopen();
        WriteBlob(context, SaveBlob("PlayerState-12"), RandomBytes(200'000));
        EXPECT_TRUE(ReadBlob(context, SaveBlob()) == save);
    });
}

/// An acknowledged save survives a kill of the service.
const client::Trial kills("saves_cut_by_kills", 8, 500, [](int seed, int saves) {
    KilledService service{Settings()};
    std::optional<ServiceClient> player;
    const auto retry = [&](const auto& ask) {
        for (int attempts = 0; attempts < 3000; ++attempts) {
            try {
                if (!player) player.emplace(service.Address());
                return ask();
            } catch (const std::exception&) { // the service was killed before its response arrived
                player.reset();
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        }
        throw std::runtime_error("the service does not restart");
    };
    player.emplace(service.Address()).SignIn();
    const auto signedPath = [&](const char* action) {
        const json::object request{
            {"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"}, {"Action", action}, {"UrlRequestId", "1"}};
        const json::object answer = player->Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{request}}});
        const std::string url(answer.at("Urls").at("0").at("FullUrl").as_string());
        return url.substr(url.find("/Blob/"));
    };
    const std::string write = signedPath("Post"), read = signedPath("Get");
    std::mt19937 random(seed);
    service.KillAtRandom(seed, saves / 4, 60);
    for (int i = 0; i < saves; ++i) {
        const std::string save = RandomBytes(random() % 2'000'000 + 1);
        EXPECT_EQ(retry([&] { return player->Send("PUT", write, save).status; }), 200);
        EXPECT_TRUE(retry([&] { return player->Send("GET", read).body; }) == save);
    }
    return fmt::format("{} saves, {} kills", saves, service.KillCount());
});

} // namespace backend
