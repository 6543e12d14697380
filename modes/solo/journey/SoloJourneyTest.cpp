#include "modes/solo/journey/SoloJourneyManager.h"

#include "app/ServiceLocator.h"
#include "modes/solo/rules/TestSoloPlayer.h"
#include "simulation/TestSimulation.h"
#include "state/Rewards.h"

namespace client {

using game::SoloBoard;
using namespace std::chrono_literals;

namespace {

/// Returns an event's configuration in the service's format: JSON that contains the journey's configuration as a
/// string.
json::object Configuration(std::string_view boards = R"([{"PickChance": 60, "Difficulty": "Easy"},
                                                         {"PickChance": 40, "Difficulty": "Hard"}])") {
    const auto coins = [](int amount) {
        return json::object{{"grantType", "ResourceGrant"}, {"grantSubjectId", "e_coins"}, {"grantAmount", amount}};
    };
    json::object rewards{{"Grants", json::array{"damaged", coins(20), coins(30)}}};
    return {{"Scope",
             {{"Journey",
               {{"SoloGenerationConfig", fmt::format(R"({{"JourneyType": "Solo",
                    "GeneralConfig": {{"FirstEvent": 1700000000, "RecurSeconds": 1000, "IndexOffset": 0}},
                    "Configs": [{{"Requirements": [], "LevelCounts": [{{"PickChance": 50, "Count": 2}},
                                                                      {{"PickChance": 50, "Count": 3}}],
                                  "BoardDifficulties": {}}}]}})",
                                                     boards)}}}}},
            {"RewardStructure", {{"Tiers", {{{"Rewards", rewards}}}}}}};
}

} // namespace

class SoloJourneyTest : public game::SoloRulesTest {
protected:
    SoloJourneyTest() {
        templates->Add(KnownETs::FeatureSoloJourney, "e_journey", R"({"feature": {}})");
        game::AddRewardCommands(commands);
        game::AddSoloJourneyCommands(commands);
        simulation->commands = commands;
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        GameState::Player = player;
        journey->Init();
        now = GameTime::Now();
        journey->SetEvents({*SoloJourneyEvent::Parse(77, now - 1h, now + 1h, Configuration()),
                            *SoloJourneyEvent::Parse(78, now + 24h, now + 48h, Configuration())});
    }
    ~SoloJourneyTest() override {
        GameState::Player = nullptr;
        ServiceLocator::Time = nullptr;
        ServiceLocator::SimulationManager = nullptr;
    }
    void SolveLevel() {
        Run(game::CreateSoloJourneyGamePlayCommand(77, "Easy", NewBoard()));
        id = {SoloBoard::SoloJourney};
        Run(game::CreateSoloGameBeginTimerCommand(id));
        for (const auto& [cell, letter] : {std::pair(C, "c"), {A, "a"}, {T, "t"}, {U, "u"}, {P, "p"}, {A2, "a"}})
            Enter(cell, letter);
        const auto lastLetter = Enqueue(game::CreateSoloGameEnterLetterCommand(id, N, "n", false));
        EXPECT_TRUE(lastLetter.Result().solo_game_enter_letter_result().game_complete());
    }

    std::shared_ptr<TestSimulation> simulation = std::make_shared<TestSimulation>();
    std::shared_ptr<SoloJourneyManager> journey = std::make_shared<SoloJourneyManager>();
};

TEST_F(SoloJourneyTest, GrantsOnePrizeAfterAllLevels) {
    const int levels = int(journey->GetLevels().size());
    EXPECT_THAT(levels, testing::AnyOf(2, 3));
    for (int level = 0; level < levels; ++level) {
        EXPECT_FALSE(journey->IsClaimable());
        EXPECT_EQ(journey->GetState().progress(), level);
        SolveLevel();
    }
    EXPECT_EQ(journey->GetState().completed_level_stars_size(), levels);
    ASSERT_TRUE(journey->IsClaimable());
    EXPECT_EQ(journey->ClaimRewards().Result().size(), 2);
    EXPECT_TRUE(journey->ClaimRewards().Result().empty());
    EXPECT_EQ(Coins(), 50);
    EXPECT_TRUE(journey->IsComplete());
    // A second claim, as from another device.
    Run(game::CreateClaimSoloJourneyRewardsCommand(77, journey->GetEventInstance()->rewards));
    EXPECT_EQ(Coins(), 50);
    auto event = *journey->GetCurSoloJourneyEvent();
    journey->SetEvents({event}); // reloads the events, as in a new session
    EXPECT_FALSE(journey->IsClaimable()) << "the prize is paid once";

    // Simulates an older version of the game, which could leave the prize ungranted.
    player->record.mutable_solo_journey_state()->set_rewards_claimed(false);
    event.endsOn = now; // the journey ended while the player solved the last board
    const auto next = *SoloJourneyEvent::Parse(78, now, now + 1h, Configuration());
    for (int session = 0; session < 2; ++session) journey->SetEvents({event, next});
    EXPECT_EQ(player->record.pending_rewards_size(), 1) << "the next journey does not pay the prize again";
    journey->SetEvents({event});
    EXPECT_TRUE(journey->IsClaimable());
}

