// Plays a month of daily puzzles, journeys, collections and the travel mode. Some pages stay open past midnight or the
// end of an event, and the game is killed at random.
#include "app/util/Culture.h"
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "modes/collections/CollectionsView.h"
#include "modes/letter_challenge/LetterArea.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/rules/SoloBoards.h"
#include "modes/travel_world/TravelWorldView.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "modes/wordly/WordlyManager.h"
#include "platform/core/Dates.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {
namespace {

using namespace std::chrono_literals;
using game::Player;
using platform::Seconds;

class PuzzleMonth : TestService, public GameTest {
public:
    explicit PuzzleMonth(int seed) : TestService(SettingsWithCommunity()), random(seed) {
        Start();
        UnlockByTurns(1000);
        auto& flags = *GameState::Player->record.mutable_flags();
        for (const char* flag :
             {"has_seen_wordly_tutorial", "VaravTutorialDialog_Seen", "WordJumbleTutorialDialog_Seen",
              "has_seen_travel_world_new_feature", "travel_world_intro", "has_seen_solo_journey_tutorial"})
            flags[flag] = 1;
        ServiceLocator::SimulationManager->ForceSave();
        Start();
    }

    std::string Play(int days) {
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            SCOPED_TRACE(platform::ToIsoText(GameTime::Now()));
            for (std::size_t i = 0; i < RewardedActions().size();
                 ++i) // calls RewardedActions() anew each time, since the actions refer to the current day
                if (random.Next(3)) Perform(RewardedActions()[i], random.Next(3) == 0);
            KeepOpenPastMidnight(Pages()[std::size_t(day) % Pages().size()]);
        }
        return fmt::format("{} rewarded actions, {} kills before and {} after saving them, {} pages open over midnight",
                           completedActions, killsBefore, killsAfter, pagesPastMidnight);
    }

private:
    void TestBody() override {}

    static const Player& Record() { return GameState::Player->record; }

    // --- Actions that grant a reward; the game may be killed after the last tap

    struct RewardedAction {
        std::string name;
        std::function<void()> open;
        std::function<bool()> reachLastTap; // does everything except the last tap; returns whether that tap is possible
        std::function<void()> finish;
        std::function<bool()> isDone;
        std::function<int()> getBalance; // returns the balance to which the reward is added
        int reward = 0;
    };

    std::vector<RewardedAction> RewardedActions() {
        const auto openFeature = [](int feature) {
            return [feature] { HomeEntries::Get().OpenFeature(feature, "test"); };
        };
        const auto coins = &CoinsAndPrizes;
        const int day = game::LocalDayNumber(GameTime::Now());
        const int round = game::WordJumbleRound(GameTime::Now());
        return {
            {"word", openFeature(game::KnownETs::FeatureWordly), [this] { return TypeWord(); },
             [this] { driver.Tap("EnterKey"); },
             [this] { return FindLatestWord() && FindLatestWord()->finished() && FindLatestWord()->word() == typed; },
             coins, 2},
            {"jumble", openFeature(game::KnownETs::FeatureWordJumble), [this] { return TypeJumble(); },
             [this] { driver.Tap("EnterKey"); },
             [round] { return game::IsJumbleRoundCompleted(Record().word_jumble_state(), round); }, coins,
             round == game::jumblePhraseRound ? 10 : 2},
            {"letters", openFeature(game::KnownETs::FeatureVarav), [this] { return PlaceWords(); },
             [this] { driver.Tap("place"); }, [] { return Record().varav_state().is_completed(); }, coins, 3},
            {"journey", openFeature(game::KnownETs::FeatureSoloJourney), [this] { return SolveJourney(); },
             [this] { TypeCell(Record().solo_journey_state().game_state()); },
             [] { return Record().solo_journey_state().rewards_claimed(); }, coins, 25},
            {"solo", openFeature(game::KnownETs::FeatureSoloMode), [this, day] { return SolveDay(day); },
             [this, day] { TypeCell(Record().solo_game_state().day_states().at(day)); },
             [day] {
                 const auto* board = game::FindSoloBoard(Record(), {game::SoloBoard::Normal, day});
                 return board && board->is_complete();
             },
             [day] {
                 const auto& stars = Record().solo_game_state().meta_state().stars_earned_per_day();
                 return stars.contains(day) ? stars.at(day) : 0;
             },
             3},
        };
    }

