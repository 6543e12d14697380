#include "modes/solo/rules/SoloLetters.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/SoloLevels.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/rules/SoloTime.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"

namespace game {

namespace {

const platform::Log lettersLog("client.SoloGameEnterLetterCommand");

/// Checks whether a letter can be entered in the cell. Returns nullopt if so, otherwise the result with which the
/// command ends.
std::optional<PlayerCommandResult> FindEarlyResult(const CommandScope& scope, const SoloBoard* board, SoloBoardId id,
                                                   int cellId) {
    const auto refusal = [](std::string why) { return std::optional(ErrorResult(std::move(why))); };
    const Player& record = scope.player.record;
    if (!board) {
        // The board of a quest level is removed when the level ends. A letter that arrives later is not an error.
        if (id.type == SoloBoard::ProgressionQuest) return OkResult();
        if (id.type == SoloBoard::SoloJourney) return refusal("null solo journey game state");
        if (!record.has_solo_game_state()) return refusal("null solo game state");
        return refusal(fmt::format("no solo game state for day index {}", id.day));
    }
    if (board->is_complete()) return refusal(fmt::format("cannot enter letter for completed game day id {}", id.day));
    if (!SoloStarLimits(scope.player, board->difficulty()))
        return refusal("failed to get star tuning for difficulty " + board->difficulty());
    const auto cell = board->cell_states().find(cellId);
    if (cell == board->cell_states().end())
        return refusal(
            fmt::format("invalid cell id {} for day id {} has {} cells", cellId, id.day, board->cell_states_size()));
    if (cell->second.is_hint_cell())
        return refusal(fmt::format("cannot enter letter for Hint cell id {} for day id {}", cellId, id.day));
    return std::nullopt;
}

/// Enters `letter` into the cell or, with `isReveal`, reveals the cell's correct letter. Returns whether the cell has
/// changed.
bool ChangeCell(SoloBoard& board, SoloCell& cell, const std::string& letter, bool isReveal) {
    if (cell.islocked() || (!isReveal && cell.entered_letter() == letter)) return false;
    const auto& newLetter = isReveal ? cell.correct_letter() : letter;
    board.set_cells_filled(board.cells_filled() + int(!newLetter.empty()) - int(!cell.entered_letter().empty()));
    if (isReveal) {
        cell.set_islocked(true);
        cell.set_isrevealed(true);
    } else {
        board.set_hint_solved_feedback_cooldown_letters_entered(board.hint_solved_feedback_cooldown_letters_entered() -
                                                                1);
    }
    cell.set_entered_letter(newLetter);
    return true;
}

const SoloGameHintSolvedFeedbackTuning* FeedbackTuning(const LivePlayer& player, const std::string& difficulty,
                                                       Time now) {
    constexpr int etid = KnownETs::FeatureSoloHintSolvedFeedback;
    const auto* feature = FindComponent<FeatureComponent>(player, etid);
    if (feature && !CheckUnlock(RequirementsOf(*feature), player, now)) return nullptr;
    const auto* feedback = FindComponent<SoloGameHintSolvedFeedbackComponent>(player, etid);
    if (!feedback) return nullptr;
    const auto list = feedback->tuning_per_difficulty().find(difficulty);
    if (list == feedback->tuning_per_difficulty().end() || list->second.tunings().empty()) return nullptr;
    const auto& tunings = list->second.tunings();
    const auto meetsRequirements = [&](const auto& tuning) {
        return bool(CheckRequirements(tuning.requirements(), player, now));
    };
    const auto found = std::ranges::find_if(tunings, meetsRequirements);
    return found == tunings.end() ? &*tunings.rbegin() : &*found;
}

/// Chooses letters that the player gets as a bonus for solving a clue, and records the bonus in `board`. Returns the
/// cells of the letters; usually none.
std::vector<int> CheckHintSolvedFeedback(LivePlayer& player, SoloBoard& board, Time now, int solvedHintLength) {
    const auto* tuning = FeedbackTuning(player, board.difficulty(), now);
    if (!tuning || solvedHintLength < tuning->solved_hint_min_length()) return {};
    if (board.cells_filled() < tuning->min_letters_entered()) return {};
    if (board.hint_solved_feedback_num_times() >= tuning->max_times_per_game()) return {};
    if (board.hint_solved_feedback_cooldown_letters_entered() > 0) return {};
    const std::chrono::seconds cooldown(tuning->cooldown_seconds());
    if (board.has_hint_solved_feedback_last_time() && now - ToTime(board.hint_solved_feedback_last_time()) < cooldown)
        return {};

    std::vector<int> emptyCells;
    for (int i = 0; i < board.cell_states_size(); ++i)
        if (const auto& cell = CellAt(board, i); IsLetterCell(cell) && cell.entered_letter().empty())
            emptyCells.push_back(i);
    if (int(emptyCells.size()) < tuning->min_letters_remaining()) return {};
    auto& random = player.Get<RandomManager>();
    client::Shuffle(emptyCells, [&](int n) { return random.RollExclusive("SoloLetters", 0, n); });
    const auto& range = tuning->num_letters_reveal_range();
    const int count = random.RollInclusive(range.min(), range.max());
    if (count <= 0) return {};
    if (int(emptyCells.size()) > count) emptyCells.erase(emptyCells.begin(), emptyCells.end() - count);

    *board.mutable_hint_solved_feedback_last_time() = ToTimestamp(now);
    board.set_hint_solved_feedback_cooldown_letters_entered(tuning->cooldown_letters_entered());
    board.set_hint_solved_feedback_num_times(board.hint_solved_feedback_num_times() + 1);
    return emptyCells;
}

void CompleteJourneyLevel(LivePlayer& player, int stars) {
    auto& journey = *player.record.mutable_solo_journey_state();
    journey.set_progress(journey.progress() + 1);
    journey.add_completed_level_stars(stars);
    journey.clear_game_state();
    player.Raise(SoloJourneyStateUpdateModelEvent());
}

void CountDailyBoard(SoloGameState& solo, const std::string& difficulty) {
    ++(*solo.mutable_solo_matches_completed_by_difficulty())[difficulty];
    solo.set_total_solo_matches_completed(solo.total_solo_matches_completed() + 1);
}

/// Rates a solved board, records the result and returns the number of new stars. Do not use `board` afterwards, since
/// the boards of journeys and quests are deleted.
int CompleteBoard(CommandScope& scope, SoloBoardId id, SoloBoard& board) {
    LivePlayer& player = scope.player;
    EndGameTimer(board, scope.now);
    const int newStars = RateSoloBoard(board, *SoloStarLimits(player, board.difficulty()));
    if (id.type != SoloBoard::Normal) player.Get<FinishedSoloBoard>().board = board;
    switch (id.type) {
    case SoloBoard::SoloJourney: CompleteJourneyLevel(player, newStars); break;
    case SoloBoard::ProgressionQuest: FeatureHooks::WinQuestLevel(player); break;
    default:
        CountDailyBoard(*player.record.mutable_solo_game_state(), board.difficulty());
        CountForMonth(player, board, scope.now);
    }
    return newStars;
}

/// Reveals bonus letters for a solved clue. If they complete a journey or quest level, `board` no longer exists
/// afterwards.
void RevealBonusLetters(CommandScope& scope, SoloBoardId id, SoloBoard& board, const QuibbletHint& hint,
                        SoloGameEnterLetterCommandResult& result) {
    const int hintId = hint.hint_id();
    const auto bonusCells =
        CheckHintSolvedFeedback(scope.player, board, scope.now, int(LettersOf(hint.answer()).size()));
    if (bonusCells.empty()) return;
    for (const int cell : CellsOf(board, hint)) (*board.mutable_cell_states())[cell].set_islocked(true);
    result.mutable_hint_solved_feedback_revealed_cell_ids()->Add(bonusCells.begin(), bonusCells.end());
    result.set_hint_solved_feedback_hint_id(hintId);
    for (const auto& revealed : DoRevealCells(scope, id, bonusCells)) {
        result.mutable_hint_solved_ids()->MergeFrom(revealed.hint_solved_ids());
        if (!revealed.game_complete()) continue;
        lettersLog.Error("shouldn't be possible to complete level from solved hint feedback reveals");
        result.set_game_complete(true);
        result.set_new_stars(revealed.new_stars());
    }
}

} // namespace

bool IsHintSolved(const SoloBoard& board, const QuibbletHint& hint) {
    return std::ranges::all_of(CellsOf(board, hint), [&](int index) {
        const auto& cell = CellAt(board, index);
        return cell.entered_letter() == cell.correct_letter();
    });
}

bool CheckHintState(SoloBoard& board, const SoloCell& cell, int hintId) {
    if (hintId < 0 || hintId >= board.hints_size()) return false;
    auto& hint = *board.mutable_hints(hintId);
    const bool wasSolved = hint.is_solved();
    const bool isRight = cell.entered_letter() == cell.correct_letter();
    hint.set_is_solved(isRight && (wasSolved || IsHintSolved(board, hint)));
    return hint.is_solved() && !wasSolved;
}

PlayerCommandResult EnterLetterOrRevealCell(CommandScope& scope, SoloBoardId id, int cellId, const std::string& letter,
                                            bool isReveal) {
    Player& record = scope.player.record;
    auto* board = FindSoloBoard(record, id);
    if (auto earlyResult = FindEarlyResult(scope, board, id, cellId)) return *earlyResult;
    if (id.type == SoloBoard::Normal) *record.mutable_solo_game_state()->mutable_last_played() = ToTimestamp(scope.now);
    auto& cell = (*board->mutable_cell_states())[cellId];
    if (!ChangeCell(*board, cell, letter, isReveal)) return OkResult();

    SoloGameEnterLetterCommandResult result;
    for (const int hint : {cell.hint_id_horizontal(), cell.hint_id_vertical()})
        if (CheckHintState(*board, cell, hint)) result.add_hint_solved_ids(hint);
    const bool isComplete = result.hint_solved_ids_size() > 0 &&
                            std::ranges::all_of(board->hints(), [](const auto& hint) { return hint.is_solved(); });
    if (isComplete) {
        board->set_is_complete(true);
        result.set_game_complete(true);
        result.set_new_stars(CompleteBoard(scope, id, *board));
    } else if (result.hint_solved_ids_size() > 0 && !isReveal) {
        const auto answerLength = [&](int hint) { return LettersOf(board->hints(hint).answer()).size(); };
        const int longestHint = std::ranges::max(result.hint_solved_ids(), {}, answerLength);
        RevealBonusLetters(scope, id, *board, board->hints(longestHint), result);
    }
    return OkResult(std::move(result));
}

std::vector<SoloGameEnterLetterCommandResult> DoRevealCells(CommandScope& scope, SoloBoardId id,
                                                            std::span<const int> cells) {
    std::vector<SoloGameEnterLetterCommandResult> results;
    for (const int cell : cells) {
        const auto* board = FindSoloBoard(std::as_const(scope.player.record), id);
        if (!board || board->is_complete()) break; // the previous cell has completed the board
        const auto result = EnterLetterOrRevealCell(scope, id, cell, "", true);
        if (result.has_solo_game_enter_letter_result()) results.push_back(result.solo_game_enter_letter_result());
    }
    return results;
}

PlayerCommand CreateSoloGameEnterLetterCommand(SoloBoardId board, int cellId, std::string_view letter, bool isReveal) {
    SoloGameEnterLetterCommand payload;
    payload.set_day_index(board.day);
    payload.set_game_type(board.type);
    payload.set_cell_id(cellId);
    payload.set_letter(ToBoardLetters(letter));
    payload.set_is_reveal(isReveal);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SoloGameEnterLetterCommand& command, CommandScope& scope) {
    return EnterLetterOrRevealCell(scope, {command.game_type(), command.day_index()}, command.cell_id(),
                                   command.letter(), command.is_reveal());
}

} // namespace game
