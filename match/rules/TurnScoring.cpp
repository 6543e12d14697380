#include "match/rules/TurnScoring.h"

#include "levels/LetterBag.h"

namespace game {

namespace {

/// Scores a turn: fills in the correct letters, collects the items of their cells, such as multipliers, finds the
/// completed words, and computes the points.
class TurnScorer {
public:
    TurnScorer(const QuibbletGameState& state, const ScoringRules& rules, ScoredTurn& scored)
        : state(state), rules(rules), scored(scored), grid(state) {}

    void ScoreLetter(int index, const Placement& placement) {
        const auto* cell = grid.Find(placement.cell);
        if (!cell || !cell->IsOpen() || !IsSameLetter(cell->letter, placement.letter)) {
            scored.wrongIndices.push_back(index);
            return;
        }
        scored.correctIndices.push_back(index);
        grid.Fill(placement.cell);
        if (!rules.onlyWords) ++scored.letterPoints;
        auto& letter = *scored.turn.add_letters_placed();
        letter.set_player_id(rules.isBotTurn ? ComputerPlayerId : scored.turn.player_id());
        letter.set_tile_row(placement.cell.row);
        letter.set_tile_col(placement.cell.col);
        CollectItem(placement.cell, *cell);
    }

    void SolveWords() {
        for (int word = 0; word < state.hints_size(); ++word) {
            const auto& hint = state.hints(word);
            if (hint.is_solved() || !grid.IsFilled(word)) continue;
            scored.solvedHintIds.push_back(hint.hint_id());
            if (!rules.wordsEarnPoints) continue;
            const int length = int(grid.CellsOf(word).size());
            wordPoints += hint.is_themed() && rules.themedWordsCountTwice ? 2 * length : length;
            auto& solved = *scored.turn.add_modifiers()->mutable_word_completed();
            solved.set_len_bonus(length);
            solved.set_tile_row(hint.row());
            solved.set_tile_col(hint.col());
            solved.set_word(hint.answer());
            solved.set_is_themed(hint.is_themed());
            if (rules.isBotTurn) solved.set_hint_id(hint.hint_id());
        }
    }

    void ComputeTotal() {
        scored.basePoints = scored.letterPoints + wordPoints;
        int total = scored.basePoints + scored.basePoints * extraFactors + bonusPoints;
        if (scored.letterPoints >= TraySize) {
            scored.isPerfect = true;
            scored.turn.add_modifiers()->mutable_tray_emptied()->set_total_bonus(TrayClearBonus);
            total += TrayClearBonus;
        }
        scored.turn.set_total_score(total);
    }

private:
    /// Collects the item of a cell: its multiplier, or else its bonus, or else its seasonal tile.
    void CollectItem(Cell cell, const BoardCell& boardCell) {
        if (boardCell.multiplier != 0) {
            auto& multiplier = *scored.turn.add_modifiers()->mutable_multiplier();
            multiplier.set_multiplier_amount(boardCell.multiplier);
            multiplier.set_tile_row(cell.row);
            multiplier.set_tile_col(cell.col);
            extraFactors += boardCell.multiplier - 1;
        } else if (boardCell.bonus != 0) {
            auto& bonus = *scored.turn.add_modifiers()->mutable_bonus();
            bonus.set_bonus_amount(boardCell.bonus);
            bonus.set_tile_row(cell.row);
            bonus.set_tile_col(cell.col);
            bonusPoints += boardCell.bonus;
        } else if (boardCell.isSeasonal) {
            ++scored.seasonalTiles;
        }
    }

    const QuibbletGameState& state;
    const ScoringRules& rules;
    ScoredTurn& scored;
    BoardGrid grid;
    int wordPoints = 0;
    int extraFactors = 0;
    int bonusPoints = 0;
};

} // namespace

ScoredTurn ScoreTurn(const QuibbletGameState& state, std::int64_t player, std::span<const Placement> letters,
                     const ScoringRules& rules) {
    ScoredTurn scored;
    scored.turn.set_player_id(player);
    TurnScorer scorer(state, rules, scored);
    for (int i = 0; i < int(letters.size()); ++i) scorer.ScoreLetter(i, letters[i]);
    scorer.SolveWords();
    scorer.ComputeTotal();
    return scored;
}

std::vector<int> ApplyTurn(QuibbletGameState& state, const ScoredTurn& scored, const TrayAfterTurn& tray) {
    const auto& turn = scored.turn;
    state.mutable_placed_letters()->MergeFrom(turn.letters_placed());
    for (auto& hint : *state.mutable_hints())
        if (std::ranges::count(scored.solvedHintIds, hint.hint_id()) > 0) hint.set_is_solved(true);
    *state.add_history() = turn;

    auto& bag = *state.mutable_remaining_letters();
    for (const auto& letter : tray.trashed) bag.Add(std::string(letter));

    std::vector<int> slots;
    auto* player = FindPlayer(state, turn.player_id());
    if (!player) return slots;
    *player->mutable_last_turn() = turn;
    player->set_score(player->score() + turn.total_score());
    AddMissingSlots(*player);
    ClearTray(*player);
    for (const auto& kept : tray.kept) AddLetter(*player, kept.letter(), kept.slot_index());
    for (const auto& letter : tray.returned) {
        auto* slot = FirstEmptyTraySlot(*player);
        slots.push_back(slot ? slot->slot_index() : -1);
        if (slot)
            slot->set_letter(letter);
        else
            bag.Add(std::string(letter));
    }
    return slots;
}

} // namespace game
