// Kills the game right after a turn, a power-up, a purchase, a spin or a claim. The save on the disk must contain
// either the whole action or nothing of it.
#include "app/util/GameFile.h"
#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/wheel/WheelSpins.h"
#include "game/boot/LocalIdentity.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/BoardTest.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/powerups/PowerUps.h"
#include "platform/devices/DeviceStore.h"
#include "progression/achievements/Goals.h"
#include "simulation/SaveFiles.h"
#include "state/ET.h"
#include "state/PlayerStats.h"

namespace client {
namespace {

using namespace game::KnownETs;
using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

class Kills : public BoardTest {
public:
    explicit Kills(int seed) : BoardTest(false), dice(seed) {
        Devices::Get().store.preferences.SetInt("FastForwardEnabled", 1);
        (void)levels->Init();
        UnlockByTurns(1000);
        GiveCoins(100'000);
        game::GrantResource(*GameState::Player, PowerUpTimeExtend, 10'000, GameTime::Now(),
                            game::GrantContextType::Admin);
    }

    std::string Play(int kills) {
        constexpr std::pair<const char*, void (Kills::*)()> actions[] = {{"turn", &Kills::TakeTurn},
                                                                         {"power-up", &Kills::UsePowerUp},
                                                                         {"purchase", &Kills::Buy},
                                                                         {"spin", &Kills::Spin},
                                                                         {"claim", &Kills::Claim}};
        for (int kill = 0; kill < kills && !HasFailure(); ++kill) {
            const auto& [name, action] = actions[std::size_t(kill) % std::size(actions)];
            SCOPED_TRACE(fmt::format("{} {}", name, kill));
            Prepare(kill);
            const Totals before = CountTotals(GameState::Player->record);
            (this->*action)();
            Totals found = ReadDiskAfterFrames(before);
            RunUntilIdle();
            Totals after = CountTotals(GameState::Player->record);
            // The total "history" counts the player's turns in the stored matches. It is ignored if the match is over,
            // because the game removes old matches.
            if (!IsInMatch()) found["history"] = after["history"] = before.at("history");
            EXPECT_NE(before, after) << "the action has changed nothing";
            EXPECT_TRUE(found == before || found == after) << Describe(before, found, after);
            ++(found == before ? killsWithoutAction : killsWithAction);
            if (kill % 20 == 19) ContinueFromDisk();
        }
        // Prints these numbers instead of returning them. They depend on the speed of the disk, but the returned
        // summary must be the same in each run.
        fmt::print("{} kills kept the whole action and {} none of it; saving took {:.1f} ms on average, at most "
                   "{:.0f}\n",
                   killsWithAction, killsWithoutAction,
                   totalSaveTime.count() / std::max(1, killsWithAction + killsWithoutAction), maxSaveTime.count());
        return fmt::format("{} kills, {} restarts from the saved state", killsWithAction + killsWithoutAction,
                           restarts);
    }

private:
    /// Numbers in the player's record that would change if killing the game lost or duplicated something.
    using Totals = std::map<std::string, std::int64_t>;
    static Totals CountTotals(const game::Player& record) {
        Totals totals{{"turns", record.turns_completed()}};
        for (const int etid : {Coins, ResourceGems, ResourceXp, PowerUpHint, PowerUpSwap, PowerUpTimeExtend}) {
            const auto held = record.wallet().find(etid);
            totals[ET::GetName(etid)] = held == record.wallet().end() ? 0 : held->second;
        }
        for (const auto& [etid, goal] : record.achievement_states()) {
            totals["points"] += goal.score();
            totals["claims"] += goal.last_claimed_tier_index() + 1;
        }
        for (const auto& [id, match] : record.practice_matches())
            for (const auto& turn : match.save_state().history()) totals["history"] += turn.player_id() == record.id();
        return totals;
    }
    static Totals TotalsOnDisk() {
        game::SaveState state;
        game::Player player;
        const auto file = SaveFiles::SavePathOf(SaveFolder(), GameState::Player->record.id());
        for (int i = 0; i < 100; ++i) // try again if reading fails, because another save may be replacing the file
            if (state.ParseFromString(ReadAllText(file).value_or("")) &&
                player.ParseFromString(state.pay_load_binary()) && player.id() > 0)
                return CountTotals(player);
        throw std::runtime_error("there is no save");
    }
    static std::string Describe(const Totals& before, const Totals& found, const Totals& after) {
        std::string text;
        for (const auto& [name, value] : after)
            if (value != before.at(name))
                text += fmt::format("{}: {}, then {}; found {}\n", name, before.at(name), value, found.at(name));
        return text;
    }

    /// Runs frames until the player's last action is saved. Returns the totals that the save on the disk had at a
    /// random frame, as if the game had been killed then.
    Totals ReadDiskAfterFrames(const Totals& before) {
        const auto begin = Clock::now();
        std::optional<Clock::time_point> changedAt, savedAt;
        std::optional<Totals> found;
        for (int frame = 0, frameToRead = dice.Next(60); !savedAt || !found; ++frame) {
            const Totals now = CountTotals(GameState::Player->record), onDisk = TotalsOnDisk();
            if (!changedAt && now != before) changedAt = Clock::now();
            if (changedAt && !savedAt && onDisk == now) savedAt = Clock::now();
            if (frame == frameToRead) found = onDisk;
            engine->Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            if (Clock::now() - begin < std::chrono::seconds(10)) continue;
            ADD_FAILURE() << "the action was not saved in time: " << Describe(before, onDisk, now);
            return onDisk;
        }
        totalSaveTime += *savedAt - *changedAt;
        maxSaveTime = std::max<Milliseconds>(maxSaveTime, *savedAt - *changedAt);
        return *found;
    }

    /// Restarts the game from the save on the disk, and checks that nothing was lost or duplicated.
    void ContinueFromDisk() {
        const Totals before = CountTotals(GameState::Player->record);
        engine.reset();
        GameState::Player = nullptr;
        Start();
        EXPECT_EQ(Describe(before, TotalsOnDisk(), CountTotals(GameState::Player->record)), "");
        ++restarts;
        board = nullptr;
        GoHome();
        if (IsInMatch()) Open();
    }
    /// Returns to the home screen and closes all dialogs there.
    void GoHome() {
        for (int i = 0; ServiceLocator::UI->IsDialogOpen() || !driver.IsShown("PlayButton"); ++i) {
            ASSERT_LT(i, 20) << "the home screen cannot be reached";
            driver.IsShown("ConfirmDialog/GreenButton") ? Tap("ConfirmDialog/GreenButton") : PressBack();
        }
    }
    bool IsInMatch() const {
        const auto& matches = GameState::Player->record.practice_matches();
        return matches.contains(matchId) && matches.at(matchId).status() != game::MatchComplete;
    }

    /// Opens a match in which it is the player's turn, and makes sure that a goal's reward can be claimed.
    void Prepare(int kill) {
        if (!board || !IsInMatch()) {
            GoHome();
            matchId = fmt::format("kill-{}", kill);
            Begin(*levels->CreatePracticeGame(GameState::Player->record.id(), "Hard"), "Hard");
        }
        for (int i = 0; i < 99 && !FindClaimableGoal(); ++i) {
            // If no reward is claimable after 50 attempts, all of them have been claimed. The goals then start again.
            if (i == 50) GameState::Player->record.clear_achievement_states();
            WrapErrors(ScoreGoals(game::SubmitTurn, {{game::CorrectLetters, 50}, {game::CompletedWords, 20}}));
        }
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
        ContinueToNextTurn();
        ServiceLocator::SimulationManager->ForceSave();
    }
    static int FindClaimableGoal() {
        for (const auto* goal : game::GetOpenGoals(*GameState::Player))
            if (game::TrackOf(*GameState::Player, *goal, GameTime::Now()).HasReward())
                return goal->entity_template_id();
        return 0;
    }

    // --- The actions that are followed by a kill

    void TakeTurn() {
        PlaceAllLetters();
        driver.Tap("SubmitButton");
    }
    void UsePowerUp() {
        const auto all = Part<BoardPowerUps>().PowerUps();
        const auto ready = std::ranges::find_if(all, [this](int etid) {
            return driver.IsShown(GetPowerUp(etid).Name) && Part<BoardPowerUps>().CanUsePowerUp(etid);
        });
        ready == all.end() ? Spin() : driver.Tap(GetPowerUp(*ready).Name);
    }
    void Buy() {
        static const int product = GameState::Player->Templates()
                                       .GetEntityTemplateByNameThisIsExpensive("e_iap_solo_bundle_low_payer")
                                       ->entity_template_id();
        WrapErrors(PurchaseProduct(product, "trial"));
    }
    void Spin() { WrapErrors(SpinWheel(PrizeWheelGameFinished, WheelPayment::Coins, "trial")); }
    void Claim() {
        const int goal = FindClaimableGoal();
        ASSERT_GT(goal, 0);
        WrapErrors(ClaimReachedTiers({goal}));
    }

    void TestBody() override {}

    Random dice;
    const std::shared_ptr<QuibbletLevelTemplateManager> levels =
        std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path(), Random(1));
    int killsWithAction = 0, killsWithoutAction = 0, restarts = 0;
    Milliseconds totalSaveTime{}, maxSaveTime{};
};

const Trial kills("killed_after_deeds", 20, 2000, [](int seed, int kills) { return Kills(seed).Play(kills); });

} // namespace
} // namespace client
