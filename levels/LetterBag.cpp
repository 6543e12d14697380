#include "levels/LetterBag.h"

#include "app/util/Lists.h"
#include "app/util/Unicode.h"
#include "levels/BoardGrid.h"
#include "levels/RudeWords.h"
#include "platform/core/Log.h"

#include <unicode/uchar.h>

namespace game {

namespace {

const platform::Log stateLog("game.QuibbletGameState");
const platform::Log playerLog("game.QuibbletGamePlayer");

bool HasLetter(const QuibbletTraySlot& slot) { return !slot.letter().empty(); }

bool HasLetterOrRecentLetter(const QuibbletGamePlayer& player, const std::string& letter,
                             std::span<const std::string> recentLetters) {
    const auto isLetter = [&](const std::string& other) { return IsSameLetter(letter, other); };
    return std::ranges::any_of(player.tray_contents(), isLetter, &QuibbletTraySlot::letter) ||
           std::ranges::any_of(recentLetters, isLetter);
}

std::string ToLowerLetter(const std::string& letter) {
    auto units = client::ToUtf16(letter);
    for (auto& unit : units) unit = char16_t(u_tolower(unit));
    return client::ToUtf8(units);
}

/// For each letter, the number of open cells that need it. The letters are in lower case.
class OpenLetters {
public:
    explicit OpenLetters(const QuibbletGameState& state) {
        const BoardGrid grid(state);
        for (const Cell cell : grid.OpenCells()) ++CountOf(ToLowerLetter(grid.Find(cell)->letter));
    }
    /// Uses up one open cell that needs this letter. Returns false if none is left.
    bool Claim(const std::string& letter) {
        int& count = CountOf(ToLowerLetter(letter));
        return count > 0 && count--;
    }
    const std::vector<std::pair<std::string, int>>& Unclaimed() const { return counts; }

private:
    int& CountOf(const std::string& letter) {
        auto found = std::ranges::find(counts, letter, &std::pair<std::string, int>::first);
        if (found == counts.end()) found = counts.insert(found, {letter, 0});
        return found->second;
    }

