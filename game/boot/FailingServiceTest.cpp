// Starts the game many times while the service fails in different ways and at different steps of the start. The player
// has a lot of progress.
#include "game/GameTest.h"

#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/MainGame.h"
#include "platform/scene/Assets.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"

namespace client {
namespace {

using namespace std::chrono_literals;
using google::protobuf::FieldDescriptor, google::protobuf::Message;
using platform::Seconds;

std::string KeyOf(const Message& entry) {
    const FieldDescriptor* key = entry.GetDescriptor()->map_key();
    const auto& reflection = *entry.GetReflection();
    if (key->cpp_type() == FieldDescriptor::CPPTYPE_STRING) return reflection.GetString(entry, key);
    return std::to_string(key->cpp_type() == FieldDescriptor::CPPTYPE_INT32 ? reflection.GetInt32(entry, key)
                                                                            : reflection.GetInt64(entry, key));
}

/// Compares `before` with `after`. Adds to `lost` the path of each entry that is missing from `after`, and of each
/// number that is smaller there.
void FindLostProgress(const Message& before, const Message& after, const std::string& path,
                      std::vector<std::string>& lost) {
    const auto &oldReflection = *before.GetReflection(), &newReflection = *after.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    oldReflection.ListFields(before, &fields);
    const auto addIfLost = [&](const std::string& name, bool isLost) {
        if (isLost) lost.push_back(path + name);
    };
    for (const FieldDescriptor* field : fields) {
        const std::string& name = field->name();
        if (field->message_type() && field->message_type()->name() == "Timestamp") continue;
        if (field->is_map()) {
            std::map<std::string, const Message*> newEntries;
            for (int i = 0; i < newReflection.FieldSize(after, field); ++i) {
                const Message& entry = newReflection.GetRepeatedMessage(after, field, i);
                newEntries[KeyOf(entry)] = &entry;
            }
            for (int i = 0; i < oldReflection.FieldSize(before, field); ++i) {
                const Message& entry = oldReflection.GetRepeatedMessage(before, field, i);
                const std::string entryName = name + "/" + KeyOf(entry);
                const auto found = newEntries.find(KeyOf(entry));
                addIfLost(entryName, found == newEntries.end());
                if (found != newEntries.end()) FindLostProgress(entry, *found->second, path + entryName + ".", lost);
            }
        } else if (field->is_repeated())
            addIfLost(name, newReflection.FieldSize(after, field) < oldReflection.FieldSize(before, field));
        else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
            FindLostProgress(oldReflection.GetMessage(before, field), newReflection.GetMessage(after, field),
                             path + name + ".", lost);
        else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32)
            addIfLost(name, newReflection.GetInt32(after, field) < oldReflection.GetInt32(before, field));
        else if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING)
            addIfLost(name, newReflection.GetString(after, field).empty());
    }
}

class GameWithFailingService : protected TestService, public GameTest {
public:
    explicit GameWithFailingService(int seed) : dice(seed) {
        Start();
        UnlockByTurns(400);
        game::Player& record = GameState::Player->record;
        record.set_turns_completed(400);
        game::SetCounter(*GameState::Player, "MatchesStarted", 60);
        GiveCoins(5000);
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 300, GameTime::Now(),
                            game::GrantContextType::Admin);
        (*record.mutable_level_state())[game::KnownETs::FeaturePlayerLevel].set_level_index(20);
        Tap("PlayButton");
        Play();
        SaveSnapshot();
    }

    Seconds StartRepeatedly(int starts) {
        Seconds longest{0};
        for (int i = 0; i < starts; ++i) {
            const std::string failure = BreakService();
            SCOPED_TRACE(fmt::format("start {}: {}", i, failure));
            const Seconds duration = StartAndMeasure();
            longest = std::max(longest, duration);
            EXPECT_LE(duration, Seconds(5));
            if (!IsHome()) {
                const std::string screen = platform::DumpScene();
                ADD_FAILURE() << "the start has not reached the home screen, but this one: "
                              << screen.substr(screen.size() - 4000);
                return longest;
            }
            std::vector<std::string> lost;
            FindLostProgress(savedRecord, GameState::Player->record, "", lost);
            EXPECT_EQ(fmt::format("{}", fmt::join(lost, ", ")), "");
            Play();
            if (testing::Test::HasFailure()) break;
            if (dice.Next(3) == 0) Recover();
        }
        return longest;
    }

