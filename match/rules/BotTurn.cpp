#include "match/rules/BotTurn.h"

#include "match/rules/PlainBot.h"
#include "match/rules/TurnTexts.h"

namespace game {

namespace {

void Remove(std::vector<std::string>& letters, std::string_view letter) {
    const auto found = std::ranges::find_if(letters, [&](auto& other) { return IsSameLetter(other, letter); });
    if (found != letters.end()) letters.erase(found);
}

/// Scores the letters and writes the turn. Letters that were neither placed nor trashed stay in the bot's tray.
QuibbletTurn Play(QuibbletGameState& state, const BotTurnRules& rules, const BotMove& move) {
    const ScoringRules scoring{.onlyWords = rules.onlyWords,
                               .themedCountTwice = !rules.difficulty,
                               .wordsScore = rules.wordsScore,
                               .isBotTurn = true};
    auto scored = ScoreTurn(state, rules.bot, move.letters, scoring);
    *scored.turn.mutable_turn_finished_on() = ToTimestamp(rules.finishedOn);
    scored.turn.set_description(GenerateMoveDescription(scored.turn, rules.player));

    TrayAfterTurn tray;
    if (const auto* bot = FindPlayer(state, rules.bot)) tray.returned = TrayLetters(*bot);
    for (const int index : scored.right) Remove(tray.returned, move.letters[index].letter);
    for (const auto& letter : move.trashed) Remove(tray.returned, letter);
    tray.trashed = move.trashed;
    ApplyTurn(state, scored, tray);
    return scored.turn;
}

QuibbletTurn PlayDifficultyTurn(QuibbletGameState& state, const BotTurnRules& rules, client::Random& random) {
    const BotRules botRules{.onlyWords = rules.onlyWords, .pacesByBoard = rules.pacesByBoard};
    const auto move = ChooseDifficultyMove(state, rules.bot, *rules.difficulty, botRules, random).value_or(BotMove());
    auto* bot = FindPlayer(state, rules.bot);
    if (!move.newTray.empty()) DealTray(state, *bot, move.newTray);
    auto turn = Play(state, rules, move);

    // Leaves the last letters of the match to the player.
    const auto* player = FindOpponent(state, rules.bot);
    if (bot && player && state.remaining_letters_size() + CountHeldLetters(*player) < TraySize)
        ReturnTrayToBag(state, *bot);
    CheckLetters(state, Describe(move));
    return turn;
}

} // namespace

QuibbletTurn PlayBotTurn(QuibbletGameState& state, const BotTurnRules& rules, int lettersPlayerPlaced,
                         client::Random& random) {
    FillTray(state, rules.bot, rules.fill);
    if (rules.difficulty) return PlayDifficultyTurn(state, rules, random);
    const int tries = CountPlainBotTries(state, rules.bot, lettersPlayerPlaced, random);
    return Play(state, rules, {.letters = ChoosePlainBotMove(state, rules.bot, tries, random)});
}

QuibbletTurn PlayOpeningTurn(QuibbletGameState& state, const BotTurnRules& rules, client::Random& random) {
    FillTray(state, rules.bot, rules.fill);
    const int tries = CountOpeningTries(random);
    auto turn = Play(state, rules, {.letters = ChoosePlainBotMove(state, rules.bot, tries, random)});
    state.set_current_player_move(rules.player);
    return turn;
}

QuibbletTurn PlayScriptedTurn(QuibbletGameState& state, const BotTurnRules& rules, std::span<const Cell> cells) {
    if (auto* bot = FindPlayer(state, rules.bot)) ReturnTrayToBag(state, *bot);
    const BoardGrid grid(state);
    BotMove move;
    for (const Cell cell : cells) {
        const auto* found = grid.Find(cell);
        if (!found || !found->IsOpen()) continue;
        move.letters.push_back({found->letter, cell});
        TakeLetter(state, found->letter);
    }
    return Play(state, rules, move);
}

} // namespace game
