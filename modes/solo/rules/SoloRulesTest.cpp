#include "modes/solo/board/SoloCursor.h"
#include "modes/solo/rules/TestSoloPlayer.h"
#include "state/PlayerActions.h"

namespace game {

using namespace std::chrono_literals;

TEST_F(SoloRulesTest, EachClueGetsACellOfItsOwn) {
    const auto board = NewBoard();
    EXPECT_TRUE(IsValidSoloBoard(board));
    EXPECT_EQ(board.cell_states_size(), 16);
    EXPECT_EQ(CountFillableCells(board), 7);
    const auto answers = [&] {
        std::string all;
        for (const auto& hint : board.hints()) all += hint.answer() + ' ';
        return all;
    };
    EXPECT_EQ(answers(), "cat pan cup ");
    EXPECT_TRUE(CellAt(board, 4).is_hint_cell());
    EXPECT_EQ(CellAt(board, C).correct_letter(), "C");
    EXPECT_EQ(CellAt(board, C).hint_id_vertical(), 2);
    EXPECT_EQ(CellAt(board, 10).hint_id_horizontal(), -1);
    EXPECT_EQ(CellsOf(board, board.hints(2)), (std::vector{C, U, P}));
}

TEST_F(SoloRulesTest, InvalidBoardsAreReplaced) {
    Begin();
    auto& stored = *FindSoloBoard(player->record, id);
    EXPECT_FALSE(ShouldCreateGameState(*player, id.day));
    const std::function<void(SoloBoard&)> damages[] = {
        [](auto& b) { b.set_rows(9); }, [](auto& b) { b.mutable_cell_states()->erase(3); },
        [](auto& b) { b.mutable_hints(0)->set_answer("catastrophe"); }, [](auto& b) { b.clear_hints(); },
        [](auto& b) { b.mutable_cell_states()->at(5).set_hint_id_vertical(77); }};
    for (const auto& damage : damages) {
        stored = NewBoard();
        damage(stored);
        EXPECT_TRUE(ShouldCreateGameState(*player, id.day));
    }
}

TEST_F(SoloRulesTest, CursorStartsAtTheFirstEmptyCell) {
    auto board = NewBoard();
    for (auto& [index, cell] : *board.mutable_cell_states()) cell.set_entered_letter(cell.correct_letter());
    board.mutable_cell_states()->at(U).clear_entered_letter();
    client::SoloCursor cursor;
    cursor.SelectInitialClue(board);
    EXPECT_EQ(cursor.Hint(), 2);
    EXPECT_EQ(cursor.Cell(), U);
}

TEST_F(SoloRulesTest, LettersSolveAndUnsolveClues) {
    Begin();
    EXPECT_EQ(Enter(C, "c").hint_solved_ids_size(), 0);
    Enter(A, "a");
    Enter(U, "u");
    Enter(P, "x"); // the board must also store wrong letters
    EXPECT_EQ(Board().cells_filled(), 4);
    EXPECT_EQ(Enter(T, "t").hint_solved_ids(0), 0);
    EXPECT_TRUE(Board().hints(0).is_solved());
    Enter(T, "");
    EXPECT_FALSE(Board().hints(0).is_solved());
    EXPECT_EQ(Board().cells_filled(), 4);
    Enter(A, "");
    Enter(T, "t");
    EXPECT_FALSE(Run(CreateSoloGameEnterLetterCommand(id, T, "t", false)).has_solo_game_enter_letter_result());
    EXPECT_TRUE(Run(CreateSoloGameEnterLetterCommand(id, A, "", true)).has_solo_game_enter_letter_result());
    EXPECT_TRUE(CellAt(Board(), A).islocked());
    Enter(A, "z");
    EXPECT_EQ(CellAt(Board(), A).entered_letter(), "A");
}

TEST_F(SoloRulesTest, EnteringALetterIsAPlayerAction) {
    EXPECT_TRUE(IsPlayerAction(CreateSoloGameEnterLetterCommand(id, C, "c", false), SavePolicy::Deferred));
}

TEST_F(SoloRulesTest, RejectedLettersReturnTheReason) {
    const auto enterError = [&](int cell) { return Error(CreateSoloGameEnterLetterCommand(id, cell, "a", false)); };
    EXPECT_EQ(enterError(C), "null solo game state");
    Begin();
    EXPECT_EQ(enterError(16), "invalid cell id 16 for day id 800 has 16 cells");
    EXPECT_EQ(enterError(4), "cannot enter letter for Hint cell id 4 for day id 800");
    FindSoloBoard(player->record, id)->set_difficulty("Huge");
    EXPECT_EQ(enterError(C), "failed to get star tuning for difficulty Huge");
    Solve();
    EXPECT_EQ(enterError(C), "cannot enter letter for completed game day id 800");
    id.day = 3;
    EXPECT_EQ(enterError(C), "no solo game state for day index 3");
}

TEST_F(SoloRulesTest, TheTimeDecidesTheStars) {
    const struct {
        std::chrono::seconds time;
        int stars;
    } cases[] = {{60s, 3}, {61s, 2}, {120s, 2}, {121s, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.time.count());
        const auto result = Solve(c.time);
        EXPECT_TRUE(result.game_complete());
        EXPECT_EQ(result.new_stars(), c.stars);
        EXPECT_EQ(Board().stars_earned(), c.stars);
    }
    EXPECT_EQ(player->record.solo_game_state().total_solo_matches_completed(), 4);
    EXPECT_EQ(Meta().stars_earned_per_day().at(id.day), 3); // the best result of the day is kept
    EXPECT_EQ(Meta().current_month_stars(), 3);
    EXPECT_EQ(Meta().attempts_per_day().at(id.day), 4);
}

TEST_F(SoloRulesTest, PlayTimeExcludesTimeAwayFromTheBoard) {
    Begin();
    Run(CreateSoloGameEndTimerCommand(id)); // no timer has begun yet, so this adds no time
    now += 1h;
    Run(CreateSoloGameEndTimerCommand(id));
    Run(CreateSoloGameBeginTimerCommand(id));
    now += 10s;
    EXPECT_EQ(SoloPlayTime(Board(), now), 10s);
    Run(CreateSoloGameEndTimerCommand(id));
    now += 1h;
    Run(CreateSoloGameEndTimerCommand(id)); // stopping the timer again must not add time
    Run(CreateSoloGameBeginTimerCommand(id));
    now += 24h; // the game was killed while the timer ran, and starts again a day later
    Run(CreateSoloGameBeginTimerCommand(id));
    now += 5s;
    Run(CreateSoloGameEndTimerCommand(id));
    EXPECT_EQ(Board().time_played_ms(), 15'000);
}

TEST_F(SoloRulesTest, ASolvedWordRevealsBonusLetters) {
    templates->Add(KnownETs::FeatureSoloHintSolvedFeedback, "e_feedback", R"({"soloGameHintSolvedFeedback":
        {"tuningPerDifficulty": {"Easy": {"tunings": [{"solvedHintMinLength": 3, "minLettersRemaining": 2,
            "minLettersEntered": 3, "numLettersRevealRange": {"min": 1, "max": 1}, "maxTimesPerGame": 1}]}}}})");
    Begin();
    Enter(C, "c");
    Enter(A, "a");
    const auto solved = Enter(T, "t");
    ASSERT_EQ(solved.hint_solved_feedback_revealed_cell_ids_size(), 1);
    EXPECT_EQ(solved.hint_solved_feedback_hint_id(), 0);
    const auto& bonusCell = CellAt(Board(), solved.hint_solved_feedback_revealed_cell_ids(0));
    EXPECT_EQ(bonusCell.entered_letter(), bonusCell.correct_letter());
    EXPECT_TRUE(CellAt(Board(), C).islocked());
    EXPECT_EQ(Board().cells_filled(), 4);
}

TEST_F(SoloRulesTest, BonusLettersMayCompleteTheBoard) {
    templates->Add(KnownETs::FeatureSoloHintSolvedFeedback, "e_feedback", R"({"soloGameHintSolvedFeedback":
        {"tuningPerDifficulty": {"Easy": {"tunings": [{"numLettersRevealRange": {"min": 9, "max": 9},
                                                       "maxTimesPerGame": 1}]}}}})");
    Begin();
    Enter(C, "c");
    Enter(A, "a");
    const auto result = Enter(T, "t");
    EXPECT_TRUE(result.game_complete());
    EXPECT_EQ(result.new_stars(), 3);
    EXPECT_EQ(result.hint_solved_ids_size(), 3);
    EXPECT_EQ(player->record.solo_game_state().total_solo_matches_completed(), 1);
}

