#include "match/rules/TurnScoring.h"

#include "match/rules/MatchEnd.h"
#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game::test {

namespace {

/// . E . .     CRAB is themed. C and the last letter of ERA are already placed.
/// C R A B     E lies on a bonus of 5 points, and T on a cell that doubles the score.
/// . A . A
/// . . . T
QuibbletGameState MakeCrabBoard() {
    auto state = MakeBoard(4, 4, {{"crab", {1, 0}, false, true}, {"era", {0, 1}, true}, {"bat", {1, 3}, true}});
    Place(state, {1, 0});
    Place(state, {2, 1});
    AddBonus(state, {0, 1}, 5);
    AddMultiplier(state, {3, 3}, 2);
    Deal(state, me, "rabet");
    return state;
}

const std::vector<Placement> allCorrect = {{"r", {1, 1}}, {"a", {1, 2}}, {"b", {1, 3}}, {"e", {0, 1}}, {"T", {3, 3}}};
const std::vector<Placement> oneWrong = {{"r", {1, 1}}, {"a", {1, 2}}, {"b", {2, 3}}, {"e", {0, 1}}, {"t", {3, 3}}};

} // namespace

TEST(TurnScoringTest, CountsLettersWordsAndItems) {
    const struct {
        const char* name;
        std::vector<Placement> letters;
        ScoringRules rules;
        int right, base, total;
        bool perfect;
    } cases[] = {
        {"all right", allCorrect, {}, 5, 16, 42, true},
        {"one wrong", oneWrong, {}, 4, 7, 19, false},
        {"only words score", allCorrect, {.onlyWords = true}, 5, 11, 27, false},
        {"themed words count once", allCorrect, {.themedWordsCountTwice = false}, 5, 12, 34, true},
        {"words score nothing", allCorrect, {.wordsEarnPoints = false}, 5, 5, 20, true},
        {"a double score without points", {{"t", {3, 3}}}, {.onlyWords = true}, 1, 0, 0, false},
        {"a filled cell takes no letter", {{"c", {1, 0}}}, {}, 0, 0, 0, false},
        {"two letters on one cell", {{"a", {1, 2}}, {"a", {1, 2}}}, {}, 1, 1, 1, false},
        {"outside the board", {{"a", {-1, 2}}, {"b", {4, 0}}}, {}, 0, 0, 0, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto scored = ScoreTurn(MakeCrabBoard(), me, c.letters, c.rules);
        EXPECT_EQ(scored.correctIndices.size(), c.right);
        EXPECT_EQ(scored.wrongIndices.size(), c.letters.size() - c.right);
        EXPECT_EQ(scored.basePoints, c.base);
        EXPECT_EQ(scored.turn.total_score(), c.total);
        EXPECT_EQ(scored.isPerfect, c.perfect);
    }
}

TEST(TurnScoringTest, MultipliersApplyOnlyToTheBasePoints) {
    auto state = MakeBoard(1, 5, {{"stern", {0, 0}}});
    AddMultiplier(state, {0, 0}, 2);
    AddMultiplier(state, {0, 1}, 3);
    AddBonus(state, {0, 1}, 50); // ignored, since the cell also has a multiplier
    EXPECT_EQ(ScoreTurn(state, me, std::vector<Placement>{{"s", {0, 0}}, {"t", {0, 1}}}).turn.total_score(), 2 + 2 + 4);
}

TEST(TurnScoringTest, TheTurnListsItsModifiers) {
    const auto turn = ScoreTurn(MakeCrabBoard(), me, allCorrect).turn;
    std::vector<int> kinds;
    for (const auto& modifier : turn.modifiers()) kinds.push_back(modifier.QuibbletTurnModifierInternal_case());
    EXPECT_EQ(kinds, (std::vector<int>{QuibbletTurnModifier::kBonus, QuibbletTurnModifier::kMultiplier,
                                       QuibbletTurnModifier::kWordCompleted, QuibbletTurnModifier::kWordCompleted,
                                       QuibbletTurnModifier::kTrayEmptied}));
    const auto& crab = turn.modifiers(2).word_completed();
    EXPECT_EQ(crab.word(), "crab");
    EXPECT_EQ(crab.len_bonus(), 4); // the number of letters, although a themed word counts twice in the score
    EXPECT_TRUE(crab.is_themed());
    EXPECT_EQ(turn.letters_placed(0).player_id(), me);
    EXPECT_EQ(ScoreTurn(MakeCrabBoard(), opponent, allCorrect, {.isBotTurn = true}).turn.letters_placed(0).player_id(),
              ComputerPlayerId);
}

TEST(TurnScoringTest, ApplyingATurnLosesNoLetter) {
    auto state = MakeCrabBoard();
    ASSERT_TRUE(CheckLetters(state));
    // T stays in its slot, E is thrown away, B was wrong and takes the first free slot.
    const auto scored = ScoreTurn(state, me, std::vector<Placement>{{"r", {1, 1}}, {"b", {2, 3}}, {"a", {1, 2}}});
    QuibbletTraySlot kept;
    kept.set_letter("t");
    kept.set_slot_index(0);
    EXPECT_EQ(ApplyTurn(state, scored, {.kept = {kept}, .returned = {"b"}, .trashed = {"e"}}), std::vector{1});

    const auto& player = *FindPlayer(state, me);
    EXPECT_EQ(TrayLetters(player), (std::vector<std::string>{"t", "b"}));
    EXPECT_EQ(player.score(), 2);
    EXPECT_EQ(player.last_turn().letters_placed_size(), 2);
    EXPECT_EQ(state.history_size(), 1);
    EXPECT_EQ(*state.remaining_letters().rbegin(), "e");
    EXPECT_TRUE(CheckLetters(state));

    const auto second = ScoreTurn(state, me, std::vector<Placement>{{"b", {1, 3}}});
    ApplyTurn(state, second, {.kept = {kept}});
    EXPECT_TRUE(state.hints(0).is_solved());
    EXPECT_FALSE(state.hints(1).is_solved());
    EXPECT_EQ(player.score(), 2 + 1 + 8);
    EXPECT_EQ(ScoreTurn(state, me, std::vector<Placement>{{"e", {0, 1}}}).turn.total_score(), 1 + 3 + 5)
        << "a word scores only once";
    EXPECT_TRUE(CheckLetters(state));
}

TEST(MatchEndTest, EndsWithoutLettersOrAfterFourEmptyTurns) {
    const struct {
        const char* name;
        std::vector<int> turns; // number of letters placed in each turn
        std::string bag, mine, theirs;
        bool allowsStealing, over;
    } cases[] = {
        {"the match goes on", {1, 2}, "crab", "", "", true, false},
        {"the next player has letters", {1}, "", "", "c", false, false},
        {"the next player has none", {1}, "", "cr", "", false, true},
        {"the next player has none, but can steal", {1}, "", "cr", "", true, false},
        {"no letters are left", {1}, "", "", "", true, true},
        {"three empty turns", {2, 0, 0, 0}, "crab", "", "", true, false},
        {"four empty turns", {2, 0, 0, 0, 0}, "crab", "", "", true, true},
        {"one letter resets the count of empty turns", {0, 0, 0, 0, 1}, "crab", "", "", true, false},
        {"three empty turns at the start", {0, 0, 0}, "crab", "", "", true, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
        Deal(state, me, c.mine);
        Deal(state, opponent, c.theirs);
        if (c.bag.empty()) state.clear_remaining_letters();
        for (const int letters : c.turns) {
            auto& turn = *state.add_history();
            for (int i = 0; i < letters; ++i) turn.add_letters_placed();
        }
        EXPECT_EQ(IsMatchOver(state, me, c.allowsStealing), c.over);
        state.mutable_hints(0)->set_is_solved(true);
        EXPECT_TRUE(IsMatchOver(state, me, c.allowsStealing));
    }
}

TEST(MatchEndTest, TheHigherScoreWins) {
    auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
    EXPECT_EQ(DetermineWinner(state), 0);
    FindPlayer(state, opponent)->set_score(1);
    EXPECT_EQ(DetermineWinner(state), opponent);
    FindPlayer(state, me)->set_score(12);
    EXPECT_EQ(DetermineWinner(state), me);
}

} // namespace game::test