    /// Returns the player's coins, including those in an unclaimed prize of a journey.
    static int CoinsAndPrizes() {
        int coins = CoinsHeld();
        for (const auto& pendingReward : Record().pending_rewards())
            for (const auto& grant : pendingReward.rewards())
                if (pendingReward.pending_reward_reason() == "solo_journey" &&
                    grant.grant_subject_id() == game::KnownETs::Coins)
                    coins += grant.grant_amount();
        return coins;
    }

    void Perform(const RewardedAction& action, bool passesMidnight) {
        SCOPED_TRACE(action.name);
        GoHome();
        if (action.isDone()) return;
        action.open();
        RunUntilIdle();
        CloseOpenDialogs();
        if (!action.reachLastTap()) return;
        const auto* view = ServiceLocator::UI->ActiveScene()->GetActiveScreenView();
        if (passesMidnight) PassMidnight();
        // Stops if the screen is no longer open, for example because the game has restarted.
        if (view != ServiceLocator::UI->ActiveScene()->GetActiveScreenView()) return;
        // Saves everything before this action, so that killing the game can lose only the action itself.
        ServiceLocator::SimulationManager->ForceSave();
        const int balanceBefore = action.getBalance();
        action.finish();
        for (int frames = random.Next(300); frames > 0; --frames) engine->Step();
        if (random.Next(2)) {
            Kill();
            ++(action.isDone() ? killsAfter : killsBefore);
        }
        EXPECT_EQ(action.getBalance() - balanceBefore, action.isDone() ? action.reward : 0);
        completedActions += action.isDone();
        RunUntilIdle();
    }
    /// Kills the game and restarts it from its last save.
    void Kill() {
        engine.reset();
        GameState::Player = nullptr;
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        for (int frame = 0; frame < 10'000 && !GameState::Player; ++frame) engine->Step();
    }

    const game::WordlyBoardWordState* FindLatestWord() const {
        const auto& manager = *ServiceLocator::WordlyManager;
        const auto& boards = Record().wordly_board_states();
        const auto board = boards.find(manager.EasyBoardEtid());
        if (board == boards.end() || board->second.board_word_states().empty()) return nullptr;
        const auto& words = board->second.board_word_states();
        return &std::ranges::max_element(words, {}, [](const auto& word) { return word.first; })->second;
    }
    bool TypeWord() {
        if (!driver.IsShown("WordlyGameScreen") || !FindLatestWord() || FindLatestWord()->finished()) return false;
        driver.Type(typed = FindLatestWord()->word());
        return true;
    }
    bool TypeJumble() {
        if (!driver.IsShown("WordJumbleView")) return false;
        const auto& manager = *ServiceLocator::WordJumble;
        driver.Type(manager.IsPhraseRound() ? manager.GetPuzzleData().PhraseLetters()
                                            : manager.GetPuzzleRoundData()->word);
        return true;
    }
    bool PlaceWords() {
        if (!driver.IsShown("VaravView")) return false;
        const std::vector<std::string> words(Record().varav_state().current_words().begin(),
                                             Record().varav_state().current_words().end());
        for (const std::string& word : words) {
            auto& letters = *driver.Find("Letters")->Get<LetterArea>();
            letters.ReturnAllToTray();
            RunUntilIdle();
            for (const char letter : word) letters.Stage(std::string(1, letter));
            RunUntilIdle();
            if (&word != &words.back()) Tap("place");
        }
        return true;
    }
    /// Types the correct letter into the selected cell.
    void TypeCell(const game::SoloBoard& board) {
        for (int i = 0; i < board.cell_states_size(); ++i)
            if (driver.IsShown(fmt::format("Cell_{}/Chosen", i)))
                return driver.Type(game::CellAt(board, i).correct_letter());
    }
    template <class Find> bool Solve(Find find) {
        for (int typed = 0; typed < 400; ++typed) {
            const game::SoloBoard* board = find();
            if (!board || board->num_fillable_cells() - board->cells_filled() <= 1) return board != nullptr;
            TypeCell(*board);
            driver.Wait(Seconds(.02));
        }
        return false;
    }
    bool SolveDay(int day) {
        if (!driver.IsShown("SoloGameScreen")) return false;
        return Solve([day] { return game::FindSoloBoard(Record(), {game::SoloBoard::Normal, day}); });
    }
    /// Solves the whole journey except for the last letter, which the caller types. Returns false if a level cannot be
    /// solved.
    bool SolveJourney() {
        EXPECT_TRUE(ServiceLocator::SoloJourney->GetEventInstance()) << "a journey is running or has just ended";
        const auto& journey = Record().solo_journey_state();
        while (driver.IsShown("SoloJourneyView/play")) {
            Tap("SoloJourneyView/play");
            CloseOpenDialogs();
            const bool isLast = journey.progress() + 1 == int(ServiceLocator::SoloJourney->GetLevels().size());
            if (!Solve([] { return game::FindSoloBoard(Record(), {game::SoloBoard::SoloJourney}); })) return false;
            if (isLast) return true;
            TypeCell(journey.game_state());
            RunUntilIdle();
            Tap("SoloJourneyNextBtn");
            CloseOpenDialogs();
        }
        return false;
    }

    // --- Pages that stay open

    struct Page {
        std::string name;
        std::function<void()> open;
    };
    static std::vector<Page> Pages() {
        const auto screen = [](const char* id) { return [id] { ServiceLocator::UI->ActiveScene()->ShowScreen(id); }; };
        return {{"month", screen("SoloMetaView")},
                {"journey", screen("SoloJourney")},
                {"collection", [] { WrapErrors(CollectionsView::Open()); }},
                {"world", [] { WrapErrors(TravelWorldView::Open("test")); }},
                {"events", [] { HomeEntries::Get().tabRequested("EVENTS", "test"); }},
                {"ranking", screen("WordlyLeaderboardView")}};
    }

    /// Returns the texts of the page, except countdowns and other texts that may change while the page is open.
    std::vector<std::string> ReadTexts() const {
        std::vector<std::string> texts;
        const auto* scene = ServiceLocator::UI->ActiveScene();
        for (const auto* text : scene->GetActiveScreenView()->node->GetAllBelow<platform::Text>())
            if (text->node->IsActiveInTree() && !text->GetText().empty() && !text->node->GetUpwards<TimeLeftLabel>() &&
                text->node->Name() != "caption" && // captions of tabs belong to other features, which may change them
                text->node->Name() != "CurrencyLabel") // the balance changes if the home screen grants pending prizes
                texts.push_back(std::string(text->node->Name()) + ": " + text->GetText());
        std::ranges::sort(texts);
        return texts;
    }
    /// Keeps the page open past midnight. It must then show the same texts as when it is opened again.
    void KeepOpenPastMidnight(const Page& page) {
        SCOPED_TRACE(page.name);
        GoHome();
        page.open();
        RunUntilIdle();
        CloseOpenDialogs();
        if (page.name != "events" && driver.IsShown("PlayButton")) return; // the page is not available today
        const auto* view = ServiceLocator::UI->ActiveScene()->GetActiveScreenView();
        PassMidnight();
        CloseOpenDialogs();
        ++pagesPastMidnight;
        // Stops if the page has closed because its event has ended.
        if (view != ServiceLocator::UI->ActiveScene()->GetActiveScreenView()) return;
        const auto textsWhileOpen = ReadTexts();
        if (driver.IsShown("Coins/CurrencyLabel")) {
            EXPECT_EQ(Read("Coins/CurrencyLabel"), FormatNumber(CoinsHeld()));
        }
        GoHome();
        page.open();
        RunUntilIdle();
        CloseOpenDialogs();
        const auto textsAfterReopening = ReadTexts();
        std::vector<std::string> stale, missing;
        std::ranges::set_difference(textsWhileOpen, textsAfterReopening, std::back_inserter(stale));
        std::ranges::set_difference(textsAfterReopening, textsWhileOpen, std::back_inserter(missing));
        EXPECT_EQ(stale, missing);
    }
    /// Advances to some minutes after the next midnight.
    void PassMidnight() {
        const auto now = GameTime::Now();
        platform::MainLoop::Get().AdvanceSuspended(game::NextLocalMidnight(now) - now +
                                                   std::chrono::minutes(1 + random.Next(9)));
        host.SetClockOffset(backend::Id(platform::MainLoop::Get().RealTime().count()));
        for (int frame = 0; frame < 60; ++frame) engine->Step();
        RunUntilIdle();
    }
    void GoHome() {
        for (int i = 0; i < 25; ++i) {
            RunUntilIdle();
            if (!ServiceLocator::UI->IsDialogOpen() && driver.IsShown("PlayButton")) return;
            GoBack(driver);
        }
        ADD_FAILURE() << "the home screen cannot be reached";
    }

    Random random;
    std::string typed; // the last word that the test typed into the daily word game
    int completedActions = 0, killsBefore = 0, killsAfter = 0, pagesPastMidnight = 0;
};

const Trial puzzleMonth("puzzle_month", 2, 60, [](int seed, int days) { return PuzzleMonth(seed).Play(days); });

} // namespace
} // namespace client
