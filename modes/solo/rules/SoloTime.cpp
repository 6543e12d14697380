#include "modes/solo/rules/SoloTime.h"

#include "content/KnownETs.h"

namespace game {

using std::chrono::milliseconds;

namespace {

template <class Payload> PlayerCommand CreateBoardCommand(SoloBoardId board) {
    Payload payload;
    payload.set_day_index(board.day);
    payload.set_game_type(board.type);
    return Command(std::move(payload));
}

milliseconds TimeSinceResume(const SoloBoard& board, Time now) {
    if (!board.has_last_played()) return milliseconds(0);
    return std::max(std::chrono::duration_cast<milliseconds>(now - ToTime(board.last_played())), milliseconds(0));
}

/// Calls `change` with the board, and records when the player last played a daily board. If the board of a journey or
/// quest has already been removed, does nothing.
template <class Payload, class Change>
PlayerCommandResult UpdateTimer(const Payload& command, CommandScope& scope, Change change) {
    Player& record = scope.player.record;
    const bool isDaily = command.game_type() == SoloBoard::Normal;
    if (isDaily && !record.has_solo_game_state()) return ErrorResult("null solo game state");
    auto* board = FindSoloBoard(record, {command.game_type(), command.day_index()});
    if (!board && isDaily) return ErrorResult(fmt::format("no solo game state for day index {}", command.day_index()));
    if (isDaily) *record.mutable_solo_game_state()->mutable_last_played() = ToTimestamp(scope.now);
    if (board) change(*board);
    return OkResult();
}

} // namespace

const SoloGameStarsForDifficulty* SoloStarLimits(const LivePlayer& player, const std::string& difficulty) {
    const auto* tuning = FindComponent<SoloGameStarTuningComponent>(player, KnownETs::StarCurrency);
    if (!tuning) return nullptr;
    const auto limits = tuning->time_limits_per_difficulty().find(difficulty);
    return limits == tuning->time_limits_per_difficulty().end() ? nullptr : &limits->second;
}

milliseconds SoloPlayTime(const SoloBoard& board, Time now) {
    return milliseconds(board.time_played_ms()) + TimeSinceResume(board, now);
}

void EndGameTimer(SoloBoard& board, Time now) {
    board.set_time_played_ms(SoloPlayTime(board, now).count());
    board.clear_last_played();
}

int RateSoloBoard(SoloBoard& board, const SoloGameStarsForDifficulty& limits) {
    const int previousStars = board.stars_earned();
    const auto seconds = board.time_played_ms() / 1000;
    int stars = std::max(previousStars, 1);
    if (stars == 1 && limits.time_limit_2_stars_seconds() >= seconds) stars = 2;
    if (stars == 2 && limits.time_limit_3_stars_seconds() >= seconds) stars = 3;
    board.set_stars_earned(stars);
    return stars - previousStars;
}

PlayerCommand CreateSoloGameBeginTimerCommand(SoloBoardId board) {
    return CreateBoardCommand<SoloGameBeginTimerCommand>(board);
}
PlayerCommand CreateSoloGameEndTimerCommand(SoloBoardId board) {
    return CreateBoardCommand<SoloGameEndTimerCommand>(board);
}

PlayerCommandResult ExecuteCommand(const SoloGameBeginTimerCommand& command, CommandScope& scope) {
    return UpdateTimer(command, scope, [&](SoloBoard& board) {
        if (!board.is_complete()) *board.mutable_last_played() = ToTimestamp(scope.now);
    });
}

PlayerCommandResult ExecuteCommand(const SoloGameEndTimerCommand& command, CommandScope& scope) {
    return UpdateTimer(command, scope, [&](SoloBoard& board) { EndGameTimer(board, scope.now); });
}

} // namespace game
