#include "match/rules/BotMoveList.h"
#include "match/rules/BotReply.h"
#include "match/rules/PlainBot.h"
#include "match/rules/TestBoard.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace game::test {

namespace {

using Letters = std::vector<std::string>;

std::vector<std::vector<Cell>> CellsOf(const std::vector<PossibleMove>& moves, const BotBoard& board) {
    std::vector<std::vector<Cell>> cells;
    for (const auto& move : moves) {
        cells.emplace_back();
        for (const int cell : move.Cells()) cells.back().push_back(board.cells[cell].cell);
    }
    std::ranges::sort(cells);
    return cells;
}

QuibbletGameState MakeStarBoard() {
    auto state = MakeBoard(2, 6, {{"starry", {0, 0}}, {"yo", {0, 5}, true}});
    AddBonus(state, {0, 0}, 5);
    AddMultiplier(state, {0, 1}, 2);
    Deal(state, opponent, "star");
    return state;
}

BotDifficultyComponent MakeDifficulty(int winningChance, BotBonusUsageType usage = UseRandomly) {
    BotDifficultyComponent difficulty;
    difficulty.set_pick_winning_move_chance(winningChance);
    difficulty.set_winning_move_range_min(1);
    difficulty.set_winning_move_range_max(1);
    difficulty.set_bonus_usage_type(usage);
    difficulty.set_multiply_usage_type(usage);
    difficulty.set_allow_last_turn_spill(true);
    return difficulty;
}

Letters LettersPlaced(const BotMove& move) {
    Letters letters;
    for (const auto& placement : move.letters) letters.push_back(placement.letter);
    return letters;
}

} // namespace

TEST(PlainBotTest, TriesAsManyLettersAsThePlayersTurnSuggests) {
    const struct {
        const char* name;
        int lettersPlaced, minTries, maxTries;
    } cases[] = {{"after a weak turn", 1, 1, 4}, {"after four letters", 4, 2, 5}, {"after a perfect turn", 5, 3, 5}};
    client::Random random(1);
    auto state = MakeBoard(1, 9, {{"crabapple", {0, 0}}});
    EXPECT_EQ(CountPlainBotTries(state, opponent, 5, random), 4) << "number of tries in the first two turns";
    state.add_history();
    state.add_history();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::set<int> tries;
        for (int i = 0; i < 500; ++i) tries.insert(CountPlainBotTries(state, opponent, c.lettersPlaced, random));
        EXPECT_EQ(*tries.begin(), c.minTries);
        EXPECT_EQ(*tries.rbegin(), c.maxTries);
    }
    Deal(state, me, "cra");
    Deal(state, opponent, "bapp");
    EXPECT_EQ(CountPlainBotTries(state, opponent, 1, random), 5) << "number of tries with the last letters";
}

TEST(PlainBotTest, ALetterThatFitsNowhereUsesUpItsTry) {
    auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
    Deal(state, opponent, "bqa");
    client::Random random(1);
    const platform::LogRecorder log;
    EXPECT_EQ(ChoosePlainBotMove(state, opponent, 2, random), (std::vector<Placement>{{"b", {0, 3}}}));
    EXPECT_EQ(log.Count("Failed to take bot turn - couldn't place a letter"), 1);
}

TEST(DifficultyBotTest, ListsEveryWayToPlaceSomeLetters) {
    const auto state = MakeBoard(1, 5, {{"ceca", {0, 0}}});
    const BotBoard board(state, false);
    using Moves = std::vector<std::vector<Cell>>;
    const Cell c1{0, 0}, c2{0, 2}, a{0, 3};
    EXPECT_EQ(CellsOf(ListMoves(board, Letters{"c", "a", "t"}), board), (Moves{{c1}, {c1, a}, {c2}, {c2, a}, {a}}));
    EXPECT_EQ(CellsOf(ListMoves(board, Letters{"c", "c"}), board), (Moves{{c1}, {c1, c2}, {c2}, {c2, c1}}));
}

