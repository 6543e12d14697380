#include "analytics/AnalyticsManager.h"
#include "app/GameState.h"
#include "app/net/ServiceClient.h"
#include "app/Panic.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "app/util/Guid.h"
#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "simulation/LastAction.h"
#include "simulation/LocalSimulationManager.h"
#include "state/TrustedGains.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/wait.h>

namespace client {

using game::Player;
using platform::Task;
using testing::ElementsAre;
using namespace std::chrono_literals;

namespace {

struct FakeCloud : SaveStateManager {
    SaveStateFetchResult fetched{.Successful = true};
    int saves = 0, archives = 0, sessionChecks = 0;
    bool throwsOnSave = false, rejectsSaves = false, isReachable = true;
    std::optional<platform::Promise<bool>> requestGate; // if it is set, requests to the cloud wait until it is resolved
    std::string sent, archived;

    Task<SaveStateFetchResult> Fetch(std::string) override {
        if (requestGate) co_await requestGate->Wait();
        co_return fetched;
    }
    Task<bool> Save(std::string, std::string, std::string binaryData) override {
        ++saves;
        sent = std::move(binaryData);
        if (throwsOnSave) throw std::runtime_error("connection lost");
        if (requestGate) co_await requestGate->Wait();
        co_return !rejectsSaves;
    }
    Task<bool> Archive(std::string, std::string, std::string binaryData) override {
        ++archives;
        archived = std::move(binaryData);
        co_return true;
    }
    Task<bool> ValidateSession() override {
        ++sessionChecks;
        co_return isReachable;
    }
};

} // namespace

class SimulationTest : public testing::Test {
protected:
    SimulationTest() {
        commands->Add(FieldOf(SuccessfulCommand()), [](const game::PlayerCommand&, game::CommandScope& scope) {
            EXPECT_EQ(scope.player.commandTime, scope.now);
            scope.player.record.set_login_count(scope.player.record.login_count() + 1);
            scope.player.Raise(game::SetFlagModelEvent());
            return game::OkResult();
        });
        commands->Add(FieldOf(FailingCommand()),
                      [](const game::PlayerCommand&, game::CommandScope&) { return game::ErrorResult("no luck"); });
        commands->Add(
            FieldOf(DeferredCommand()),
            [](const game::PlayerCommand&, game::CommandScope& scope) {
                scope.player.record.set_login_count(scope.player.record.login_count() + 1);
                if (scope.command.log_dau().dau_index() > 0) scope.player.Raise(game::ResourceChangedModelEvent());
                return game::OkResult();
            },
            game::SavePolicy::Deferred);
        commands->Add(
            FieldOf(UrgentCommand()), [](const game::PlayerCommand&, game::CommandScope&) { return game::OkResult(); },
            game::SavePolicy::Urgent);
    }
    ~SimulationTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        TakePanic();
    }

    std::shared_ptr<LocalSimulationManager> CreateSimulation() {
        return std::make_shared<LocalSimulationManager>(
            commands, std::make_shared<TestTemplates>(),
            SaveSettings{folder.Path(), "phrase", "salt", "PlayerState-11", [this] { return now; }});
    }
    SimulationInitializationResult Start(std::string version = "1.2.005", std::int64_t id = 42) {
        simulation = CreateSimulation();
        const auto started = simulation->Init(id, std::move(version), cloud);
        WaitForDisk();
        return started.Result();
    }
    std::shared_ptr<PlayerSaves> SavesOf(std::int64_t id) {
        return std::make_shared<PlayerSaves>(
            SaveSettings{folder.Path(), "phrase", "salt", "blob", [this] { return now; }}, id, "1.2.005", nullptr);
    }
    static std::vector<int> TurnsIn(const std::vector<Player>& games) {
        std::vector<int> turns;
        for (const Player& player : games) turns.push_back(player.turns_completed());
        std::ranges::sort(turns);
        return turns;
    }
    /// Runs the game once at this time, so that its save exists when the test begins.
    void RunOnceBefore(game::Time at, int logins) {
        now = at;
        const auto state = Start().PlayerState;
        state->record.set_login_count(logins);
        simulation->ForceSave();
    }
    game::SaveState StateOf(const Player& player, std::string version, game::Time at) {
        game::SaveState state;
        state.set_application_version(version);
        *state.mutable_last_modified() = game::ToTimestamp(at);
        state.set_pay_load_binary(player.SerializeAsString());
        return state;
    }
    // The tests register their own functions for the following commands, in place of those of the game.
    static const google::protobuf::FieldDescriptor& FieldOf(const game::PlayerCommand& command) {
        return *game::CurrentCase(command);
    }
    static game::PlayerCommand SuccessfulCommand() { return game::Command(game::BankSessionTimeCommand()); }
    static game::PlayerCommand FailingCommand() { return game::Command(game::ResourceConversionCommand()); }
    static game::PlayerCommand DeferredCommand(bool changesResource = false) {
        game::LogDAUCommand payload;
        payload.set_dau_index(changesResource);
        return game::Command(std::move(payload));
    }
    static game::PlayerCommand UrgentCommand() { return game::Command(game::AddPendingRewardCommand()); }

    static void WaitForDisk() {
        auto& loop = platform::MainLoop::Get();
        do loop.RunReady();
        while (loop.HasBackgroundWork());
    }
    /// Returns the login count in the save file. If the game were killed now, it would continue from this file.
    int LoginsOnDisk() const {
        game::SaveState state;
        Player player;
        EXPECT_TRUE(state.ParseFromString(*ReadAllText(folder / "42.bytes")));
        EXPECT_TRUE(player.ParseFromString(state.pay_load_binary()));
        return player.login_count();
    }

    const TempFolder folder;
    const std::shared_ptr<game::CommandTable> commands = std::make_shared<game::CommandTable>();
    std::shared_ptr<FakeCloud> cloud = std::make_shared<FakeCloud>();
    std::shared_ptr<LocalSimulationManager> simulation;
    game::Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 1));
};