    std::vector<std::pair<std::string, int>> counts;
};

bool RemoveUnneededLetters(QuibbletGamePlayer& player, OpenLetters& openLetters, std::string_view name) {
    bool removedAny = false;
    for (auto& slot : *player.mutable_tray_contents()) {
        if (!HasLetter(slot) || openLetters.Claim(slot.letter())) continue;
        stateLog.Error("{} has the letter {} which has no place on the board", name, slot.letter());
        slot.clear_letter();
        removedAny = true;
    }
    return removedAny;
}

bool HasRudeTray(const QuibbletGamePlayer& player) {
    std::string text;
    for (const auto& slot : player.tray_contents()) text += HasLetter(slot) ? slot.letter() : " ";
    return ContainsRudeWord(text);
}

/// Rearranges the letters just dealt until the tray does not read as a rude word, if that is possible.
void AvoidRudeWords(const QuibbletGamePlayer& player, std::vector<std::string>& dealt,
                    std::span<QuibbletTraySlot* const> emptySlots) {
    constexpr int permutationCount = 120; // permutations of five letters
    for (int i = 0; i < permutationCount && HasRudeTray(player); ++i) {
        std::ranges::next_permutation(dealt);
        for (std::size_t place = 0; place < dealt.size(); ++place) emptySlots[place]->set_letter(dealt[place]);
    }
}

std::string StealLetter(QuibbletGamePlayer& victim, client::Random& random) {
    std::vector<QuibbletTraySlot*> filledSlots;
    for (auto& slot : *victim.mutable_tray_contents())
        if (HasLetter(slot)) filledSlots.push_back(&slot);
    auto& slot = *client::PickRandom(filledSlots, random);
    return std::exchange(*slot.mutable_letter(), {});
}

} // namespace

const QuibbletGamePlayer* FindPlayer(const QuibbletGameState& state, std::int64_t player) {
    const auto found = std::ranges::find(state.players(), player, &QuibbletGamePlayer::player_id);
    return found == state.players().end() ? nullptr : &*found;
}
QuibbletGamePlayer* FindPlayer(QuibbletGameState& state, std::int64_t player) {
    return const_cast<QuibbletGamePlayer*>(FindPlayer(std::as_const(state), player));
}

const QuibbletGamePlayer* FindOpponent(const QuibbletGameState& state, std::int64_t player) {
    const auto found = std::ranges::find_if(state.players(), [&](auto& other) { return other.player_id() != player; });
    return found == state.players().end() ? nullptr : &*found;
}
QuibbletGamePlayer* FindOpponent(QuibbletGameState& state, std::int64_t player) {
    return const_cast<QuibbletGamePlayer*>(FindOpponent(std::as_const(state), player));
}

int CountHeldLetters(const QuibbletGamePlayer& player) {
    return int(std::ranges::count_if(player.tray_contents(), HasLetter));
}

std::vector<std::string> TrayLetters(const QuibbletGamePlayer& player) {
    std::vector<std::string> letters;
    for (const auto& slot : player.tray_contents())
        if (HasLetter(slot)) letters.push_back(slot.letter());
    return letters;
}

void AddMissingSlots(QuibbletGamePlayer& player) {
    while (player.tray_contents_size() < TraySize) {
        const int index = player.tray_contents_size();
        player.add_tray_contents()->set_slot_index(index);
    }
}

QuibbletTraySlot* FirstEmptyTraySlot(QuibbletGamePlayer& player) {
    auto& slots = *player.mutable_tray_contents();
    const auto found = std::ranges::find_if_not(slots, HasLetter);
    return found == slots.end() ? nullptr : &*found;
}

void ClearTray(QuibbletGamePlayer& player) {
    for (auto& slot : *player.mutable_tray_contents()) slot.clear_letter();
}

bool AddLetter(QuibbletGamePlayer& player, std::string_view letter) {
    auto* slot = FirstEmptyTraySlot(player);
    if (slot)
        slot->set_letter(std::string(letter));
    else
        playerLog.Error("Failed to add letter {} - could not find an empty slot", letter);
    return slot;
}

bool AddLetter(QuibbletGamePlayer& player, std::string_view letter, int position) {
    if (position < 0 || position >= player.tray_contents_size()) {
        playerLog.Error("Failed to add letter {} - given tray index was out of range", letter);
        return false;
    }
    auto& slot = *player.mutable_tray_contents(position);
    if (HasLetter(slot)) {
        playerLog.Error("Failed to add letter {} - given tray index already had a letter", letter);
        return false;
    }
    slot.set_letter(std::string(letter));
    return true;
}

bool TakeLetter(QuibbletGameState& state, std::string_view letter) {
    auto& bag = *state.mutable_remaining_letters();
    const auto found = std::ranges::find_if(bag, [&](auto& other) { return IsSameLetter(letter, other); });
    if (found == bag.end()) return false;
    bag.erase(found);
    return true;
}

void ReturnTrayToBag(QuibbletGameState& state, QuibbletGamePlayer& player) {
    for (auto& letter : TrayLetters(player)) state.add_remaining_letters(std::move(letter));
    ClearTray(player);
}

void DealTray(QuibbletGameState& state, QuibbletGamePlayer& player, std::span<const std::string> letters) {
    ReturnTrayToBag(state, player);
    AddMissingSlots(player);
    for (const auto& letter : letters) {
        TakeLetter(state, letter);
        AddLetter(player, letter);
    }
}

int CountAvailableLetters(const QuibbletGameState& state, std::int64_t player, bool allowsStealing) {
    const auto* opponent = FindOpponent(state, player);
    return state.remaining_letters_size() + (allowsStealing && opponent ? CountHeldLetters(*opponent) : 0);
}

std::int32_t GetFillTraySeed(std::string_view matchId, int turnCount) {
    // A hash with two alternating sums. Do not change it: stored matches rely on the result.
    std::uint32_t sums[] = {5381, 5381};
    int sumIndex = 0;
    for (const char16_t unit : client::ToUtf16(matchId)) {
        if (unit == 0) break;
        sums[sumIndex] = sums[sumIndex] * 33 ^ unit;
        sumIndex = 1 - sumIndex;
    }
    const auto hash = std::int32_t(sums[0] + sums[1] * 1566083941u);
    return std::int32_t((std::int64_t(hash) + turnCount) % std::numeric_limits<std::int32_t>::max());
}

std::vector<std::string> FillTray(QuibbletGameState& state, std::int64_t playerId, const TrayFill& fill) {
    auto* player = FindPlayer(state, playerId);
    auto* opponent = FindOpponent(state, playerId);
    std::vector<std::string> dealt;
    if (!player) return dealt;

    AddMissingSlots(*player);
    std::vector<QuibbletTraySlot*> emptySlots;
    for (auto& slot : *player->mutable_tray_contents())
        if (!HasLetter(slot)) emptySlots.push_back(&slot);
    client::Random random(fill.seed);
    const auto deal = [&](std::string letter) {
        AddLetter(*player, letter);
        dealt.push_back(std::move(letter));
    };
    auto& bag = *state.mutable_remaining_letters();
    // Removes empty letters, which the opponent's client may have added.
    bag.erase(std::remove(bag.begin(), bag.end(), ""), bag.end());
    while (CountHeldLetters(*player) < TraySize && !bag.empty()) {
        client::Shuffle(bag, random);
        auto chosen = std::ranges::find_if_not(
            bag, [&](auto& letter) { return HasLetterOrRecentLetter(*player, letter, fill.avoided); });
        if (chosen == bag.end()) chosen = bag.begin();
        std::string letter = *chosen;
        bag.erase(chosen);
        deal(std::move(letter));
    }
    while (fill.allowsStealing && opponent && CountHeldLetters(*player) < TraySize && CountHeldLetters(*opponent) > 0) {
        deal(StealLetter(*opponent, random));
        stateLog.Info("Successfully stole letter {}", dealt.back());
    }
    AvoidRudeWords(*player, dealt, emptySlots);
    return dealt;
}

bool CheckLetters(const QuibbletGameState& state, std::string_view computerMove) {
    struct Count {
        std::string letter;
        int required = 0, placed = 0;
    };
    const BoardGrid grid(state);
    std::vector<Count> counts;
    std::set<Cell> countedCells;
    for (int word = 0; word < state.hints_size(); ++word) {
        for (const Cell position : grid.CellsOf(word)) {
            if (!countedCells.insert(position).second) continue;
            const auto& cell = *grid.Find(position);
            auto count = std::ranges::find(counts, cell.letter, &Count::letter);
            if (count == counts.end()) count = counts.insert(count, {cell.letter});
            ++count->required;
            count->placed += cell.isFilled;
        }
    }

    for (const auto& [letter, required, placed] : counts) {
        int held[2] = {};
        for (int i = 0; i < std::min(2, state.players_size()); ++i)
            held[i] = int(std::ranges::count(state.players(i).tray_contents(), letter, &QuibbletTraySlot::letter));
        const int bag = int(std::ranges::count(state.remaining_letters(), letter));
        const int sum = held[0] + held[1] + placed + bag;
        if (sum == required) continue;
        stateLog.Error("State mismatch detected Letter {} - Level: {}, Sum: {}, Placed:{}, Bag: {}, P1: {}, P2: {} "
                       "Delta: {}",
                       letter, required, sum, placed, bag, held[0], held[1], sum - required);
        if (!computerMove.empty()) stateLog.Error("Bad bot move {}", computerMove);
        return false;
    }
    return true;
}

LetterRepairs ValidateAndFixLetters(QuibbletGameState& state, std::int64_t player) {
    LetterRepairs repairs;
    OpenLetters openLetters(state);
    // If both players hold a letter that only one cell needs, the opponent keeps it, since that tray is checked first.
    repairs.opponentsTray = RemoveUnneededLetters(*FindOpponent(state, player), openLetters, "Opponent");
    repairs.playersTray = RemoveUnneededLetters(*FindPlayer(state, player), openLetters, "Player");

    auto& bag = *state.mutable_remaining_letters();
    for (auto letter = bag.begin(); letter != bag.end();) {
        if (letter->empty() || openLetters.Claim(*letter)) {
            ++letter;
            continue;
        }
        stateLog.Error("RemainingLetters contains {} which has no place on the board", *letter);
        letter = bag.erase(letter);
        repairs.removedFromBag = true;
    }
    for (const auto& [letter, count] : openLetters.Unclaimed()) {
        for (int i = 0; i < count; ++i) {
            stateLog.Error("Dangling letter {}, adding to RemainingLetters", letter);
            bag.Add(std::string(letter));
            repairs.addedToBag = true;
        }
    }
    return repairs;
}

} // namespace game