private:
    void TestBody() override {}

    /// Adds a turn and a coin to the player's record, and saves it.
    void Play() {
        GameState::Player->record.set_turns_completed(GameState::Player->record.turns_completed() + 1);
        GiveCoins(1);
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        savedRecord = GameState::Player->record;
        // Run some frames, in which the save may be uploaded to the service.
        for (int frames = dice.Next(40); frames > 0; --frames) engine->Step();
    }

    bool IsHome() const {
        return GameState::LoadComplete && driver.IsShown("LobbyScene") &&
               !MainGame::Instance->LoadingScreen->node->IsActive();
    }
    Seconds StartAndMeasure() {
        engine.reset();
        platform::HttpClient::Get().CancelRequests(); // the end of a real program would cancel the requests, too
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        const auto& loop = platform::MainLoop::Get();
        const Seconds begun = loop.RealTime();
        while (!IsHome() && loop.RealTime() < begun + Seconds(60)) engine->Step();
        return loop.RealTime() - begun;
    }

    // --- Failures of the service

    void Recover() {
        if (isServiceStopped) host.Restart();
        isServiceStopped = false;
        host.Recover();
        platform::HttpClient::Get().SetFrameWait(16ms);
        StartAndMeasure();
        EXPECT_TRUE(IsHome() && !ApiHost().empty()) << "the game is online again after the service has recovered";
        RunUntilIdle();
        if (dice.Next(4) == 0) SaveSnapshot();
    }
    void SaveSnapshot() { Replace(host.Folder(), oldData.Path()); }
    void Replace(const std::filesystem::path& from, const std::filesystem::path& to) {
        host.Stop();
        std::filesystem::remove_all(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
        host.Restart();
    }

    std::string BreakService() {
        constexpr const char* signInPage = "<html><body>Welcome to our hotel! Please accept our terms.</body></html>";
        if (isServiceStopped) host.Restart();
        isServiceStopped = false;
        host.Recover();
        // Each frame waits only briefly for responses, so that the test reaches the game's timeouts sooner.
        platform::HttpClient::Get().SetFrameWait(1ms);
        const int step = dice.Next(16);
        const auto describe = [&](const char* what) { return fmt::format("{} from request {} on", what, step); };
        switch (dice.Next(10)) {
        case 0: host.SlowDown(step, 1h); return describe("silent");
        case 1: host.SlowDown(step, std::chrono::milliseconds(5 + dice.Next(100))); return describe("slow");
        case 2: host.FailAfter(step, 200, "\x01\x7f{[garbage"); return describe("garbage");
        case 3: host.FailAfter(step, 200, signInPage); return describe("a sign-in page");
        case 4: host.FailAfter(step, 200, "{}"); return describe("an empty response");
        case 5: host.FailAfter(step, 500); return describe("500");
        case 6:
            isServiceStopped = true;
            host.Stop();
            return "refuses every connection";
        case 7: Replace(oldData.Path(), host.Folder()); return "the service has lost recent data";
        case 8: Replace(emptyData.Path(), host.Folder()); return "the service has lost all data";
        default:
            host.Do([](backend::Service& service) {
                for (const char* table : {"account", "credential", "player"})
                    service.GetContext().data.Run(
                        fmt::format("DELETE FROM {} WHERE id IN (SELECT max(id) FROM {})", table, table));
            });
            return "the service has lost the player's account";
        }
    }

    Random dice;
    game::Player savedRecord; // the player's record as last saved on the disk
    TempFolder oldData, emptyData;
    bool isServiceStopped = false;
};

const Trial failingStarts("starts_at_a_failing_service", 12, 1000, [](int seed, int starts) {
    const Seconds longest = GameWithFailingService(seed).StartRepeatedly(starts);
    fmt::print("the longest start took {:.2f} s\n", longest.count());
    return fmt::format("{} starts, all reached the home screen without lost progress", starts);
});

} // namespace
} // namespace client
