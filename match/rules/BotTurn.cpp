#include "match/rules/BotTurn.h"

#include "match/rules/PlainBot.h"
#include "match/rules/TurnTexts.h"

namespace game {

namespace {

void Remove(std::vector<std::string>& letters, std::string_view letter) {
    const auto found = std::ranges::find_if(letters, [&](auto& other) { return IsSameLetter(other, letter); });
    if (found != letters.end()) letters.erase(found);
}

/// Scores the letters and adds the turn to the match. Letters that were neither placed nor trashed stay in the bot's
/// tray.
QuibbletTurn PlayMove(QuibbletGameState& state, const BotTurnRules& rules, const BotMove& move) {
    const ScoringRules scoring{.onlyWords = rules.onlyWords,
                               .themedWordsCountTwice = !rules.difficulty,
                               .wordsEarnPoints = rules.wordsEarnPoints,
                               .isBotTurn = true};
    auto scored = ScoreTurn(state, rules.bot, move.letters, scoring);
    *scored.turn.mutable_turn_finished_on() = ToTimestamp(rules.finishedOn);
    scored.turn.set_description(GenerateMoveDescription(scored.turn, rules.player));

    TrayAfterTurn tray;
    if (const auto* bot = FindPlayer(state, rules.bot)) tray.returned = TrayLetters(*bot);
    for (const int index : scored.correctIndices) Remove(tray.returned, move.letters[index].letter);
    for (const auto& letter : move.trashed) Remove(tray.returned, letter);
    tray.trashed = move.trashed;
    ApplyTurn(state, scored, tray);
    return scored.turn;
}

QuibbletTurn PlayDifficultyTurn(QuibbletGameState& state, const BotTurnRules& rules, client::Random& random) {
    const BotRules botRules{.onlyWords = rules.onlyWords, .slowsDownAsBoardFills = rules.slowsDownAsBoardFills};
    const auto move = ChooseDifficultyMove(state, rules.bot, *rules.difficulty, botRules, random).value_or(BotMove());
    auto* bot = FindPlayer(state, rules.bot);
    if (!move.newTray.empty()) DealTray(state, *bot, move.newTray);
    auto turn = PlayMove(state, rules, move);

    // If the bag is almost empty, the bot returns its letters, so that the player gets the last letters of the match.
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
    const int letterTries = CountPlainBotTries(state, rules.bot, lettersPlayerPlaced, random);
    return PlayMove(state, rules, {.letters = ChoosePlainBotMove(state, rules.bot, letterTries, random)});
}

QuibbletTurn PlayOpeningTurn(QuibbletGameState& state, const BotTurnRules& rules, client::Random& random) {
    FillTray(state, rules.bot, rules.fill);
    const int letterTries = CountOpeningTries(random);
    auto turn = PlayMove(state, rules, {.letters = ChoosePlainBotMove(state, rules.bot, letterTries, random)});
    state.set_current_player_move(rules.player);
    return turn;
}

QuibbletTurn PlayScriptedTurn(QuibbletGameState& state, const BotTurnRules& rules, std::span<const Cell> cells) {
    if (auto* bot = FindPlayer(state, rules.bot)) ReturnTrayToBag(state, *bot);
    const BoardGrid grid(state);
    BotMove move;
    for (const Cell cell : cells) {
        const auto* boardCell = grid.Find(cell);
        if (!boardCell || !boardCell->IsOpen()) continue;
        move.letters.push_back({boardCell->letter, cell});
        TakeLetter(state, boardCell->letter);
    }
    return PlayMove(state, rules, move);
}

} // namespace game