TEST_F(SoloRulesTest, PowerupsComeFromStockAndThenCostCoins) {
    constexpr int lettersEtid = KnownETs::SoloPowerupRevealLetters5, wrongEtid = KnownETs::SoloPowerupRevealWrong;
    const char* resource =
        R"("resource": {"storage": 1, "maxValue": 99, "conversionOptions": [{"entityTemplateId": 29179,
        "conversionType": "LinearResourceConversionStrategy", "conversionMultiplier": 6}]})";
    templates->Add(
        lettersEtid, "e_letters",
        fmt::format(R"({{{}, "soloPowerup": {{"type": "SoloPowerupType_RevealLetters", "intParam": 2}}}})", resource));
    templates->Add(wrongEtid, "e_wrong",
                   fmt::format(R"({{{}, "soloPowerup": {{"type": "SoloPowerupType_RevealWrong"}}}})", resource));
    const auto use = [&](int etid, std::vector<int> cells, bool isFree = false) {
        return Run(CreateSoloGameUsePowerupCommand(etid, id, cells, isFree, "test"));
    };
    Begin();
    GrantResource(*player, lettersEtid, 1, now, GrantContextType::Admin);
    EXPECT_TRUE(use(lettersEtid, {C, A}).successful());
    EXPECT_EQ(GetResourceValue(*player, lettersEtid, now), 0);
    EXPECT_THAT(use(lettersEtid, {T}).error_message(), testing::StartsWith("cannot afford power up etid"));
    GrantResource(*player, KnownETs::Coins, 10, now, GrantContextType::Admin);
    EXPECT_EQ(use(lettersEtid, {T, U, P}).error_message(), "powerup can only reveal 2 letters, but command was sent 3");
    EXPECT_EQ(Coins(), 10);
    EXPECT_EQ(use(lettersEtid, {T}).solo_game_use_powerup().result().hint_solved_ids(0), 0);
    EXPECT_EQ(Coins(), 4);
    EXPECT_EQ(GetResourceValue(*player, lettersEtid, now), 0);

    Enter(P, "x");
    EXPECT_TRUE(use(wrongEtid, {}, true).successful());
    EXPECT_EQ(Coins(), 4);
    EXPECT_TRUE(IsRevealWrongActive(Board()));
    EXPECT_EQ(use(wrongEtid, {}, true).error_message(), "cannot reveal wrong on day id 800 already revealed");
    const auto result = use(lettersEtid, {U, P, A2, N}, true);
    EXPECT_FALSE(result.successful());
    use(lettersEtid, {U, P}, true);
    EXPECT_TRUE(use(lettersEtid, {A2, N}, true).solo_game_use_powerup().result().game_complete());
    EXPECT_EQ(Board().powerups_used().at(lettersEtid), 4);
}

} // namespace game
