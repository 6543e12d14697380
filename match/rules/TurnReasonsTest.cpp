#include "match/rules/TurnReasons.h"

#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game {

TEST(TurnReasonsTest, SplitTheScoreOfATurn) {
    auto state = test::MakeBoard(3, 5, {{"heart", {0, 0}}, {"ha", {0, 0}, true}, {"ten", {0, 4}, true}});
    test::AddMultiplier(state, {0, 1}, 2);
    test::AddBonus(state, {0, 2}, 5);
    const Placement placements[] = {{"h", {0, 0}}, {"e", {0, 1}}, {"a", {0, 2}}, {"r", {0, 3}}, {"t", {0, 4}}};
    const auto turn = ScoreTurn(state, test::me, placements).turn;
    const auto reasons = ReasonsOf(turn);
    const std::vector<TurnReason> expected{
        {.kind = TurnReason::Letters, .points = 5},
        {.kind = TurnReason::Word, .points = 5, .word = "heart"},
        {.kind = TurnReason::Multiplier, .points = 10, .factors = {2}, .cell = {0, 1}},
        {.kind = TurnReason::Bonus, .points = 5, .cell = {0, 2}},
        {.kind = TurnReason::Perfect, .points = 5}};
    EXPECT_EQ(reasons, expected);

    const auto onlyWords = ReasonsOf(ScoreTurn(state, test::me, placements, {.onlyWords = true}).turn);
    EXPECT_EQ(onlyWords.front().kind, TurnReason::Word);
}

TEST(TurnReasonsTest, ShortWordsComeFirstAndWordsCanBeMerged) {
    QuibbletTurn turn;
    for (const std::string word : {"milk", "tea", "cup"}) {
        auto& completed = *turn.add_modifiers()->mutable_word_completed();
        completed.set_word(word);
        completed.set_len_bonus(int(word.size()));
        completed.set_is_themed(word == "tea"); // this themed word earns more than the longest word
    }
    turn.add_letters_placed();
    turn.set_total_score(14);
    const auto reasons = ReasonsOf(turn);
    ASSERT_EQ(reasons.size(), 4u);
    EXPECT_EQ(reasons.back().word, "milk");
    for (const auto& reason : reasons) EXPECT_EQ(reason.isThemed, reason.word == "tea") << reason.word;
    const std::vector<TurnReason> expected{{.kind = TurnReason::Letters, .points = 1},
                                           {.kind = TurnReason::Words, .points = 13}};
    std::vector<TurnReason> merged;
    for (const auto& reason : reasons) MergeReason(merged, reason);
    EXPECT_EQ(merged, expected);
}

TEST(TurnReasonsTest, MergedMultipliersKeepEachFactor) {
    std::vector<TurnReason> merged;
    for (const int column : {1, 2})
        MergeReason(merged, {.kind = TurnReason::Multiplier, .points = 13, .factors = {2}, .cell = {0, column}});
    EXPECT_EQ(merged, std::vector<TurnReason>({{.kind = TurnReason::Multiplier, .points = 26, .factors = {2, 2}}}));
}

} // namespace game
