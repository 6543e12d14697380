// Measures how close matches between humans and the service's bots are. The humans are simulated.
#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "content/TestTemplates.h"
#include "levels/Prefill.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/bots/BotCommands.h"
#include "match/records/CompletedMatches.h"
#include "match/records/MatchRecords.h"
#include "match/rules/BotMoveList.h"
#include "match/rules/BotTurn.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TestBoard.h"
#include "platform/core/TestDate.h"
#include "services/social/matches/Match.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"

#include <gtest/gtest.h>

namespace game::test {

namespace {

struct SimulatedPerson {
    const char* name;
    double correctShare; ///< share of the letters that are placed correctly
    int consideredMoves; ///< number of moves considered, of which the best is chosen
};
/// `decent` is calibrated to win its first matches by the same margin as real players did.
constexpr SimulatedPerson decent{"decent", 0.9, 10}, weak{"weak", 0.6, 10};

struct Score {
    int mine, theirs;
    double Points() const { return mine > theirs ? 1 : mine == theirs ? 0.5 : 0; }
};

/// Plays all matches of one simulated person, beginning after the lessons.
class SimulatedPlayer {
public:
    SimulatedPlayer(client::QuibbletLevelTemplateManager& levels, const SimulatedPerson& person, int seed)
        : levels(levels), person(person), random(seed) {
        AddBotCommands(commands);
        AddMatchRecordCommands(commands);
        AddCompletedMatchCommands(commands);
        InitializeExperiments(player, "{}");
        player.experiments->ReceiveTarnwickConfig({{"ftue_easy_bots", "1"}});
        player.record.set_my_elo(DefaultMatchmakingScoreValue);
        SetCounter(player, Counter_MatchesStarted, 3);
    }