TEST(DifficultyBotTest, CountsPointsLikeAScoredTurn) {
    client::Random random(3);
    auto state = MakeRandomBoard(6, 6, random);
    FillTray(state, opponent, {.seed = 3});
    for (const bool onlyWords : {false, true}) {
        const BotBoard board(state, onlyWords);
        int checked = 0;
        for (const auto& move : ListMoves(board, TrayLetters(*FindPlayer(state, opponent)))) {
            if (++checked % 3 != 0) continue;
            std::vector<Placement> letters;
            for (const int cell : move.Cells()) letters.push_back({board.cells[cell].letter, board.cells[cell].cell});
            const ScoringRules rules{.onlyWords = onlyWords, .themedWordsCountTwice = false};
            ASSERT_EQ(move.points, ScoreTurn(state, opponent, letters, rules).turn.total_score());
        }
        EXPECT_GT(checked, 50);
    }
}

TEST(DifficultyBotTest, PicksMovesByItsDifficulty) {
    auto avoidsSpecialCells = MakeDifficulty(100, Trash);
    auto usesSpecialCellsFirst = MakeDifficulty(0, UseRightAway);
    usesSpecialCellsFirst.set_losing_move_range_min(1);
    usesSpecialCellsFirst.set_losing_move_range_max(1);
    auto savesMultipliers = MakeDifficulty(100, UseRandomly);
    savesMultipliers.set_multiply_usage_type(UseToSolve);
    savesMultipliers.set_winning_move_range_min(0);
    savesMultipliers.set_winning_move_range_max(0);
    auto lastTurn = MakeDifficulty(0, Trash);
    lastTurn.set_allow_last_turn_spill(false); // in what may be its last turn, the bot has to place all its letters

    const struct {
        const char* name;
        BotDifficultyComponent difficulty;
        int playerScore;
        BotRules rules;
        size_t placed;
        int points;
        Letters trashed;
    } cases[] = {
        // The best move places all four letters: 4 points, doubled by the multiplier under T, and a bonus of 5 under S.
        {"the best move", MakeDifficulty(100), 0, {}, 4, 13, {}},
        {"the best although it cannot win", MakeDifficulty(100), 500, {}, 4, 13, {}},
        {"the weakest when all would win", MakeDifficulty(0), 0, {}, 1, 1, {}},
        {"plain cells only", avoidsSpecialCells, 0, {}, 2, 2, {"s", "t"}},
        {"items first", usesSpecialCellsFirst, 500, {}, 4, 13, {}},
        {"double scores only to solve words", savesMultipliers, 0, {}, 1, 6, {}},
        {"all letters on the last turn", lastTurn, 0, {}, 4, 13, {}},
        {"many letters on an empty board", MakeDifficulty(0), 0, {.slowsDownAsBoardFills = true}, 4, 13, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto state = MakeStarBoard();
        FindPlayer(state, me)->set_score(c.playerScore);
        client::Random random(1);
        const auto move = ChooseDifficultyMove(state, opponent, c.difficulty, c.rules, random);
        ASSERT_TRUE(move);
        EXPECT_EQ(move->letters.size(), c.placed) << Describe(*move);
        EXPECT_EQ(move->points, c.points);
        EXPECT_EQ(move->trashed, c.trashed);
    }
}

TEST(DifficultyBotTest, PicksFromAPartOfTheRankedMoves) {
    auto state = MakeBoard(1, 6, {{"banana", {0, 0}}});
    AddBonus(state, {0, 1}, 9);
    AddBonus(state, {0, 3}, 5);
    Deal(state, opponent, "a");
    FindPlayer(state, me)->set_score(500);
    auto difficulty = MakeDifficulty(0);
    const struct {
        float from, to;
        std::set<int> points;
    } cases[] = {{0, 1, {1, 6, 10}}, {0.5, 0.5, {6}}, {0.5, 1, {6, 10}}, {0, 0, {1}}};
    client::Random random(1);
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} to {}", c.from, c.to));
        difficulty.set_losing_move_range_min(c.from);
        difficulty.set_losing_move_range_max(c.to);
        std::set<int> points;
        for (int i = 0; i < 50; ++i)
            points.insert(ChooseDifficultyMove(state, opponent, difficulty, {}, random)->points);
        EXPECT_EQ(points, c.points);
    }
}

