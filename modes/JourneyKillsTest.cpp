// Plays a year of duel journeys, collections and the travel mode in a process that is killed again and again.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/TileEvents.h"
#include "modes/collections/CollectionRules.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "modes/travel_world/TravelWorldRules.h"
#include "platform/core/MainLoop.h"
#include "simulation/LocalSimulationManager.h"
#include "simulation/PassFrames.h"
#include "state/Flags.h"
#include "state/Resources.h"

#include <csignal>
#include <sys/wait.h>

namespace client {
namespace {

constexpr int journeys = 52, levels = 3, rewardCoins = 15, firstEventId = 100;

DuelJourneyEvent MakeEvent(int journeyNumber) {
    const auto now = GameTime::Now();
    DuelJourneyEvent event{
        firstEventId + journeyNumber, now - std::chrono::hours(1), now + std::chrono::hours(1), {}, {}};
    event.config.levelRules.levels = {{100, levels, {}}};
    auto& coins = event.rewards.emplace_back();
    coins.set_grant_type(game::ResourceGrant);
    coins.set_grant_subject_id(game::KnownETs::Coins);
    coins.set_grant_amount(rewardCoins);
    return event;
}

/// Runs only the player's commands, the saves and the journeys, without the rest of the game.
struct MinimalGame {
    MinimalGame(const std::filesystem::path& folder, const std::shared_ptr<EntityTemplateManager>& templates) {
        const auto commands = std::make_shared<game::CommandTable>();
        game::AddCollectionCommands(*commands);
        game::AddCosmeticUnlockCommands(*commands);
        game::AddDuelJourneyCommands(*commands);
        game::AddDummyCommand(*commands);
        game::AddFlagCommands(*commands);
        game::AddTravelWorldCommands(*commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        const auto simulation = std::make_shared<LocalSimulationManager>(
            commands, templates, SaveSettings{folder, "phrase", "salt", "blob", &GameTime::Now});
        ServiceLocator::SimulationManager = simulation;
        const auto player = simulation->Init(42, "1.2.005", nullptr);
        PassFramesUntil([&] { return player.IsReady(); });
        GameState::Player = player.Result().PlayerState;
        journey->Init();
        journey->SetEvents({MakeEvent(JourneyToPlay())});
    }
    ~MinimalGame() {
        platform::MainLoop::Get().CancelAllWaits();
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        GameState::Player = nullptr;
        game::FindDuelJourneyGoal = [](std::int64_t) { return std::optional<game::DuelJourneyGoal>(); };
    }
    template <class T> static void Await(platform::Task<T> task) {
        PassFramesUntil([&] { return task.IsReady(); });
    }
    static const game::DuelJourneyLocalState& State() { return GameState::Player->record.duel_journey_local_state(); }
    static int JourneyToPlay() {
        return State().event_id() < firstEventId ? 0
                                                 : int(State().event_id()) - firstEventId + State().rewards_claimed();
    }
    static int Coins() { return game::GetCoins(*GameState::Player, GameTime::Now()); }

    static game::LivePlayer& Player() { return *GameState::Player; }
    static void Execute(game::PlayerCommand command) { Await(Enqueue(std::move(command))); }

    /// Takes the next step in the travel game, such as uncovering a square. Returns false if all places are already
    /// uncovered.
    static bool Travel(std::mt19937& random) {
        const auto& tuning = *game::TravelWorldTuning(Player());
        const auto& travel = Player().record.travel_world_state();
        if (const auto* openLocation = game::FindOpenTravelLocation(Player().record)) {
            int square = 0;
            while (openLocation->pieces_unlocked().contains(square)) ++square;
            const bool canPay = game::TravelStamps(Player(), GameTime::Now()) >= tuning.cost_open_square();
            Execute(canPay ? game::CreateTravelWorldUnlockPieceCommand(square)
                           : game::CreateTravelWorldRvCommand(tuning.currency_etid(), tuning.cost_open_square()));
            return true;
        }
        if (game::HasSeenAllPlaces(Player())) return false;
        if (travel.selected_locations().empty())
            Execute(game::CreateTravelWorldOfferCommand(
                game::NextTravelOffer(Player(), [&](int limit) { return int(random() % unsigned(limit)); })));
        else
            Execute(game::CreateTravelWorldSelectCommand(travel.selected_locations().begin()->first));
        return true;
    }
    /// Unlocks the next missing tile of a collection, or gets currency for it. If no tile is missing, claims the reward
    /// of the collection. Returns false if there is nothing left to get.
    static bool Collect() {
        const auto now = GameTime::Now();
        const auto events = game::LoadTileEvents(Player(), now);
        for (const auto& event : events) {
            const auto& sets = Player().record.collection_event_states();
            const auto stored = sets.find(event.Etid);
            const auto eventState =
                stored == sets.end() ? game::GetEventState(Player(), events, event) : stored->second;
            const int currency = game::GetCurrencyEtid(*event.Content, Player(), now);
            for (const int tile : eventState.tile_etids()) {
                if (game::OwnsCosmetic(Player().record, game::CosmeticType_Tile, tile)) continue;
                const int cost = game::GetTileCost(Player(), events, &event, tile, now);
                const bool canPay = game::GetResourceValue(Player(), currency, now) >= cost;
                Execute(canPay ? game::CreateCosmeticUnlockCommand(game::CosmeticType_Tile, tile, {{currency, cost}})
                               : game::CreateCollectionEventRvCommand(event.Etid, {currency, 10}));
                return true;
            }
            if (!game::IsCollectionRewardDue(Player().record, eventState)) continue;
            Execute(game::CreateCosmeticUnlockCommand(game::CosmeticType_Tile, eventState.reward_tile_etid()));
            return true;
        }
        return false;
    }

    void PlayStep(std::mt19937& random) {
        Travel(random);
        Collect();
        if (State().rewards_claimed())
            journey->SetEvents({MakeEvent(JourneyToPlay())}); // starts the next week's journey
        if (journey->CanClaimRewards())
            Await(
                [](DuelJourneyManager& manager) -> platform::Task<void> { co_await manager.ClaimRewards(); }(*journey));
        else if (journey->GetState().lives_left() <= 0)
            Await(journey->GiveUp());
        else
            Await(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(journey->GetEventInstanceId(), random() % 4 > 0,
                                                                      random() % 4 == 0)));
    }
    std::shared_ptr<DuelJourneyManager> journey = std::make_shared<DuelJourneyManager>();
};

/// Kills the game at random moments while it plays the journeys. Checks that each reward is granted exactly once, and
/// that nothing is lost that was already saved.
const Trial killedJourneys("journeys_cut_by_kills", 8, 200, [](int seed, int kills) {
    const TempFolder folder;
    const auto templates = PackedTemplates();
    std::mt19937 random(seed);
    int lastSaved = 0;
    for (int i = 0; i < kills; ++i) {
        int pipeEnds[2];
        if (pipe(pipeEnds)) throw std::runtime_error("no pipe");
        const pid_t child = fork();
        if (child == 0) {
            MinimalGame simulation(folder.Path(), templates);
            std::mt19937 childRandom(seed + i);
            for (int duels = 0; simulation.JourneyToPlay() < journeys; ++duels) {
                simulation.PlayStep(childRandom);
                const int saved = simulation.JourneyToPlay();
                if (duels % 5 == 0 && ServiceLocator::SimulationManager->ForceSave())
                    (void)!write(pipeEnds[1], &saved, sizeof saved);
            }
            _exit(0);
        }
        close(pipeEnds[1]);
        int saved = 0;
        if (read(pipeEnds[0], &saved, sizeof saved) == sizeof saved) lastSaved = std::max(lastSaved, saved);
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20'000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(pipeEnds[0], &saved, sizeof saved) == sizeof saved) lastSaved = std::max(lastSaved, saved);
        close(pipeEnds[0]);
        const MinimalGame restored(folder.Path(), templates);
        EXPECT_GE(restored.JourneyToPlay(), lastSaved);
    }
    MinimalGame simulation(folder.Path(), templates);
    const int initialCoins = simulation.Coins() - rewardCoins * simulation.JourneyToPlay();
    while (simulation.JourneyToPlay() < journeys) simulation.PlayStep(random);
    int bossesBeaten = 0;
    for (const auto& [boss, times] : GameState::Player->record.duel_journey_boss_counts()) bossesBeaten += times;
    EXPECT_EQ(bossesBeaten, journeys);
    EXPECT_EQ(simulation.Coins() - initialCoins, rewardCoins * journeys);
    EXPECT_EQ(initialCoins, game::GetCoins(game::LivePlayer(templates), GameTime::Now()))
        << "the coins do not match the completed journeys";

    while (simulation.Travel(random) || simulation.Collect()) {
    }
    const auto& player = *GameState::Player;
    const auto getBalance = [&](int resource) { return game::GetResourceValue(player, resource, GameTime::Now()); };
    const auto& travel = *game::TravelWorldTuning(player);
    const auto& reward = travel.location_complete_grants(0);
    const int locationCount = int(game::TravelLocations(player).size());
    EXPECT_EQ(int(player.record.travel_world_state().location_states().size()), locationCount);
    EXPECT_EQ(getBalance(reward.grant_subject_id()), locationCount * reward.grant_amount());
    EXPECT_EQ(getBalance(travel.currency_etid()), 0) << "each square was paid once";
    const auto events = game::LoadTileEvents(player, GameTime::Now());
    for (const auto& event : events) {
        const auto& eventState = player.record.collection_event_states().at(event.Etid);
        EXPECT_EQ(game::CountCollected(player.record, eventState), eventState.tile_etids_size());
        EXPECT_TRUE(game::OwnsCosmetic(player.record, game::CosmeticType_Tile, eventState.reward_tile_etid()));
        EXPECT_EQ(getBalance(game::GetCurrencyEtid(*event.Content, player, GameTime::Now())), 0);
    }
    const auto addedBytes = player.record.ByteSizeLong() - game::LivePlayer(templates).record.ByteSizeLong();
    EXPECT_LT(addedBytes, 20'000u);
    return fmt::format("{} journeys, {} places, {} collections, {} kills, {} coins, {} kB more to save", journeys,
                       locationCount, events.size(), kills, simulation.Coins() - initialCoins, addedBytes / 1000);
});

} // namespace
} // namespace client