TEST_F(SoloJourneyTest, RevealedWordMayCompleteTheLevel) {
    constexpr int powerupEtid = KnownETs::SoloPowerupRevealHint;
    templates->Add(powerupEtid, "e_hint",
                   R"({"resource": {"storage": 1}, "soloPowerup": {"type": "SoloPowerupType_RevealHint"}})");
    Run(game::CreateSoloJourneyGamePlayCommand(77, "Easy", NewBoard()));
    id = {SoloBoard::SoloJourney};
    for (const auto& [cell, letter] : {std::pair(C, "c"), {A, "a"}, {T, "t"}, {U, "u"}, {A2, "a"}, {N, "n"}})
        Enter(cell, letter);
    EXPECT_EQ(Error(game::CreateSoloGameUsePowerupCommand(powerupEtid, id, std::array{P, A2, N}, true, "test")), "");
    EXPECT_EQ(journey->GetState().progress(), 1);
}

TEST_F(SoloJourneyTest, ContinuesAfterTheClockWasWrong) {
    SolveLevel();
    const auto event = [this](int id) { return *SoloJourneyEvent::Parse(id, now - 1h, now + 1h, Configuration()); };
    journey->SetEvents({event(78)}); // the device's clock is ahead, so the next journey seems to run
    EXPECT_EQ(journey->GetState().progress(), 0) << "each journey starts without progress";
    Run(game::CreateSoloJourneyGamePlayCommand(78, "Easy", NewBoard()));
    EXPECT_EQ(journey->GetState().progress(), 0);
    journey->SetEvents({event(77)});
    EXPECT_EQ(journey->GetState().progress(), 1);
    EXPECT_EQ(journey->GetState().config_index(), 0) << "the journey keeps its configuration";
    player->record.mutable_solo_journey_state()->set_config_index(1);
    auto longer = event(77);
    longer.config.configs.push_back({.levelCounts = {{100, 9}}, .boardDifficulties = {{100, "Easy"}}});
    journey->SetEvents({longer});
    EXPECT_EQ(journey->GetLevels().size(), 9)
        << "the journey keeps its configuration, even if another one would now apply";
}

TEST_F(SoloJourneyTest, GeneratesTheSameLevelsOnEachDevice) {
    const auto event = *journey->GetCurSoloJourneyEvent();
    EXPECT_EQ(SoloJourneyManager::GenerateLevels(event, 0), SoloJourneyManager::GenerateLevels(event, 0));
    std::set<std::string> difficulties;
    for (auto other = event; other.uniqueId < 100; ++other.uniqueId)
        for (const auto& level : SoloJourneyManager::GenerateLevels(other, 0))
            difficulties.insert(level.boardDifficulty);
    EXPECT_EQ(difficulties, (std::set<std::string>{"Easy", "Hard"}));
}

TEST_F(SoloJourneyTest, ShowsTheLastJourneyUntilTheNextOneStarts) {
    EXPECT_EQ(journey->GetNextEventStartTime(), now + 24h);
    const auto firstLevels = journey->GetLevels();
    const auto tomorrow = std::chrono::nanoseconds(now + 25h - platform::UnixEpoch);
    ASSERT_TRUE(ServiceLocator::Time->Synchronize(std::to_string(tomorrow.count())));
    EXPECT_NE(journey->GetLevels(), firstLevels) << "the next journey has its own levels";
    auto past = *SoloJourneyEvent::Parse(5, now - 48h, now - 24h, Configuration());
    journey->SetEvents({past});
    EXPECT_FALSE(journey->IsActive());
    EXPECT_EQ(journey->GetEventInstance()->uniqueId, 5);
    journey->SetEvents({});
    EXPECT_FALSE(journey->GetEventInstance() || journey->GetNextEventStartTime() || journey->IsClaimable());
    EXPECT_TRUE(journey->GetLevels().empty());
    EXPECT_TRUE(journey->HasSeenEvent());
}

TEST_F(SoloJourneyTest, IgnoresDamagedEvents) {
    const auto parse = [&](const json::object& raw) { return SoloJourneyEvent::Parse(9, now, now, raw).has_value(); };
    EXPECT_TRUE(parse(Configuration()));
    for (const char* boards : {"[]", "7", R"([{"PickChance": 100}])", "[3]", "[",
                               R"([{"PickChance": 1, "Difficulty": "Easy"}],
                                  "LevelCounts": [{"PickChance": 1, "Count": 2000000000}])"})
        EXPECT_FALSE(parse(Configuration(boards)));
    EXPECT_FALSE(parse({}));
    EXPECT_FALSE(parse({{"Scope", {{"Journey", 3}}}}));
}

} // namespace client