TEST_F(SimulationTest, NewPlayerIsSavedLocallyAndInTheCloud) {
    const auto started = Start();
    ASSERT_TRUE(started.Successful);
    EXPECT_TRUE(started.DidCreateNewPlayer);
    EXPECT_EQ(started.PlayerState->record.id(), 42);
    EXPECT_TRUE(ExistsWithLength(folder / "42.bytes"));
    EXPECT_EQ(ReadAllText(folder / "active_player.txt"), "42");
    EXPECT_EQ(cloud->saves, 1);
    EXPECT_EQ(cloud->archives, 1);
}

TEST_F(SimulationTest, NewerSaveIsLoaded) {
    const auto monday = now, tuesday = now + 24h;
    Player remote;
    remote.set_id(42);
    remote.set_login_count(7);
    Player stranger = remote;
    stranger.set_id(43);
    struct {
        const char* name;
        std::optional<game::SaveState> remote;
        int logins;
    } cases[] = {
        {"nothing in the cloud", {}, 3},
        {"an older save in the cloud", StateOf(remote, "1.2.005", monday - 1h), 3},
        {"an equally old save in the cloud", StateOf(remote, "1.2.005", monday), 7},
        {"a newer save in the cloud", StateOf(remote, "1.2.005", tuesday), 7},
        {"another player's save in the cloud", StateOf(stranger, "1.2.005", tuesday), 3},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        cloud->fetched.State.reset();
        std::filesystem::remove(folder / "42.bytes");
        RunOnceBefore(monday, 3);
        cloud->fetched.State = c.remote;
        std::filesystem::remove(folder / "42.bytes.cloud"); // older versions did not write this file
        const auto started = Start();
        ASSERT_TRUE(started.Successful) << started.ErrorMessage;
        EXPECT_EQ(started.PlayerState->record.login_count(), c.logins);
        EXPECT_FALSE(started.DidCreateNewPlayer);
    }
    remote.set_login_count(8);
    cloud->fetched.State = StateOf(remote, "1.3.000", tuesday);
    const int saves = cloud->saves;
    EXPECT_TRUE(Start().UpgradeRequired);
    cloud->fetched = {.Successful = false};
    EXPECT_EQ(Start().ErrorMessage, "Failed to fetch remote player data");
    EXPECT_EQ(cloud->saves, saves) << "no upload if the cloud save could not be fetched";
}

TEST_F(SimulationTest, TwoDevicesShareAPlayerWithoutLosingProgress) {
    struct Device {
        TempFolder folder;
        std::optional<bool> choice; // true: the player keeps this device's save when asked; none: the game must not ask
    } phone, tablet;
    struct SharedCloud : FakeCloud {
        bool arrives = true, isAcknowledged = true;
        Task<bool> Save(std::string, std::string, std::string binary) override {
            if (!arrives) co_return false;
            fetched.State.emplace().set_pay_load_binary(binary);
            fetched.State->set_application_version("1.2.005");
            co_return isAcknowledged;
        }
    };
    const auto shared = std::make_shared<SharedCloud>();
    cloud = shared;
    Player* lastPlayer = nullptr;
    bool isPlaying = false;
    const game::PlayerCommand turnTakenCommand = game::Command(game::LogTurnTakenCommand());
    commands->Add(FieldOf(turnTakenCommand),
                  [](const game::PlayerCommand&, game::CommandScope&) { return game::OkResult(); });
    // Plays turns on a device, and returns the total number of the player's turns. If `turns` is even, first sets the
    // clock back by five hours, to simulate a wrong clock.
    const auto play = [&](Device& device, int turns, bool arrives = true, bool isAcknowledged = true) {
        now += turns % 2 ? 1h : -5h;
        shared->arrives = shared->isAcknowledged = true;
        simulation = std::make_shared<LocalSimulationManager>(
            commands, std::make_shared<TestTemplates>(),
            SaveSettings{device.folder.Path(), "phrase", "salt", "blob", [this] { return now; },
                         [&](const Player&, const Player&) {
                             EXPECT_TRUE(device.choice) << "the game must not ask the player here";
                             platform::Promise<bool> answer;
                             answer.Resolve(std::exchange(device.choice, std::nullopt).value_or(true));
                             return answer.Wait();
                         },
                         [&] { return isPlaying; }});
        const auto started = simulation->Init(42, "1.2.005", cloud);
        shared->arrives = arrives;
        shared->isAcknowledged = isAcknowledged;
        platform::MainLoop::Get().RunReady();
        Player& player = started.Result().PlayerState->record;
        lastPlayer = &player;
        player.set_turns_completed(player.turns_completed() + turns);
        isPlaying = turns > 0;
        // If `turns` is 0, this command does not count as an action of the player. It then stands for a command that
        // the game has enqueued by itself.
        WrapErrors(simulation->EnqueueCommand(turnTakenCommand));
        simulation->ForceSave();
        WaitForDisk();
        return player.turns_completed();
    };
    const auto savesOn = [this](const Device& device) {
        const SaveSettings settings{device.folder.Path(), "phrase", "salt", "blob", [this] { return now; }};
        return std::make_shared<PlayerSaves>(settings, 42, "1.2.005", nullptr);
    };
    const auto othersOn = [&](const Device& device) { return TurnsIn(savesOn(device)->LoadOtherSaves()); };
    EXPECT_EQ(play(phone, 10), 10);
    EXPECT_EQ(play(tablet, 5), 15);
    EXPECT_EQ(play(phone, 0), 15) << "the phone has nothing new, so it continues the cloud save";
    EXPECT_EQ(play(phone, 3, false), 18) << "the game was closed before the upload";
    EXPECT_EQ(play(phone, 2, true, false), 20) << "the save was uploaded, but the response was lost";
    EXPECT_EQ(play(phone, 1), 21);

    EXPECT_EQ(play(tablet, 0), 21);
    EXPECT_EQ(play(phone, 4, false), 25) << "played offline";
    EXPECT_EQ(play(tablet, 7), 28);
    phone.choice = true;
    EXPECT_EQ(play(phone, 0), 25);
    EXPECT_FALSE(phone.choice) << "the player must be asked which save to continue";
    EXPECT_EQ(play(phone, 1), 26) << "the player must be asked only once";
    EXPECT_EQ(play(tablet, 0), 26);
    EXPECT_THAT(othersOn(tablet), ElementsAre(28)) << "the tablet keeps the save that was abandoned on the phone";

    EXPECT_EQ(play(tablet, 6, false), 32);
    EXPECT_EQ(play(phone, 2), 28);
    tablet.choice = false;
    EXPECT_EQ(play(tablet, 0), 28);
    EXPECT_THAT(othersOn(tablet), ElementsAre(28, 32)) << "abandoned saves are kept";
    const auto others = savesOn(tablet)->LoadOtherSaves();
    ASSERT_TRUE(savesOn(tablet)->SwitchTo(*std::ranges::find(others, 32, &Player::turns_completed)));
    EXPECT_EQ(play(tablet, 0), 32) << "the player can return to an abandoned save";
    EXPECT_THAT(othersOn(tablet), ElementsAre(28, 28));

    const auto lastWeek = shared->fetched.State;
    EXPECT_EQ(play(tablet, 2), 34);
    EXPECT_EQ(play(tablet, 1), 35);
    shared->fetched.State = lastWeek;
    EXPECT_EQ(play(tablet, 0), 35) << "the service was restored from an older backup";
    EXPECT_EQ(play(phone, 0), 35);
    shared->fetched.State = lastWeek;
    EXPECT_EQ(play(phone, 0, false), 35) << "the local save continues the restored one, which this device never had";
    EXPECT_EQ(play(phone, 0), 35) << "the restored save must not win later either";

    EXPECT_EQ(play(phone, 1, true, false), 36) << "the upload arrives, but is not acknowledged";
    lastPlayer->set_turns_completed(37);
    shared->arrives = false;
    WrapErrors(simulation->EnqueueCommand(turnTakenCommand));
    simulation->ForceSave();
    platform::MainLoop::Get().RunReady();
    EXPECT_EQ(play(phone, 0), 37) << "the next upload is lost, so the cloud has an older save of this device";

    EXPECT_EQ(play(tablet, 0), 37);
    const auto yesterday = shared->fetched.State;
    EXPECT_EQ(play(tablet, 2), 39);
    shared->fetched.State = yesterday;
    EXPECT_EQ(play(phone, 1), 38) << "the restored save lacks the tablet's turns";
    tablet.choice = true;
    EXPECT_EQ(play(tablet, 0), 39);
    EXPECT_FALSE(tablet.choice) << "the player must be asked, although all saves were uploaded";
    EXPECT_EQ(play(phone, 0), 39) << "the choice applies to all devices";
    EXPECT_THAT(othersOn(phone), ElementsAre(28, 28, 38));
}

