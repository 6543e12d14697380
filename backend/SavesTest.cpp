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
    void With(const std::function<void(ServiceContext&)>& work) {
        host.Do([&](Service& service) { work(service.GetContext()); });
    }
    Int Count(const char* what) {
        Int count = 0;
        With([&](ServiceContext& context) {
            count = context.data.Find<Int>(fmt::format("SELECT COUNT(*) FROM {}", what)).value();
        });
        return count;
    }
    Blob Save(std::string name = "PlayerState-11") const { return {anna.id, "GameSave", std::move(name)}; }
    std::string Address(const char* method) {
        std::string url;
        With([&](ServiceContext& context) { url = SignBlob(context, method, Save())->url; });
        return url.substr(url.find("/Blob/"));
    }

    ServiceHost host;
    ServiceClient anna{host.Address()};
};

TEST_F(SavesTest, OfAnySizeComesBackWholeAndItsPlaceIsUsedAgain) {
    const std::string write = Address("PUT"), read = Address("GET");
    for (const std::size_t size : {1u, 65'536u, 65'537u, 3'000'000u, 5'000'000u, 3'000'000u, 10u}) {
        SCOPED_TRACE(size);
        const std::string save = RandomBytes(size);
        EXPECT_EQ(anna.Send("PUT", write, save).status, 200);
        EXPECT_TRUE(anna.Send("GET", read).body == save);
    }
    EXPECT_LE(Count("piece"), 3 + (5'000'000 + 3'000'000) / 65'536);
    EXPECT_EQ(Count("piece"), Count("free_piece"));
}

TEST_F(SavesTest, UntilItIsKeptTheFormerOneStays) {
    const std::string former = RandomBytes(1'000'000), next = RandomBytes(1'000'000);
    With([&](ServiceContext& context) {
        WriteBlob(context, Save(), former);
        {
            BlobWriting cutOff(context, Save(), next);
            for (int i = 0; i < 3; ++i) cutOff.WriteNext();
            BlobWriting other(context, Save("PlayerState-12"), next); // a second write at the same time
            while (other.WriteNext()) cutOff.WriteNext();
            other.Commit();
            EXPECT_TRUE(ReadBlob(context, Save()) == former);
        }
        EXPECT_TRUE(ReadBlob(context, Save("PlayerState-12")) == next);
        BlobReading reading(context, Save());
        reading.ReadNext();
        for (int i = 0; i < 2; ++i) WriteBlob(context, Save(), next); // overwrites the save that is being read
        while (reading.ReadNext()) {
        }
        EXPECT_TRUE(reading.bytes == next);
        BlobReading again(context, Save());
        again.ReadNext();
        WriteBlob(context, Save(), next); // resends, as if the answer were lost
        WriteBlob(context, Save("PlayerState-12"), former);
        while (again.ReadNext()) {
        }
        EXPECT_TRUE(again.bytes == next);
    });
    anna.Ask("Identity/DeleteAccount");
    EXPECT_EQ(Count("piece"), Count("free_piece"));
}

TEST_F(SavesTest, OfLargeOnesFewerCopiesAreKeptAndTheNewestHelpsWhereOneIsDamaged) {
    With([&](ServiceContext& context) {
        const std::string copy = RandomBytes(3'000'000);
        for (int day = 1; day < 9; ++day)
            WriteBlob(context, Save(fmt::format("PlayerState-11-Archive-2026-3-{}", day)), copy);
        WriteBlob(context, Save(), RandomBytes(3'000'000));
        EXPECT_EQ(context.data.Find<Int>("SELECT COUNT(*) FROM blob"), 2);
        context.data.Run("UPDATE piece SET bytes = 'x' WHERE id = (SELECT json_extract(pieces, '$[3]') FROM blob "
                         "WHERE id = 'PlayerState-11')");
        EXPECT_TRUE(ReadBlob(context, Save()) == copy);
    });
}

TEST_F(SavesTest, NothingIsWrittenOverThoseThatWereMended) {
    const std::string save = RandomBytes(200'000);
    With([&](ServiceContext& context) {
        WriteBlob(context, Save(), save);
        MarkDamaged(host.Folder() / "service.db");
        context.data.Reopen();
        WriteBlob(context, Save("PlayerState-12"), RandomBytes(200'000));
        EXPECT_TRUE(ReadBlob(context, Save()) == save);
    });
}

/// An acknowledged save survives a kill of the service.
const client::Trial kills("saves_cut_by_kills", 8, 500, [](int seed, int saves) {
    KilledService service{Settings()};
    std::optional<ServiceClient> player;
    const auto insist = [&](const auto& ask) {
        for (int attempts = 0; attempts < 3000; ++attempts) {
            try {
                if (!player) player.emplace(service.Address());
                return ask();
            } catch (const std::exception&) { // the service or its answer is lost
                player.reset();
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        }
        throw std::runtime_error("the service does not restart");
    };
    player.emplace(service.Address()).SignIn();
    const auto sign = [&](const char* action) {
        const json::object wanted{
            {"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"}, {"Action", action}, {"UrlRequestId", "1"}};
        const json::object answer = player->Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{wanted}}});
        const std::string url(answer.at("Urls").at("0").at("FullUrl").as_string());
        return url.substr(url.find("/Blob/"));
    };
    const std::string write = sign("Post"), read = sign("Get");
    std::mt19937 dice(seed);
    service.KillAtRandom(seed, saves / 4, 60);
    for (int i = 0; i < saves; ++i) {
        const std::string save = RandomBytes(dice() % 2'000'000 + 1);
        EXPECT_EQ(insist([&] { return player->Send("PUT", write, save).status; }), 200);
        EXPECT_TRUE(insist([&] { return player->Send("GET", read).body; }) == save);
    }
    return fmt::format("{} saves, {} kills", saves, service.Kills());
});

} // namespace backend
