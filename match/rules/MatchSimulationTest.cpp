#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/lifecycle/MatchBoards.h"
#include "match/rules/BotTurn.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game::test {

namespace {

/// Computes the points of a turn again, using only the record of the turn in the match.
int Recount(const QuibbletTurn& turn, bool themedWordsCountTwice) {
    int base = turn.letters_placed_size(), extraFactors = 0, extraPoints = 0;
    for (const auto& modifier : turn.modifiers()) {
        const auto& word = modifier.word_completed();
        base += word.len_bonus() * (word.is_themed() && themedWordsCountTwice ? 2 : 1);
        if (modifier.has_multiplier()) extraFactors += modifier.multiplier().multiplier_amount() - 1;
        extraPoints += modifier.bonus().bonus_amount() + modifier.tray_emptied().total_bonus();
    }
    return base * (1 + extraFactors) + extraPoints;
}

BotDifficultyComponent MakeDifficulty(client::Random& random) {
    BotDifficultyComponent difficulty;
    difficulty.set_pick_winning_move_chance(random.Next(101));
    difficulty.set_winning_move_range_max(1);
    difficulty.set_losing_move_range_max(1);
    difficulty.set_bonus_usage_type(BotBonusUsageType(random.Next(4)));
    difficulty.set_multiply_usage_type(BotBonusUsageType(random.Next(4)));
    difficulty.set_allow_last_turn_spill(random.Next(2) == 0);
    if (random.Next(2) == 0) {
        auto& stealConfig = *difficulty.mutable_steal_config();
        stealConfig.set_bonus_letter_chance(0.5);
        stealConfig.set_mult_letter_chance(0.5);
        stealConfig.set_solve_hint_chance(0.5);
        stealConfig.set_max_letters_solve_hint(4);
    }
    return difficulty;
}

struct Totals {
    int matches = 0, letters = 0, points = 0;
    std::string Summarise() const { return fmt::format("{} matches, {} letters, {} points", matches, letters, points); }
};

/// Lets two bots play a match to its end. `difficulties` holds the difficulty of each bot; null for the default bot.
void PlayMatch(QuibbletGameState& state, const std::array<const BotDifficultyComponent*, 2>& difficulties,
               client::Random& random, Totals& totals) {
    const std::array players = {me, opponent};
    std::array scores = {0, 0};
    for (int turn = 0, placed = 0;; ++turn) {
        ASSERT_LT(turn, 150) << "a match must end";
        const int currentIndex = turn % 2;
        const BotTurnRules rules{.player = players[1 - currentIndex],
                                 .bot = players[currentIndex],
                                 .fill = {.seed = GetFillTraySeed(state.unique_id(), turn), .allowsStealing = true},
                                 .difficulty = difficulties[currentIndex]};
        const auto botTurn = PlayBotTurn(state, rules, placed, random);
        placed = botTurn.letters_placed_size();
        scores[currentIndex] += Recount(botTurn, !difficulties[currentIndex]);
        ASSERT_TRUE(CheckLetters(state));
        if (IsMatchOver(state, players[currentIndex], true)) break;
    }
    EXPECT_TRUE(IsAllSolved(state));
    EXPECT_EQ(BoardGrid(state).CountOpen(), 0);
    EXPECT_EQ(FindPlayer(state, me)->score(), scores[0]);
    EXPECT_EQ(FindPlayer(state, opponent)->score(), scores[1]);
    std::set<Cell> filled;
    for (const auto& letter : state.placed_letters())
        EXPECT_TRUE(filled.insert({letter.tile_row(), letter.tile_col()}).second) << "a cell was filled twice";
    ++totals.matches;
    totals.letters += state.placed_letters_size();
    totals.points += scores[0] + scores[1];
}

const client::Trial plainBots("plain_bots", 1000, 20000, [](int seed, int rounds) {
    Totals totals;
    for (int match = 0; match < rounds && !testing::Test::HasFailure(); ++match) {
        SCOPED_TRACE(match);
        client::Random random(seed + match);
        auto state = MakeRandomBoard(random.Next(3, 8), random.Next(3, 8), random);
        state.set_unique_id(fmt::to_string(seed + match));
        PlayMatch(state, {}, random, totals);
    }
    return totals.Summarise();
});

const client::Trial variedBots("bots_of_any_difficulty", 100, 5000, [](int seed, int rounds) {
    Totals totals;
    for (int match = 0; match < rounds && !testing::Test::HasFailure(); ++match) {
        SCOPED_TRACE(match);
        client::Random random(seed + match);
        auto state = MakeRandomBoard(random.Next(3, 7), random.Next(3, 7), random);
        const auto one = MakeDifficulty(random), other = MakeDifficulty(random);
        PlayMatch(state, {&one, match % 2 == 0 ? &other : nullptr}, random, totals);
    }
    return totals.Summarise();
});

/// Plays matches on the bundled boards.
std::string PlayLevels(const char* difficulty, int seed, int rounds) {
    Totals totals;
    client::TempFolder folder;
    const auto levels = std::make_shared<client::QuibbletLevelTemplateManager>(client::PackedContentFolder(),
                                                                               folder.Path(), client::Random(seed));
    if (!levels->Init().Result()) throw std::runtime_error("there are no levels");
    const auto& levelIds = levels->KnownLevelsByDifficulty[difficulty];
    EXPECT_GE(levelIds.size(), 20);
    for (int match = 0; match < rounds && !testing::Test::HasFailure(); ++match) {
        const auto& id = levelIds[size_t(match) % levelIds.size()].first;
        SCOPED_TRACE(fmt::format("{}, match {}", id, match));
        client::Random random(seed + match);
        auto state = levels->CreateGameWithLevel(id, {me, opponent, difficulty});
        if (!state) throw std::runtime_error("there is no level " + id);
        state->set_unique_id(fmt::to_string(seed + match)); // the id is the seed for drawing letters
        PlayMatch(*state, {}, random, totals);
        EXPECT_EQ(client::FindBoardFault(*state), std::nullopt) << "the opponent's client would reject the board";
    }
    return totals.Summarise();
}
const client::Trial easy("levels_easy", 340, 5000, std::bind_front(&PlayLevels, "Easy"));
const client::Trial medium("levels_medium", 340, 5000, std::bind_front(&PlayLevels, "Medium"));
const client::Trial hard("levels_hard", 340, 5000, std::bind_front(&PlayLevels, "Hard"));

} // namespace
} // namespace game::test
