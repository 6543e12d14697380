#include "match/rules/SavedTurnCheck.h"

#include "levels/BoardGrid.h"
#include "levels/LetterBag.h"

namespace game {

namespace {

/// Counts letters, and keeps them in the order in which they first occur.
class LetterCounts {
public:
    void Add(const std::string& letter) {
        if (letter.empty()) return;
        auto found = std::ranges::find(counts, letter, &Count::first);
        if (found == counts.end()) found = counts.insert(found, {letter, 0});
        ++found->second;
    }
    int Of(const std::string& letter) const {
        const auto found = std::ranges::find(counts, letter, &Count::first);
        return found == counts.end() ? 0 : found->second;
    }
    size_t Distinct() const { return counts.size(); }
    auto begin() const { return counts.begin(); }
    auto end() const { return counts.end(); }

private:
    using Count = std::pair<std::string, int>;
    std::vector<Count> counts;
};

LetterCounts CountTray(const QuibbletGamePlayer* player) {
    LetterCounts counts;
    if (player)
        for (const auto& letter : TrayLetters(*player)) counts.Add(letter);
    return counts;
}

std::optional<std::string> FindTrayFault(const LetterCounts& savedLetters, const LetterCounts& tray) {
    const auto fault = [](std::string_view difference) {
        return fmt::format("Local state mismatch detected, local state {}, resetting", difference);
    };
    if (savedLetters.Distinct() < tray.Distinct()) return fault("has fewer number of distinct letters");
    for (const auto& [letter, count] : tray) {
        if (savedLetters.Of(letter) == 0) return fault("doesn't have a count for letter " + letter);
        if (savedLetters.Of(letter) < count) return fault("has a lower count for letter " + letter);
    }
    return {};
}

/// Checks each letter that the open cells of the board need: the saved turn, the opponent's tray and the bag together
/// must contain the needed number. Returns an error text if a number differs.
std::optional<std::string> FindCountFault(const LetterCounts& savedLetters, const QuibbletGameState& state,
                                          std::int64_t player) {
    const auto opponent = CountTray(FindOpponent(state, player));
    LetterCounts bag, openLetters;
    for (const auto& letter : state.remaining_letters()) bag.Add(letter);
    const BoardGrid grid(state);
    for (const Cell cell : grid.OpenCells()) openLetters.Add(grid.Find(cell)->letter);

    for (const auto& [letter, count] : openLetters) {
        const int mine = savedLetters.Of(letter), theirs = opponent.Of(letter), inBag = bag.Of(letter);
        if (count == mine + theirs + inBag) continue;
        return fmt::format(
            "Local state mismatch detected, player, opponent, and bag combined have a different number of "
            "tiles than are open on board for letter: {}, resetting. myPlayerCount: {} oppPlayerCount: {} "
            "bag count: {} unplayed on board count: {}",
            letter, mine, theirs, inBag, count);
    }
    return {};
}

} // namespace

std::optional<std::string> FindSavedTurnFault(const SavedTurnFacts& saved, const QuibbletGameState& state,
                                              std::int64_t player, std::string_view matchId, int turnCount) {
    if (saved.matchId != matchId)
        return fmt::format("Local state mismatch detected, _state.MatchId: {} doesn't match "
                           "localState.MatchId: {}, resetting",
                           matchId, saved.matchId);
    if (saved.turnNumber != turnCount)
        return fmt::format("Local state mismatch detected, _match.TurnCount: {} doesn't match "
                           "localState.TurnNumber: {}, resetting",
                           turnCount, saved.turnNumber);
    if (saved.letters.size() > TraySize)
        return fmt::format("Local state mismatch detected, local letters count: {} is greater than the "
                           "total tray size: {}, resetting",
                           saved.letters.size(), TraySize);
    LetterCounts letters;
    for (const auto& letter : saved.letters) {
        if (letter.isInTray && letter.trayIndex < 0) return "Local letter that is in tray has a negative tray index";
        letters.Add(letter.letter);
    }
    if (auto fault = FindTrayFault(letters, CountTray(FindPlayer(state, player)))) return fault;
    return FindCountFault(letters, state, player);
}

std::vector<std::string> DescribeLetterMismatches(const SavedTurnFacts& saved,
                                                  std::span<const std::string> shownLetters,
                                                  const QuibbletGameState& state, std::string_view matchDescription) {
    LetterCounts savedCounts, shownCounts, openCounts, filledCounts;
    for (const auto& letter : saved.letters) savedCounts.Add(letter.letter);
    for (const auto& letter : shownLetters) shownCounts.Add(letter);
    const BoardGrid grid(state);
    for (const Cell cell : grid.OpenCells()) openCounts.Add(grid.Find(cell)->letter);
    for (const auto& placed : state.placed_letters())
        if (const auto* cell = grid.Find({placed.tile_row(), placed.tile_col()})) filledCounts.Add(cell->letter);

    std::vector<std::string> lines;
    for (const auto& [letter, count] : savedCounts) {
        if (count != shownCounts.Of(letter))
            lines.push_back(fmt::format("local activer letter mismatch - local has {} {} active has {} active "
                                        "totalUnplayed={} {}",
                                        count, letter, shownCounts.Of(letter), grid.CountOpen(), matchDescription));
        if (openCounts.Of(letter) < count)
            lines.push_back(fmt::format("letter mismatch - player has {} {} board has {} played: {} unplayed "
                                        "totalUnplayed={} {}",
                                        count, letter, openCounts.Of(letter), filledCounts.Of(letter), grid.CountOpen(),
                                        matchDescription));
    }
    return lines;
}

} // namespace game