    Score PlayMatch(const std::string& size) {
        client::Match match;
        match.UniqueId = fmt::to_string(random.Next(1'000'000'000));
        match.Difficulty = size;
        match.IsBotMatch = true;
        if (const int botDifficulty = ChooseBotByRating(player))
            Run(CreateSetBotMatchDifficultyCommand(match.UniqueId, botDifficulty));
        Run(CreateLogMatchStartedCommand(
            {.id = match.UniqueId, .difficulty = size, .opponentId = opponent, .isBot = true, .isPvp = true}));
        const Score score = PlayBoard(match);
        RecordResult(match, score);
        return score;
    }

private:
    void Run(PlayerCommand command) {
        CommandStamps().Stamp(command, platform::TestNoon);
        RunCommand(commands, player, command);
    }

    Score PlayBoard(const client::Match& match) {
        const bool isNew = CountStartedMatches(player) <= Newcomer::MatchesOnPrefilledBoards;
        const BoardSetup setup{.player = me, .opponent = opponent, .difficulty = match.Difficulty};
        auto board =
            isNew && match.Difficulty == "Easy" ? levels.CreateTutorialGame(setup, {}) : levels.CreateGame(setup, {});
        QuibbletGameState& state = board.value();
        if (isNew) PartiallyFillFtueGame(state, player, random);
        const int difficulty = FindBotDifficulty(player, match);
        BotTurnRules rules{.player = me,
                           .bot = opponent,
                           .difficulty =
                               difficulty ? FindComponent<BotDifficultyComponent>(player, difficulty) : nullptr};
        for (std::int64_t currentPlayer = me;; currentPlayer = currentPlayer == me ? opponent : me) {
            rules.fill = {.seed = GetFillTraySeed(match.UniqueId, state.history_size() + 1), .allowsStealing = true};
            if (currentPlayer == me)
                TakeTurn(state, rules.fill);
            else
                PlayBotTurn(state, rules, state.history().rbegin()->letters_placed_size(), random);
            if (IsMatchOver(state, currentPlayer, true)) break;
        }
        return {FindPlayer(state, me)->score(), FindPlayer(state, opponent)->score()};
    }

    void TakeTurn(QuibbletGameState& state, const TrayFill& fill) {
        FillTray(state, me, fill);
        std::vector<std::string> knownLetters, unknownLetters;
        for (const auto& letter : TrayLetters(*FindPlayer(state, me)))
            (random.NextDouble() < person.correctShare ? knownLetters : unknownLetters).push_back(letter);
        const BotBoard board(state, false);
        auto moves = ListMoves(board, knownLetters);
        std::erase_if(moves, [&](auto& move) { return move.size < int(knownLetters.size()); });
        PossibleMove best;
        for (int attempt = 0; attempt < person.consideredMoves && !moves.empty(); ++attempt) {
            const PossibleMove& move = client::PickRandom(moves, random);
            if (move.points > best.points) best = move;
        }
        std::vector<Placement> letters;
        for (const int cell : best.Cells()) letters.push_back({board.cells[cell].letter, board.cells[cell].cell});
        ApplyTurn(state, ScoreTurn(state, me, letters), {.returned = unknownLetters});
    }

    /// Records the result of the match, and updates the player's rating as the service does. Bots keep the initial
    /// rating.
    void RecordResult(const client::Match& match, const Score& score) {
        LogMatchCompletedCommand completed;
        completed.set_match_id(match.UniqueId);
        completed.set_did_win(score.mine > score.theirs);
        completed.set_did_draw(score.mine == score.theirs);
        completed.set_difficulty(match.Difficulty);
        completed.set_opponent_id(opponent);
        Run(CreateLogMatchCompletedCommand(std::move(completed)));
        const std::int64_t rating = player.record.my_elo();
        const double expected = 1 / (1 + std::pow(10, double(DefaultMatchmakingScoreValue - rating) / 400));
        Run(CreateSyncELOCommand(rating + std::lround(32 * (score.Points() - expected))));
    }

    client::QuibbletLevelTemplateManager& levels;
    SimulatedPerson person;
    client::Random random;
    LivePlayer player{client::PackedTemplates()};
    CommandTable commands;
};

const client::Trial rivals("rivals", 8, 200, [](int seed, int people) {
    client::TempFolder folder;
    const auto levels = std::make_shared<client::QuibbletLevelTemplateManager>(client::PackedContentFolder(),
                                                                               folder.Path(), client::Random(seed));
    if (!levels->Init().Result()) throw std::runtime_error("there are no levels");
    std::string report;
    for (const SimulatedPerson& person : {decent, weak})
        for (const char* size : {"Easy", "Medium"}) {
            struct Sum {
                double won = 0;
                int mine = 0, theirs = 0;
            };
            std::array<Sum, 15> sums;
            for (int i = 0; i < people; ++i) {
                SimulatedPlayer simulatedPlayer(*levels, person, seed + i);
                for (Sum& sum : sums) {
                    const Score score = simulatedPlayer.PlayMatch(size);
                    sum.won += score.Points() / people;
                    sum.mine += score.mine;
                    sum.theirs += score.theirs;
                }
            }
            report += fmt::format("{}, {}:", person.name, size);
            double laterWins = 0;
            for (size_t i = 0; i < sums.size(); ++i) {
                report +=
                    fmt::format(" {}:{} {:.0f} %,", sums[i].mine / people, sums[i].theirs / people, 100 * sums[i].won);
                if (i > 0) laterWins += sums[i].won / double(sums.size() - 1);
            }
            report += fmt::format(" later {:.0f} %\n", 100 * laterWins);
            if (people < 8) continue; // too few people for a reliable average
            EXPECT_GT(sums[0].won, 0.8) << "the first match is easy to win";
            EXPECT_GT(laterWins, person.correctShare > 0.8 ? 0.5 : 0.35) << person.name;
            EXPECT_LT(laterWins, person.correctShare > 0.8 ? 0.85 : 0.65) << person.name;
        }
    return report;
});

} // namespace
} // namespace game::test
