#include "match/lifecycle/MatchBoards.h"

#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/BoardGrid.h"
#include "levels/LetterBag.h"
#include "platform/core/Log.h"
#include "protocol/Limits.h"
#include "services/storage/StorageManager.h"
#include "state/Feature.h"

namespace client {

using game::QuibbletGameState;
using platform::Task;

namespace {

const platform::Log boardsLog("client.GameMatchManager");

constexpr platform::Seconds GameStateCacheSeconds(900);
constexpr int maxBoardSide = 40, maxWords = 300, maxTurns = 500, maxScore = 100'000;
constexpr int maxLetters = 20, maxModifiers = 60; // maximum per turn, because each one is animated
constexpr int maxMultiplier = 20, maxBonus = 1000;
constexpr std::size_t maxClueLength = 1000, maxNameLength = 100, maxDifficultyLength = 20; // bytes
/// Maximum size of a board in bytes. Boards are sent as JSON, which may be ten times as long and must not exceed the
/// service's limit.
constexpr std::size_t maxBoardSize = 24 << 10;
static_assert(maxBoardSize * 10 < game::Limits::MaxBoardBytes);

std::string CacheKey(const Match& match) { return match.UniqueId + std::to_string(match.TurnCount); }

/// Whether a tray slot may contain this text: a single letter, or nothing if the slot is empty.
bool IsLetter(const std::string& text) { return text.empty() || game::LettersOf(text).size() == 1; }

bool IsTrayValid(const game::QuibbletGamePlayer& player) {
    std::set<int> slots;
    return player.tray_contents_size() <= game::TraySize &&
           std::ranges::all_of(player.tray_contents(), [&](auto& slot) {
               return slot.slot_index() >= 0 && slot.slot_index() < game::TraySize &&
                      slots.insert(slot.slot_index()).second && IsLetter(slot.letter());
           });
}

bool IsBetween0And(int max, int number) { return number >= 0 && number <= max; }

bool IsModifierValid(const game::QuibbletTurnModifier& modifier) {
    const auto& word = modifier.word_completed();
    return IsBetween0And(maxBoardSide, word.len_bonus()) && word.word().size() <= maxNameLength &&
           IsBetween0And(maxMultiplier, modifier.multiplier().multiplier_amount()) &&
           IsBetween0And(maxBonus, modifier.bonus().bonus_amount()) &&
           IsBetween0And(maxBonus, modifier.tray_emptied().total_bonus());
}

/// Whether the timestamp can be converted to the game's time and back.
bool IsTimestampValid(const google::protobuf::Timestamp& time) {
    return game::ToTimestamp(game::ToTime(time)).seconds() == time.seconds() &&
           IsBetween0And(999'999'999, time.nanos());
}

bool IsTurnValid(const game::QuibbletTurn& turn) {
    return IsBetween0And(maxScore, turn.total_score()) && turn.letters_placed_size() <= maxLetters &&
           turn.modifiers_size() <= maxModifiers && std::ranges::all_of(turn.modifiers(), IsModifierValid) &&
           IsTimestampValid(turn.turn_began_on()) && IsTimestampValid(turn.turn_finished_on());
}

/// Whether the text is valid as the name of a picture. It becomes part of a URL, so it must not contain a path.
bool IsPictureName(const std::string& icon) {
    return icon.size() <= maxNameLength && icon.find_first_of("/\\?#%") == std::string::npos;
}

bool IsWordValid(const game::QuibbletHint& word) {
    return IsBetween0And(maxBoardSide, word.row()) && IsBetween0And(maxBoardSide, word.col()) &&
           word.hint().size() <= maxClueLength && IsPictureName(word.icon());
}

} // namespace

std::optional<std::string> FindBoardFault(const QuibbletGameState& state) {
    const int rows = state.rows(), cols = state.cols();
    if (state.ByteSizeLong() > maxBoardSize) return "the board is too large";
    if (rows < 1 || cols < 1 || rows > maxBoardSide || cols > maxBoardSide) return "the size of the board is invalid";
    if (state.players_size() != 2 || state.players(0).player_id() == state.players(1).player_id())
        return "the board does not have two players";
    if (!std::ranges::all_of(state.players(), IsTrayValid)) return "the contents of a tray are invalid";
    if (state.hints().empty() || state.hints_size() > std::min(rows * cols, maxWords))
        return "the number of words is invalid";
    if (!std::ranges::all_of(state.hints(), IsWordValid)) return "a word has an invalid position, clue or picture";
    if (state.history_size() > maxTurns) return "there are too many turns";
    // Scores are limited, since they are added to the player's statistics.
    const auto isValidScore = [](int points) { return IsBetween0And(maxScore, points); };
    if (!std::ranges::all_of(state.players(), isValidScore, &game::QuibbletGamePlayer::score) ||
        !std::ranges::all_of(state.players(), IsTurnValid, &game::QuibbletGamePlayer::last_turn) ||
        !std::ranges::all_of(state.history(), IsTurnValid))
        return "a score or a turn is invalid";
    // Limits the length of these texts, since both are saved in the player's record.
    if (state.level_id().size() > maxNameLength || state.difficulty().size() > maxDifficultyLength)
        return "the name of the level or difficulty is too long";
    // Limits these factors and bonuses, since they affect the score of the next turn.
    const auto isValidMultiplier = [](int factor) { return IsBetween0And(maxMultiplier, factor); };
    const auto isValidBonus = [](int points) { return IsBetween0And(maxBonus, points); };
    if (!std::ranges::all_of(state.multipliers(), isValidMultiplier,
                             &game::QuibbletTurnModifierMultiplier::multiplier_amount) ||
        !std::ranges::all_of(state.bonuses(), isValidBonus, &game::QuibbletTurnModifierBonus::bonus_amount))
        return "a multiplier or bonus is out of range";
    if (!std::ranges::all_of(state.remaining_letters(), IsLetter)) return "the bag contains invalid letters";

    const game::BoardGrid grid(state);
    std::set<std::pair<game::Cell, bool>> occupied; // cells of the words checked so far; true: the word is vertical
    for (int word = 0; word < state.hints_size(); ++word) {
        const auto letters = game::LettersOf(state.hints(word).answer());
        if (letters.empty() || grid.CellsOf(word).size() != letters.size()) return "a word leaves the board";
        for (const game::Cell cell : grid.CellsOf(word))
            if (!occupied.emplace(cell, state.hints(word).is_vertical()).second)
                return "words in the same direction overlap";
        for (size_t i = 0; i < letters.size(); ++i)
            if (!game::IsSameLetter(grid.Find(grid.CellsOf(word)[i])->letter, letters[i]))
                return "crossing words have different letters";
    }
    const auto isOnBoard = [&](const auto& placed) { return grid.Find({placed.tile_row(), placed.tile_col()}); };
    bool isInside =
        std::ranges::all_of(state.placed_letters(), isOnBoard) && std::ranges::all_of(state.multipliers(), isOnBoard) &&
        std::ranges::all_of(state.bonuses(), isOnBoard) && std::ranges::all_of(state.seasonal_tiles(), isOnBoard);
    for (const auto& turn : state.history())
        isInside = isInside && std::ranges::all_of(turn.letters_placed(), isOnBoard);
    return isInside ? std::nullopt : std::optional("a letter or item is outside the board");
}

void ReconcileMatchData(const Match& match, QuibbletGameState& state) {
    if (match.IsPractice || match.Players.size() < 2 || match.Status == MatchStatus_Init ||
        int(match.Players.size()) != state.players_size())
        return;
    std::vector<std::int64_t> missingPlayers;
    for (const std::int64_t player : match.Players)
        if (!game::FindPlayer(state, player)) missingPlayers.push_back(player);
    if (missingPlayers.size() == match.Players.size())
        boardsLog.Error("Couldn't find _any_ players - this should never happen basically");
    for (auto& player : *state.mutable_players()) {
        if (Contains(match.Players, player.player_id()) || missingPlayers.empty()) continue;
        boardsLog.Info("Remapping {} to {}", player.player_id(), missingPlayers.front());
        player.set_player_id(missingPlayers.front());
        missingPlayers.erase(missingPlayers.begin());
    }
}

bool MatchBoards::ShouldStoreStateOnMatches() { return Feature::IsUnlocked(KnownETs::InlineMatchState); }

const QuibbletGameState* MatchBoards::GetCachedGameState(const Match& match) const {
    if (match.Board) return match.Board->State();
    const auto found = cachedGameState.find(CacheKey(match));
    const bool isFresh = found != cachedGameState.end() &&
                         platform::MainLoop::Get().RealTime() - found->second.CachedOn < GameStateCacheSeconds;
    return isFresh ? &found->second.GameState : nullptr;
}

void MatchBoards::CacheGameState(const Match& match, QuibbletGameState state) {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    std::erase_if(cachedGameState,
                  [&](const auto& entry) { return now - entry.second.CachedOn >= GameStateCacheSeconds; });
    cachedGameState[CacheKey(match)] = {std::move(state), now};
}

Task<MatchBoards::State> MatchBoards::FetchMatchState(Match match, bool skipCache) {
    const QuibbletGameState* cached = match.Board || !skipCache ? GetCachedGameState(match) : nullptr;
    State state = cached ? State(*cached) : std::nullopt;
    bool isUnavailable = !state && match.Board; // the match contains a board that cannot be parsed
    if (!state && !match.Board && match.ReadStorageURL) {
        const HttpResponse response = co_await ServiceLocator::Requests->Execute(*match.ReadStorageURL);
        QuibbletGameState downloaded;
        // Prefers a newer board that this device has stored during the request.
        if (const QuibbletGameState* newerState = skipCache ? nullptr : GetCachedGameState(match))
            state = *newerState;
        else if (response.Success && downloaded.ParseFromString(response.Bytes))
            state = std::move(downloaded);
        else
            boardsLog.Error("Failed to fetch the board of {} - {}", match.UniqueId, response.StatusCode);
        isUnavailable = !state && match.Status != MatchStatus_Init && // a new match has no board yet
                        (response.Success || response.StatusCode == 403 || response.StatusCode == 404);
    }
    if (isUnavailable) unusableBoards.insert(CacheKey(match));
    if (!state) co_return std::nullopt;
    ReconcileMatchData(match, *state);
    state->set_difficulty(match.Difficulty);
    if (const auto fault = FindBoardFault(*state)) {
        boardsLog.Error("The board of {} cannot be played: {}", match.UniqueId, *fault);
        unusableBoards.insert(CacheKey(match));
        co_return std::nullopt;
    }
    if (!match.Board) CacheGameState(match, *state);
    co_return state;
}

bool MatchBoards::IsBoardUnusable(const Match& match) const { return unusableBoards.contains(CacheKey(match)); }

Task<bool> MatchBoards::StoreMatchData(Match& match, const QuibbletGameState& state) {
    if (match.StoreGameStateOnMatch)
        match.Board = std::make_shared<StoredBoard>(state);
    else
        CacheGameState(match, state);
    return Upload(match, state.SerializeAsString());
}

Task<bool> MatchBoards::Upload(Match match, std::string bytes) {
    if (match.StoreGameStateOnMatch) co_return true; // the board is sent with the next request for the match
    if (!match.WriteStorageURL || !co_await ServiceLocator::StorageManager->ValidateSession()) {
        boardsLog.Error("Not storing match data, session had become invalid");
        co_return false;
    }
    const HttpResponse response =
        co_await ServiceLocator::StorageManager->Write(*match.WriteStorageURL, std::move(bytes));
    if (!response.Success) boardsLog.Error("Failed to store the board of {} - {}", match.UniqueId, response.StatusCode);
    co_return response.Success;
}

} // namespace client