TEST_F(SimulationTest, EverySaveChoiceRuleApplies) {
    // A simplified save. Each letter in `actions` is an action of the player. Saves from older versions of the game
    // contain no actions, only the number of turns.
    struct Game {
        std::string actions;
        int version = 1, turns = 0;
    };
    struct Situation {
        // `knownCloudSave` is the latest cloud save that this device has seen. `cloudSave` is the current one.
        Game knownCloudSave, localSave, cloudSave;
    };
    const std::map<std::string, Situation> situations{
        {"the cloud save continues the local save", {{"a"}, {"ab"}, {"abc"}}},
        {"the local save continues the cloud save", {{"ab", 2}, {"abc", 3}, {"a"}}},
        {"the local save has new actions", {{"", 1, 1}, {"", 2, 2}, {"", 2, 3}}},
        {"the cloud save was rolled back", {{"", 3, 5}, {"", 3, 5}, {"", 2, 4}}},
        {"the saves have diverged, although both were uploaded", {{"ab"}, {"ab"}, {"ac", 2}}},
        {"only the cloud save has changed", {{"", 1, 1}, {"", 1, 1}, {"", 2, 2}}}};
    const auto make = [](const Game& game, int logins) {
        Player player;
        player.set_id(42);
        player.set_login_count(logins);
        player.set_save_version(game.version);
        player.set_turns_completed(game.turns);
        for (const char action : game.actions) {
            const std::string before = game::ProgressOf(player);
            game::PlayerCommand command;
            command.mutable_header()->set_command_id(std::string(8, action));
            game::RecordAction(player, command);
            game::RecordSharedProgress(player, before);
        }
        return player;
    };
    for (const SaveChoiceRule& row : saveChoiceRules) {
        SCOPED_TRACE(row.description);
        ASSERT_TRUE(situations.contains(row.description)) << "this rule has no situation in the test";
        const auto& [knownCloudSave, localSave, cloudSave] = situations.at(row.description);
        const TempFolder device;
        SaveChoice decided = SaveChoice::Cloud;
        const auto open = [&](Player cloudPlayer) {
            cloud->fetched.State = StateOf(cloudPlayer, "1.2.005", now);
            const SaveSettings settings{device.Path(),
                                        "phrase",
                                        "salt",
                                        "blob",
                                        [this] { return now; },
                                        [&](const Player&, const Player&) {
                                            decided = SaveChoice::AskPlayer;
                                            platform::Promise<bool> answer;
                                            answer.Resolve(true);
                                            return answer.Wait();
                                        }};
            auto saves = std::make_shared<PlayerSaves>(settings, 42, "1.2.005", cloud);
            const auto loading = saves->Load();
            platform::MainLoop::Get().RunReady();
            const int logins = loading.Result().player.value().login_count();
            if (logins == 1 && decided == SaveChoice::Cloud) decided = SaveChoice::Local;
            return saves;
        };
        Player localPlayer = make(localSave, 1);
        ASSERT_TRUE(open(make(knownCloudSave, 0))->SaveLocally(localPlayer));
        EXPECT_EQ(open(make(cloudSave, 2))->HasOtherSaves(), row.choice == SaveChoice::AskPlayer)
            << "the abandoned save is kept";
        EXPECT_EQ(decided, row.choice);
    }
}