TEST(DifficultyBotTest, ComparesMovesWithTheScoreDifference) {
    auto state = MakeStarBoard();
    FindPlayer(state, me)->set_score(500);
    FindPlayer(state, opponent)->set_score(500);
    client::Random random(1);
    const auto move = ChooseDifficultyMove(state, opponent, MakeDifficulty(0), {}, random);
    EXPECT_EQ(move->points, 1) << "every move would win, so it takes the weakest";
}

TEST(DifficultyBotTest, PrefersSpecialCellsOnlyBeforeItsLastTurn) {
    auto state = MakeBoard(1, 6, {{"banana", {0, 0}}});
    AddBonus(state, {0, 1}, 9);
    AddBonus(state, {0, 3}, 5);
    Deal(state, opponent, "a");
    FindPlayer(state, me)->set_score(500);
    auto difficulty = MakeDifficulty(0, UseRightAway);
    difficulty.set_losing_move_range_min(0);
    difficulty.set_losing_move_range_max(0);
    client::Random random(1);
    for (const bool hasMoreTurns : {true, false}) {
        state.clear_remaining_letters();
        for (int i = 0; hasMoreTurns && i < 6; ++i) state.add_remaining_letters("n");
        difficulty.set_allow_last_turn_spill(hasMoreTurns);
        EXPECT_EQ(ChooseDifficultyMove(state, opponent, difficulty, {}, random)->points, hasMoreTurns ? 6 : 1);
    }
}

TEST(DifficultyBotTest, MayDrawTheLettersThatSolveAWord) {
    auto state = MakeBoard(3, 7, {{"mustard", {0, 0}}, {"cab", {2, 0}}});
    Deal(state, opponent, "mustr");
    auto difficulty = MakeDifficulty(100);
    // These settings let the bot exchange its tray for letters that complete a word.
    auto& stealConfig = *difficulty.mutable_steal_config();
    stealConfig.set_solve_hint_chance(1);
    stealConfig.set_max_letters_solve_hint(3);
    client::Random random(1);
    const auto move = ChooseDifficultyMove(state, opponent, difficulty, {}, random);
    ASSERT_TRUE(move);
    EXPECT_EQ(move->newTray.size(), TraySize);
    for (const char* letter : {"c", "a", "b"}) EXPECT_GE(std::ranges::count(LettersPlaced(*move), letter), 1);

    state.clear_remaining_letters(); // the bag is empty
    EXPECT_TRUE(ChooseDifficultyMove(state, opponent, difficulty, {}, random)->newTray.empty());
}

TEST(BotTurnTest, ABotThatCannotPlaceAnythingPasses) {
    for (const bool hasDifficulty : {false, true}) {
        auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
        state.clear_remaining_letters();
        Deal(state, opponent, "qxz");
        const auto difficulty = MakeDifficulty(50);
        client::Random random(1);
        const auto turn = PlayBotTurn(
            state, {.player = me, .bot = opponent, .difficulty = hasDifficulty ? &difficulty : nullptr}, 3, random);
        EXPECT_EQ(turn.letters_placed_size(), 0);
        EXPECT_EQ(state.history_size(), 1);
        EXPECT_EQ(CountHeldLetters(*FindPlayer(state, opponent)), hasDifficulty ? 0 : 3)
            << "the last letters are left to the player";
    }
}

