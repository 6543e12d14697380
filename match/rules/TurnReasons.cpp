#include "match/rules/TurnReasons.h"

namespace game {

namespace {

/// Splits the score by one set of rules. Themed words count twice, but not for every bot, and in some matches letters
/// earn nothing.
std::vector<TurnReason> Count(const QuibbletTurn& turn, int letterPoints, int themedFactor) {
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

int Sum(const std::vector<TurnReason>& reasons) {
    int sum = 0;
    for (const auto& reason : reasons) sum += reason.points;
    return sum;
}

/// Returns whether the entries add up to `total`. Appends an entry for the multiplier wheel if its bonus explains the
/// difference.
bool AddsUp(std::vector<TurnReason>& reasons, int total) {
    const int sum = Sum(reasons), extra = total - sum;
    if (extra == 0) return true;
    if (sum < 1 ||
        std::ranges::none_of(std::array{20, 50, 100}, [&](int percent) { return extra == (sum * percent + 99) / 100; }))
        return false;
    reasons.push_back({.kind = TurnReason::Wheel, .points = extra});
    return true;
}

} // namespace

std::vector<TurnReason> ReasonsOf(const QuibbletTurn& turn) {
    // A turn that was scored by other rules has a single entry.
    std::vector<TurnReason> reasons{{.kind = TurnReason::Letters, .points = turn.total_score()}};
    for (const auto& [letterPoints, themedFactor] :
         {std::pair(0, 1), {0, 2}, {turn.letters_placed_size(), 1}, {turn.letters_placed_size(), 2}})
        if (auto counted = Count(turn, letterPoints, themedFactor); AddsUp(counted, turn.total_score()))
            reasons = std::move(counted);
    return reasons;
}

size_t MergeReason(std::vector<TurnReason>& merged, const TurnReason& reason) {
    const auto same = std::ranges::find_if(merged, [&](const auto& each) {
        return each.kind == reason.kind || (each.kind == TurnReason::Words && reason.kind == TurnReason::Word);
    });
    if (same == merged.end()) {
        merged.push_back(reason);
        return merged.size() - 1;
    }
    const bool isWord = reason.kind == TurnReason::Word;
    auto factors = std::move(same->factors);
    factors.insert(factors.end(), reason.factors.begin(), reason.factors.end());
    *same = {.kind = isWord ? TurnReason::Words : reason.kind,
             .points = same->points + reason.points,
             .factors = std::move(factors),
             .isThemed = same->isThemed && reason.isThemed};
    return size_t(same - merged.begin());
}

} // namespace game