TEST_F(SimulationTest, SaveThatIsMonthsOldIsStillRecognised) {
    Player here;
    const auto play = [](Player& player) {
        game::PlayerCommand command;
        command.mutable_header()->set_command_id(NewGuid());
        game::RecordAction(player, command);
    };
    std::optional<Player> oldSave;
    for (int evening = 0; evening < 1500; ++evening) {
        play(here);
        const Player sent = here;
        play(here); // the player continues while the save is being uploaded
        game::RecordSharedProgress(here, game::ProgressOf(sent));
        if (!oldSave) oldSave = sent;
        if (evening % 100 == 0) EXPECT_FALSE(game::LacksActionsOf(here, *oldSave)) << evening;
    }
    Player offlineSave = here;
    play(offlineSave);
    play(here);
    EXPECT_TRUE(game::LacksActionsOf(here, offlineSave));
}

TEST_F(SimulationTest, DamagedSaveNeverReplacesAGoodOne) {
    RunOnceBefore(now, 3);
    RunOnceBefore(now + 1h, 4);
    const auto currentFile = folder / "42.bytes", previousFile = folder / "42.bytes.previous";
    const std::string good = *ReadAllText(currentFile), older = *ReadAllText(previousFile);
    std::filesystem::remove(currentFile);
    EXPECT_TRUE(simulation->HasSaveOf(42)) << "the previous save is found after an interrupted write";
    std::mt19937 random(5);
    int loadedFromCurrent = 0;
    for (int i = 0; i < 1000; ++i) {
        std::string bytes = good;
        if (i % 2)
            bytes.resize(random() % bytes.size());
        else
            bytes[random() % bytes.size()] ^= char(1 << random() % 8);
        std::filesystem::remove(currentFile); // deleting the file first is much faster than replacing it
        std::ofstream(currentFile) << bytes;
        std::ofstream(previousFile) << older;
        const auto loaded = std::make_shared<PlayerSaves>(
            SaveSettings{folder.Path(), "phrase", "salt", "PlayerState-11", [this] { return now; }}, 42, "1.2.005",
            nullptr);
        const auto found = loaded->Load();
        ASSERT_TRUE(found.Result().player) << found.Result().error;
        const int logins = found.Result().player->login_count();
        ASSERT_TRUE(logins == 3 || logins == 4) << logins;
        loadedFromCurrent += logins == 4;
    }
    EXPECT_GT(loadedFromCurrent, 500) << "one of the two copies in the file should usually be intact";
    game::SaveState fragment;
    Player emptyPlayer; // a damaged save may be read without an error, but as a player without an id
    emptyPlayer.set_login_count(9);
    fragment.set_pay_load_binary(emptyPlayer.SerializeAsString());
    std::ofstream(currentFile) << fragment.SerializeAsString();
    std::ofstream(previousFile) << older;
    EXPECT_EQ(SavesOf(42)->Load().Result().player.value_or(emptyPlayer).login_count(), 3);

    Player remote;
    remote.set_id(42);
    remote.set_login_count(7);
    cloud->fetched.State = StateOf(remote, "1.2.005", now - 24h);
    const auto damageBoth = [&] {
        for (const auto& file : {currentFile, previousFile}) ASSERT_TRUE(WriteAllText(file, "scribbles"));
    };
    damageBoth();
    EXPECT_EQ(Start().PlayerState->record.login_count(), 7);
    remote.mutable_install_date()->set_seconds(999'999'999'999); // a date that cannot be converted to text
    cloud->fetched.State = StateOf(remote, "1.2.005", now);
    damageBoth();
    EXPECT_EQ(Start().PlayerState->record.login_count(), 7);
    EXPECT_TRUE(simulation->ForceSave()) << "an invalid date must not prevent saving";
    cloud->fetched.State.reset();
    damageBoth();
    const platform::LogRecorder log;
    EXPECT_TRUE(Start().DidCreateNewPlayer);
    EXPECT_EQ(log.Count("Failed to parse local player data"), 2);
    EXPECT_EQ(ReadAllText(folder / "42.bytes.damaged"), "scribbles");

    cloud->fetched.State.emplace().set_pay_load_binary("scribbles");
    RunOnceBefore(now, 5);
    EXPECT_EQ(Start().PlayerState->record.login_count(), 5) << "a damaged cloud save is ignored";
    RunOnceBefore(now, 6);
    WaitForDisk();
    cloud->fetched.State->set_pay_load_binary(cloud->sent);
    *cloud->fetched.State->mutable_last_modified() = game::ToTimestamp(now);
    ASSERT_TRUE(WriteAllText(currentFile, "scribbles"));
    EXPECT_EQ(Start().PlayerState->record.login_count(), 6) << "the cloud save is newer than the remaining local one";
    cloud->fetched.State->set_pay_load_binary("scribbles");
    damageBoth();
    EXPECT_TRUE(Start().DidCreateNewPlayer) << "a new save is created if all others are damaged";
}

TEST_F(SimulationTest, AdoptedGuestSaveKeepsTheAccountsData) {
    // Both saves contain prize 1 of the league and of the event. Only the guest's save also contains prize 2.
    Player guest, own;
    own.set_id(42);
    guest.set_id(7);
    own.set_invite_link("to 42");
    guest.set_invite_link("to 7");
    guest.set_turns_completed(50);
    for (const int prize : {1, 2})
        for (Player* player : {&own, &guest}) {
            if (player == &own && prize == 2) continue;
            (*player->mutable_league_rewards())[prize].set_season(prize);
            player->add_claimed_event_rewards(prize);
            (*player->mutable_claimed_event_reward_thresholds())[9] = prize;
        }
    (*guest.mutable_claimed_event_reward_thresholds())[10] = 2;
    (*guest.mutable_match_friends())[42];
    (*own.mutable_high_stakes()->mutable_matches())["won"].set_did_conclude(true);
    (*own.mutable_high_stakes()->mutable_matches())["goes on"].set_has_deposited(true);
    for (const char* match : {"seen by the account", "of each day"}) own.add_recent_matches_completed(match);
    (*own.mutable_match_coints_awarded())["seen by the account"];
    (*guest.mutable_practice_matches())["of each day"];
    auto& ranked = *own.mutable_seasonal_achievement_state()->mutable_leaderboards();
    ranked[1].set_is_rewarded(true);
    (void)ranked[2];
    ranked[3].set_is_rewarded(true);
    auto& guestsRanked = *guest.mutable_seasonal_achievement_state()->mutable_leaderboards();
    (void)guestsRanked[1];
    guestsRanked[2].set_is_rewarded(true);
    guestsRanked[3].set_event_instance_id(1); // season 3 of another year, for which the account has no reward yet
    const auto saves = SavesOf(42);
    ASSERT_TRUE(saves->AdoptGuestSave(guest, own, true));
    const auto loaded = saves->Load();
    const Player& player = *loaded.Result().player;
    EXPECT_EQ(player.turns_completed(), 50);
    EXPECT_EQ(player.invite_link(), "to 42");
    EXPECT_EQ(player.league_rewards_size(), 1);
    EXPECT_THAT(player.claimed_event_rewards(), ElementsAre(1));
    EXPECT_EQ(player.claimed_event_reward_thresholds().at(9), 1);
    EXPECT_EQ(player.claimed_event_reward_thresholds().at(10), 0) << "the account starts this event from zero";
    EXPECT_TRUE(player.match_coints_awarded().contains("seen by the account"))
        << "the coins of this match must not be paid again";
    EXPECT_TRUE(player.match_friends().empty()) << "players must not be their own opponents";
    const auto& highStakesMatches = player.high_stakes().matches();
    EXPECT_TRUE(highStakesMatches.contains("won")) << "a match that was won must not be paid again";
    EXPECT_FALSE(highStakesMatches.contains("goes on")) << "the guest's save contains no deposit for this match";
    EXPECT_THAT(player.recent_matches_completed(), ElementsAre("seen by the account"))
        << "a match that was counted must not count again";
    const auto& rankings = player.seasonal_achievement_state().leaderboards();
    EXPECT_TRUE(rankings.at(1).is_rewarded()) << "the ranking's reward must not be paid again";
    for (const int season : {2, 3})
        EXPECT_FALSE(rankings.at(season).is_rewarded()) << "the account has not received this reward yet";
}

TEST_F(SimulationTest, OtherSavesAreKeptUntilContinued) {
    int turns = 0;
    const auto play = [&turns](Player& player) {
        const std::string before = game::ProgressOf(player);
        game::PlayerCommand command;
        command.mutable_header()->set_command_id(NewGuid());
        game::RecordAction(player, command);
        game::RecordSharedProgress(player, before);
        player.set_turns_completed(++turns);
    };
    Player own, guest;
    own.set_id(42);
    guest.set_id(7);
    play(own);
    play(guest);
    play(guest);
    const auto current = [&] { return SavesOf(42)->Load().Result().player; };
    const auto signIn = [&](bool continuesLocal) {
        ASSERT_TRUE(SavesOf(42)->AdoptGuestSave(guest, turns > 3 ? current() : own, continuesLocal));
    };
    const auto switchTo = [&](int to) {
        const auto others = SavesOf(42)->LoadOtherSaves();
        ASSERT_TRUE(SavesOf(42)->SwitchTo(*std::ranges::find(others, to, &Player::turns_completed)));
    };
    const struct {
        const char* name;
        std::function<void()> happens;
        int turnsPlayed;
        std::vector<int> others;
    } steps[] = {{"the player signs in and continues the guest's save", [&] { signIn(true); }, 3, {1}},
                 {"the guest plays and signs in again", [&] { play(guest), signIn(false); }, 3, {1, 4}},
                 {"the guest signs in again without playing", [&] { signIn(false); }, 3, {1, 4}},
                 {"the guest plays once more and signs in again", [&] { play(guest), signIn(false); }, 3, {1, 5}},
                 {"the player returns to the account's first save", [&] { switchTo(1); }, 1, {5}},
                 {"the player returns to the guest's save", [&] { switchTo(5); }, 5, {1}}};
    for (const auto& step : steps) {
        SCOPED_TRACE(step.name);
        step.happens();
        EXPECT_EQ(current()->turns_completed(), step.turnsPlayed);
        EXPECT_EQ(TurnsIn(SavesOf(42)->LoadOtherSaves()), step.others);
    }
    EXPECT_TRUE(SavesOf(7)->LoadOtherSaves().empty()) << "saves of other players must not be offered";
}

TEST_F(SimulationTest, FailedWritesAreReported) {
    const auto make = [](std::int64_t id, int turns, int version) {
        Player player;
        player.set_id(id);
        player.set_turns_completed(turns);
        player.set_save_version(version);
        (*player.mutable_counters())["purchased_hints"] = turns;
        return player;
    };
    // The service has lost account 7, so the player continues with the new account 42. The save of account 7 has to be
    // copied to it.
    Player former = make(7, 3, 1), own = make(42, 1, 5);
    ASSERT_TRUE(SavesOf(7)->SaveLocally(former));
    ASSERT_TRUE(SavesOf(42)->SaveLocally(own));
    const auto copyToOtherId = [&] {
        const SaveSettings settings{folder.Path(), "phrase", "salt", "blob", [this] { return now; }};
        return PlayerSaves::CopyToId(settings, 7, 42, "1.2.005").has_value();
    };
    const auto adoptGuestSave = [&](std::int64_t account) {
        Player guest = make(8, 2, 1);
        return SavesOf(account)->AdoptGuestSave(guest, make(account, 1, 5), false).has_value();
    };
    for (const char* file : {"42.bytes.left", "42.bytes.other"}) {
        SCOPED_TRACE(file);
        std::filesystem::remove(folder / file);
        std::filesystem::create_directories(folder / file / "in the way");
        EXPECT_FALSE(copyToOtherId());
        EXPECT_FALSE(adoptGuestSave(42));
        EXPECT_FALSE(SavesOf(42)->SwitchTo(make(42, 9, 1)));
        std::filesystem::remove_all(folder / file);
    }
    std::filesystem::create_directories(folder / "43.bytes/in the way");
    EXPECT_FALSE(adoptGuestSave(43)) << "the account's own save cannot be written";

    EXPECT_TRUE(copyToOtherId()) << "the next start must try again";
    EXPECT_EQ(SavesOf(42)->LoadPendingGains()->counters().at("purchased_hints"), 3);
    EXPECT_EQ(TurnsIn(SavesOf(42)->LoadOtherSaves()), std::vector{3});
}

TEST_F(SimulationTest, GuestPurchasesGoToOneAccountOnly) {
    Player guest;
    guest.set_id(7);
    const auto add = [&guest](const char* name, game::PlayerCommand command) {
        game::TrustedGain& gain = *guest.add_trusted_gains();
        gain.set_id(name);
        gain.set_command(command.SerializeAsString());
    };
    const auto signIn = [&](std::int64_t account, bool triesGuestsGame = false) {
        EXPECT_TRUE(SavesOf(account)->AdoptGuestSave(guest, Player(), triesGuestsGame));
        if (triesGuestsGame) EXPECT_TRUE(SavesOf(account)->SwitchTo(Player()));
        std::vector<std::string> pendingGains;
        const Player left = SavesOf(account)->LoadPendingGains().value_or(Player());
        for (const auto& gain : left.trusted_gains()) pendingGains.push_back(gain.id());
        for (const auto& [counter, count] : left.counters())
            pendingGains.push_back(fmt::format("{} {}", count, counter));
        return pendingGains;
    };
    add("first", game::Command(game::ApplyTrustedPurchaseCommand()));
    add("prize", game::Command(game::LogEventRewardClaimedCommand()));
    (*guest.mutable_counters())["purchased_long ago"] = 2;
    EXPECT_THAT(signIn(42), ElementsAre("first", "2 purchased_long ago"));
    add("second", game::Command(game::ApplyTrustedPurchaseCommand()));
    EXPECT_THAT(signIn(43), ElementsAre("second"));
    EXPECT_THAT(signIn(42), ElementsAre("first", "2 purchased_long ago"))
        << "the first account's purchases are still pending";
    EXPECT_THAT(signIn(44), testing::IsEmpty());
    EXPECT_THAT(signIn(45, true), testing::IsEmpty())
        << "switching between the saves must not transfer purchases either";
}

TEST_F(SimulationTest, PendingGainsAreGrantedOnceAndKeptUntilSaved) {
    game::RegisterGainName<game::ApplyTrustedPurchaseCommand>(
        [](const auto& bought) { return bought.transaction_id(); });
    game::ApplyTrustedPurchaseCommand payload;
    payload.set_transaction_id("T1");
    const game::PlayerCommand purchase = game::Command(payload);
    static game::Time executionTime;
    commands->Add(FieldOf(purchase), [](const game::PlayerCommand&, game::CommandScope& scope) {
        executionTime = scope.now;
        scope.player.record.set_turns_completed(scope.player.record.turns_completed() + 1);
        return game::OkResult();
    });
    const auto turnsAfterUpdate = [&](bool canSave) {
        const auto player = Start().PlayerState;
        simulation->SetPersistenceEnabled(canSave);
        GameState::LoadComplete = true;
        simulation->Update();
        GameState::LoadComplete = false;
        return player->record.turns_completed();
    };
    EXPECT_EQ(turnsAfterUpdate(true), 0);
    EXPECT_TRUE(simulation->StoreGainFor(42, purchase));
    now += 24h;
    SetApiHost("gone");
    SetOffline(true);
    EXPECT_EQ(turnsAfterUpdate(true), 0) << "pending gains wait for the service, since some belong to its events";
    SetOffline(false);
    SetApiHost("");
    EXPECT_EQ(turnsAfterUpdate(false), 1);
    EXPECT_EQ(executionTime, now - 24h) << "the original time is used, which matters for subscriptions";
    EXPECT_EQ(turnsAfterUpdate(true), 1) << "the gain is granted again, since it was not saved";
    EXPECT_TRUE(simulation->StoreGainFor(42, purchase)) << "another abandoned save contains the same purchase";
    EXPECT_EQ(turnsAfterUpdate(true), 1);
    payload.set_transaction_id("T2");
    (void)simulation->EnqueueCommand(game::Command(payload));
    simulation->ForceSave();
    ASSERT_TRUE(SavesOf(42)->SwitchTo(Player()));
    EXPECT_EQ(SavesOf(42)->LoadPendingGains()->trusted_gains_size(), 2) << "purchases are transferred to the next save";
    EXPECT_TRUE(simulation->StoreGainFor(43, purchase));
    EXPECT_TRUE(SavesOf(43)->LoadPendingGains()) << "the purchase waits for its buyer while another player is active";
}

TEST_F(SimulationTest, OnlyOneUploadRunsAtATime) {
    cloud->requestGate.emplace();
    simulation = CreateSimulation();
    const auto started = simulation->Init(42, "1.2.005", cloud);
    EXPECT_FALSE(simulation->EnqueueCommand(SuccessfulCommand()).Result().successful()) << "there is no player yet";
    std::exchange(cloud->requestGate, platform::Promise<bool>())->Resolve(true);
    platform::MainLoop::Get().RunReady();
    ASSERT_TRUE(started.Result().Successful);

    const std::string sent = cloud->sent;
    for (int i = 0; i < 2; ++i) (void)simulation->EnqueueCommand(SuccessfulCommand());
    simulation->ForceSave();
    platform::MainLoop::Get().RunReady();
    EXPECT_EQ(cloud->sent, sent) << "only one upload at a time, or the older save could arrive last";
    cloud->requestGate->Resolve(true);
    platform::MainLoop::Get().RunReady();
    EXPECT_NE(cloud->sent, sent);
    EXPECT_EQ(cloud->archived, sent) << "the archive contains the uploaded save without later changes";
}

TEST_F(SimulationTest, KillWhileSavingLeavesAValidSave) {
    RunOnceBefore(now, 1);
    for (int i = 0; i < 200; ++i) {
        const pid_t child = fork();
        if (child == 0) {
            const PlayerSaves saves({folder.Path(), "phrase", "salt", "blob", [this] { return now; }}, 42, "1.2.005",
                                    {});
            Player player;
            player.set_id(42);
            player.set_rewarded_progressive_debug_log(std::string(200'000, 'x'));
            while (true) (void)const_cast<PlayerSaves&>(saves).SaveLocally(player);
        }
        std::this_thread::sleep_for(std::chrono::microseconds(200 + i * 37 % 3000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        game::SaveState state;
        Player player;
        ASSERT_TRUE(state.ParseFromString(*ReadAllText(folder / "42.bytes")));
        ASSERT_TRUE(player.ParseFromString(state.pay_load_binary()));
        ASSERT_EQ(player.id(), 42);
    }
}

struct EventSubscriber : platform::Object {
    LocalSimulationManager* simulation = nullptr;
    std::string receivedEvents;
    int again = 0;

    void OnSetFlag(const game::SetFlagModelEvent&) {
        receivedEvents += "event ";
        if (again-- > 0) WrapErrors(simulation->EnqueueCommand(game::Command(game::BankSessionTimeCommand())));
    }
};

TEST_F(SimulationTest, CommandsOfSubscribersRunAsTheNextBatch) {
    const auto player = Start().PlayerState;
    const auto subscriber = std::make_shared<EventSubscriber>();
    subscriber->simulation = simulation.get();
    player->events.On(*subscriber, &EventSubscriber::OnSetFlag);

    subscriber->again = 1;
    const auto done = simulation->EnqueueCommand(SuccessfulCommand());
    ASSERT_TRUE(done.IsReady());
    EXPECT_EQ(subscriber->receivedEvents, "event event ");
    const auto& events = done.Result().model_events();
    ASSERT_EQ(events.size(), 2);
    EXPECT_EQ(game::CaseName(events[1]), "CommandProcessed");
    EXPECT_EQ(events[0].raised_by_command(), done.Result().for_command().command_id());

    const platform::LogRecorder log;
    // Now each event makes the subscriber enqueue the command again. The simulation must end this loop without losing a
    // change.
    subscriber->again = 1000;
    player->record.set_login_count(0);
    (void)simulation->EnqueueCommand(SuccessfulCommand());
    EXPECT_EQ(player->record.login_count(), 11);
    EXPECT_EQ(log.Count("Queue: [game.BankSessionTimeCommand, ]"), 1);
    subscriber->again = 0;
    (void)simulation->EnqueueCommand(SuccessfulCommand());
    EXPECT_EQ(player->record.login_count(), 13);
}

TEST_F(SimulationTest, AFailedCommandStopsTheGame) {
    EXPECT_FALSE(CreateSimulation()->EnqueueCommand(SuccessfulCommand()).Result().successful()) << "not started yet";
    const auto player = Start().PlayerState;
    std::string reportedCommand;
    ServiceLocator::Analytics = std::make_shared<AnalyticsManager>();
    ServiceLocator::Analytics->AddProvider([&](StatsAction, const StatsProps& properties) {
        reportedCommand += std::get<std::string>(properties.at(StatsProp::command_name));
    });
    (void)simulation->EnqueueCommand(SuccessfulCommand());
    EXPECT_EQ(simulation->EnqueueCommand(FailingCommand()).Result().error_message(), "no luck");
    ServiceLocator::Analytics.reset();
    EXPECT_EQ(reportedCommand, "ResourceConversionCommand");
    const auto panic = TakePanic();
    ASSERT_TRUE(panic);
    EXPECT_EQ(panic->message, "no luck");
    EXPECT_FALSE(simulation->EnqueueCommand(SuccessfulCommand()).Result().successful());
    EXPECT_EQ(player->record.login_count(), 1);
    EXPECT_EQ(LoginsOnDisk(), 1) << "commands before the failure are saved";
}

TEST_F(SimulationTest, ExceptionInACommandStopsTheGameWithoutSaving) {
    commands->Add(FieldOf(game::CreateDummyCommand()),
                  [](const game::PlayerCommand&, game::CommandScope& scope) -> game::PlayerCommandResult {
                      scope.player.record.set_login_count(999);
                      throw std::runtime_error("a rule is broken");
                  });
    const std::pair<game::PlayerCommand, const char*> cases[] = {
        {game::CreateDummyCommand(), "a rule is broken"},
        {game::Command(game::BeginLevelCommand()), "no rule for the command BeginLevel"}};
    for (const auto& [command, errorMessage] : cases) {
        RunOnceBefore(now, 3);
        const auto result = simulation->EnqueueCommand(command);
        EXPECT_FALSE(result.IsReady());
        EXPECT_EQ(TakePanic()->message, fmt::format("Queue processing error {}", errorMessage));
        simulation->Suspend();
        EXPECT_EQ(Start().PlayerState->record.login_count(), 3);
    }
}

TEST_F(SimulationTest, ActionsAreSavedImmediatelyAndDeferredCommandsWithinTenSeconds) {
    const auto player = Start().PlayerState;
    const int first = player->record.save_version();
    const auto savesAfter = [&](std::vector<game::PlayerCommand> together, platform::Seconds frame) {
        for (auto& command : together) (void)simulation->EnqueueCommand(std::move(command));
        platform::MainLoop::Get().Advance(frame);
        simulation->Update();
        WaitForDisk();
        return player->record.save_version() - first;
    };
    EXPECT_EQ(savesAfter({SuccessfulCommand(), SuccessfulCommand(), SuccessfulCommand()}, 16ms), 1)
        << "one save for all commands of a frame";
    EXPECT_EQ(LoginsOnDisk(), 3);
    EXPECT_EQ(savesAfter({DeferredCommand()}, 5s), 1);
    EXPECT_EQ(savesAfter({DeferredCommand()}, 5s), 2);
    EXPECT_EQ(LoginsOnDisk(), 5);
    EXPECT_EQ(savesAfter({}, 20s), 2) << "nothing has changed";
    simulation->Suspend();
    EXPECT_EQ(savesAfter({}, 20s), 2);
    EXPECT_TRUE(simulation->ForceSave());
    EXPECT_EQ(savesAfter({}, 20s), 3);

    simulation->SetPersistenceEnabled(false);
    EXPECT_EQ(savesAfter({SuccessfulCommand()}, 11s), 3);
    ServiceLocator::SimulationManager = simulation;
    EXPECT_FALSE(WhenSaved().Result());
    ServiceLocator::SimulationManager.reset();
    simulation->SetPersistenceEnabled(true);
    EXPECT_EQ(savesAfter({}, 16ms), 4);
    EXPECT_EQ(savesAfter({DeferredCommand()}, 16ms), 4);
    EXPECT_EQ(savesAfter({DeferredCommand(true)}, 16ms), 5) << "changes of resources are saved at once";

    // WhenSaved() must wait for everything that was enqueued before the call.
    for (int i = 0; i < 20; ++i) {
        (void)simulation->EnqueueCommand(SuccessfulCommand());
        if (i % 2) simulation->Update();
        const auto saved = simulation->WhenSaved();
        (void)simulation->EnqueueCommand(SuccessfulCommand());
        const int logins = player->record.login_count() - 1;
        while (!saved.IsReady()) platform::MainLoop::Get().RunReady();
        EXPECT_TRUE(saved.Result());
        EXPECT_GE(LoginsOnDisk(), logins);
    }
    for (const auto& command : {DeferredCommand(), SuccessfulCommand()}) {
        (void)simulation->EnqueueCommand(command);
        simulation->Update();  // saves SuccessfulCommand at once, but not DeferredCommand
        simulation->Suspend(); // the game may be killed after Suspend, so everything must be on the disk
        EXPECT_EQ(LoginsOnDisk(), player->record.login_count());
    }
}

TEST_F(SimulationTest, ChangesDuringAnUploadAreUploadedWhenIdle) {
    const auto player = Start().PlayerState;
    cloud->requestGate.emplace();
    (void)simulation->EnqueueCommand(UrgentCommand());
    WaitForDisk();
    (void)simulation->EnqueueCommand(SuccessfulCommand());
    simulation->Update();
    WaitForDisk();
    EXPECT_NE(cloud->sent, player->record.SerializeAsString());
    std::exchange(cloud->requestGate, std::nullopt)->Resolve(true);
    platform::MainLoop::Get().RunReady();
    platform::MainLoop::Get().Advance(61s);
    simulation->Update();
    WaitForDisk();
    EXPECT_EQ(cloud->sent, player->record.SerializeAsString());
}

TEST_F(SimulationTest, UploadsEveryFiveMinutesOrWhenForced) {
    (void)Start();
    const auto uploadsAfter = [&](platform::Seconds wait) {
        platform::MainLoop::Get().Advance(wait);
        (void)simulation->EnqueueCommand(SuccessfulCommand());
        simulation->Update();
        WaitForDisk();
        return cloud->saves;
    };
    EXPECT_EQ(uploadsAfter(11s), 1);
    cloud->throwsOnSave = true;
    (void)simulation->EnqueueCommand(SuccessfulCommand());
    simulation->Suspend();
    EXPECT_EQ(cloud->saves, 2);
    cloud->throwsOnSave = false; // a failed upload must not prevent the next one
    EXPECT_EQ(uploadsAfter(301s), 3);
    cloud->rejectsSaves = true;
    EXPECT_EQ(uploadsAfter(301s), 4);
    simulation->Suspend();
    EXPECT_EQ(cloud->saves, 5) << "a rejected upload is repeated";
    const int sessionChecks = cloud->sessionChecks;
    simulation->OnResume();
    EXPECT_EQ(cloud->sessionChecks, sessionChecks + 1) << "the session is validated, in case another device was used";
}

TEST_F(SimulationTest, BatchIsSavedCompletelyOrNotAtAll) {
    RunOnceBefore(now, 3);
    const auto both = simulation->EnqueueCommands({SuccessfulCommand(), UrgentCommand()});
    WaitForDisk();
    ASSERT_TRUE(both.IsReady());
    ASSERT_EQ(both.Result().size(), 2u);
    EXPECT_LT(both.Result()[0].for_command().sequence_id(), both.Result()[1].for_command().sequence_id())
        << "the results are in the order of the commands";
    EXPECT_EQ(LoginsOnDisk(), 4);

    const auto failedBatch = simulation->EnqueueCommands({SuccessfulCommand(), FailingCommand(), UrgentCommand()});
    WaitForDisk();
    EXPECT_FALSE(failedBatch.IsReady()) << "the game has stopped";
    EXPECT_TRUE(TakePanic());
    simulation->Suspend();
    EXPECT_EQ(Start().PlayerState->record.login_count(), 4);

    const auto unsavedBatch = simulation->EnqueueCommands({UrgentCommand(), FailingCommand()});
    WaitForDisk();
    ASSERT_TRUE(unsavedBatch.IsReady());
    EXPECT_FALSE(unsavedBatch.Result().front().successful()) << "a command that was not saved must not succeed";
    EXPECT_TRUE(TakePanic());
}

TEST_F(SimulationTest, UrgentCommandSucceedsOnlyAfterSaving) {
    (void)Start();
    const auto isSuccess = [&] {
        const auto result = simulation->EnqueueCommand(UrgentCommand());
        EXPECT_FALSE(result.IsReady()) << "frames must not wait for the disk";
        WaitForDisk();
        return result.Result().successful();
    };
    const int uploads = cloud->saves;
    EXPECT_TRUE(isSuccess());
    EXPECT_EQ(cloud->saves, uploads + 1);
    EXPECT_TRUE(simulation->ForceSave());
    std::filesystem::remove_all(folder.Path());
    EXPECT_FALSE(isSuccess());
    EXPECT_FALSE(simulation->ForceSave());
}

TEST_F(SimulationTest, AFullDiskStopsTheGame) {
    (void)Start();
    std::filesystem::remove_all(folder.Path()); // without the folder, saving fails
    (void)simulation->EnqueueCommand(SuccessfulCommand());
    simulation->Update();
    EXPECT_FALSE(simulation->ForceSave());
    platform::MainLoop::Get().RunReady();
    const auto panic = TakePanic();
    ASSERT_TRUE(panic);
    EXPECT_TRUE(panic->message.starts_with("Save failure ")) << panic->message;
}

} // namespace client
