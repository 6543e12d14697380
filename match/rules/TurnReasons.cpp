#include "match/rules/TurnReasons.h"

namespace game {

namespace {

/// Lists what earned points in the turn: letters, words, multipliers and bonuses. The turn does not store the points
/// for its letters, nor the factor for themed words. So the caller tries several values for them.
std::vector<TurnReason> SplitScore(const QuibbletTurn& turn, int letterPoints, int themedFactor) {
    std::vector<TurnReason> words, items, reasons;
    int base = letterPoints;
    for (const auto& modifier : turn.modifiers()) {
        if (!modifier.has_word_completed()) continue;
        const auto& word = modifier.word_completed();
        const bool countsTwice = word.is_themed() && themedFactor == 2;
        const int points = word.len_bonus() * (countsTwice ? 2 : 1);
        words.push_back({.kind = TurnReason::Word,
                         .points = points,
                         .word = word.word(),
                         .cell = {word.tile_row(), word.tile_col()},
                         .isThemed = countsTwice});
        base += points;
    }
    for (const auto& modifier : turn.modifiers()) {
        const auto& item = modifier.multiplier();
        if (const int factor = item.multiplier_amount(); factor > 1)
            items.push_back({.kind = TurnReason::Multiplier,
                             .points = base * (factor - 1),
                             .factors = {factor},
                             .cell = {item.tile_row(), item.tile_col()}});
    }
    int perfect = 0;
    for (const auto& modifier : turn.modifiers()) {
        const auto& item = modifier.bonus();
        if (item.bonus_amount() > 0)
            items.push_back(
                {.kind = TurnReason::Bonus, .points = item.bonus_amount(), .cell = {item.tile_row(), item.tile_col()}});
        perfect += modifier.tray_emptied().total_bonus();
    }
    std::ranges::stable_sort(words, {}, [](const TurnReason& reason) { return LettersOf(reason.word).size(); });

    if (letterPoints > 0) reasons.push_back({.kind = TurnReason::Letters, .points = letterPoints});
    reasons.insert(reasons.end(), words.begin(), words.end());
    reasons.insert(reasons.end(), items.begin(), items.end());
    if (perfect > 0) reasons.push_back({.kind = TurnReason::Perfect, .points = perfect});
    return reasons;
}

int SumPoints(const std::vector<TurnReason>& reasons) {
    int sum = 0;
    for (const auto& reason : reasons) sum += reason.points;
    return sum;
}

/// Returns whether the reasons add up to the total. If the multiplier wheel explains the missing points, first appends
/// an entry for the wheel.
bool ReconcileWithTotal(std::vector<TurnReason>& reasons, int total) {
    const int sum = SumPoints(reasons), missingPoints = total - sum;
    if (missingPoints == 0) return true;
    if (sum < 1 ||
        std::ranges::none_of(
            std::array{20, 50, 100}, [&](int percent) { return missingPoints == (sum * percent + 99) / 100; }))
        return false;
    reasons.push_back({.kind = TurnReason::Wheel, .points = missingPoints});
    return true;
}

} // namespace

std::vector<TurnReason> ReasonsOf(const QuibbletTurn& turn) {
    // A single entry for all points. It is returned if no way of splitting the score gives the total.
    std::vector<TurnReason> reasons{{.kind = TurnReason::Letters, .points = turn.total_score()}};
    for (const auto& [letterPoints, themedFactor] :
         {std::pair(0, 1), {0, 2}, {turn.letters_placed_size(), 1}, {turn.letters_placed_size(), 2}})
        if (auto candidate = SplitScore(turn, letterPoints, themedFactor);
            ReconcileWithTotal(candidate, turn.total_score()))
            reasons = std::move(candidate);
    return reasons;
}

size_t MergeReason(std::vector<TurnReason>& merged, const TurnReason& reason) {
    const auto existing = std::ranges::find_if(merged, [&](const auto& entry) {
        return entry.kind == reason.kind || (entry.kind == TurnReason::Words && reason.kind == TurnReason::Word);
    });
    if (existing == merged.end()) {
        merged.push_back(reason);
        return merged.size() - 1;
    }
    const bool isWord = reason.kind == TurnReason::Word;
    auto factors = std::move(existing->factors);
    factors.insert(factors.end(), reason.factors.begin(), reason.factors.end());
    *existing = {.kind = isWord ? TurnReason::Words : reason.kind,
                 .points = existing->points + reason.points,
                 .factors = std::move(factors),
                 .isThemed = existing->isThemed && reason.isThemed};
    return size_t(existing - merged.begin());
}

} // namespace game