TEST(BotTurnTest, TheOpeningTurnPlacesThreeToFiveLetters) {
    std::set<int> placed;
    for (int seed = 0; seed < 60; ++seed) {
        client::Random random(seed);
        auto state = MakeRandomBoard(5, 5, random);
        placed.insert(PlayOpeningTurn(state, {.player = me, .bot = opponent}, random).letters_placed_size());
        EXPECT_EQ(state.current_player_move(), me);
        ASSERT_TRUE(CheckLetters(state));
    }
    EXPECT_EQ(placed, (std::set{3, 4, 5}));
}

TEST(BotTurnTest, LettersTrashedByABotReturnToTheBagOnce) {
    auto state = MakeBoard(1, 8, {{"crabcrab", {0, 0}}});
    for (const int col : {1, 2, 5, 6}) AddBonus(state, {0, col}, 5);
    Deal(state, opponent, "crabc");
    const auto difficulty = MakeDifficulty(0, Trash);
    client::Random random(1);
    PlayBotTurn(state, {.player = me, .bot = opponent, .difficulty = &difficulty}, 0, random);
    EXPECT_GE(state.remaining_letters_size(), 5) << "the bot avoids bonuses";
    EXPECT_TRUE(CheckLetters(state));
}

TEST(BotTurnTest, ATutorialChoosesTheLetters) {
    auto state = MakeBoard(1, 4, {{"crab", {0, 0}}}, ComputerPlayerId);
    Deal(state, ComputerPlayerId, "c");
    const std::vector<Cell> cells = {{0, 0}, {0, 2}};
    const auto turn = PlayScriptedTurn(state, {.player = me}, cells);
    EXPECT_EQ(turn.total_score(), 2);
    EXPECT_EQ(CountHeldLetters(*FindPlayer(state, ComputerPlayerId)), 0);
    EXPECT_TRUE(CheckLetters(state));
}

TEST(BotReplyTest, BeginnersMeetAnEasyOpponent) {
    constexpr int easy = 76052, hard = 76050;
    const struct {
        const char* name;
        int curatedMatch, variant, matchesStarted, expected;
    } cases[] = {
        {"a usual match", -1, 0, 1, hard},           {"the first curated board", 0, 0, 1, hard},
        {"the second curated board", 1, 0, 2, easy}, {"variant 1, match 3", -1, 1, 3, easy},
        {"variant 1, match 4", -1, 1, 4, hard},      {"variant 2, match 10", -1, 2, 10, easy},
        {"variant 2, match 11", -1, 2, 11, hard},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(ChooseBotDifficulty(hard, c.curatedMatch, c.variant, c.matchesStarted), c.expected);
    }
}

TEST(BotReplyTest, CarriesTheNewStateAndItsTexts) {
    auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
    state.add_history();
    const BotTurnRules rules{.player = me, .bot = opponent, .fill = {.allowsStealing = true}};
    client::Random random(1);
    const auto reply = GenerateBotTurn(state, rules, state.history(0), std::chrono::seconds(40), platform::UnixEpoch,
                                       {.playerName = "Ann", .botName = "Bo"}, random);
    EXPECT_EQ(state.history_size(), 1) << "the state passed in does not change";
    EXPECT_EQ(reply.NewGameState.history(1).turn_finished_on().seconds(), 40);
    EXPECT_TRUE(reply.BotNextMoveCompleted);
    EXPECT_EQ(reply.BotNextMovePNTitle, "pn_match_played");
    EXPECT_EQ(reply.BotNextMovePNBody, "pn_turn_ended_match");
    QuibbletGameState parsed;
    ASSERT_TRUE(google::protobuf::util::JsonStringToMessage(reply.SerializedNewGameState, &parsed).ok());
    EXPECT_EQ(parsed.SerializeAsString(), reply.NewGameState.SerializeAsString());

    Deal(state, me, "cr");
    Deal(state, opponent, "ab");
    const auto unfinishedReply = GenerateBotTurn(state, {.player = me, .bot = opponent}, state.history(0),
                                                 std::chrono::seconds(40), platform::UnixEpoch, {}, random);
    EXPECT_FALSE(unfinishedReply.BotNextMoveCompleted) << "the player still has letters";
}

} // namespace game::test
