#include "modes/solo/rules/SoloCommands.h"

#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "modes/solo/rules/SoloLetters.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/rules/SoloTime.h"
#include "platform/core/Dates.h"
#include "state/PlayerActions.h"
#include "state/ReplacedRuns.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"

namespace game {

namespace {

/// The purchase of one power-up for coins; nullopt if the power-up is free or the player has one in stock.
using Payment = std::optional<ResourceConversionOffer>;

std::expected<Payment, std::string> FindPayment(const SoloGameUsePowerupCommand& command, const CommandScope& scope) {
    const int etid = command.powerup_etid();
    if (command.is_free() || GetResourceValue(scope.player, etid, scope.now) > 0) return std::nullopt;
    const auto offer = GetResourceOffer(scope.player, etid, 1, scope.now, KnownETs::Coins);
    if (!offer) return std::unexpected(fmt::format("no resource offer for 1 etid {} for coins", etid));
    if (!offer->Completeable())
        return std::unexpected(fmt::format("cannot afford power up etid {} spending {} etid {}", etid,
                                           offer->CurrencyToPayAmount, offer->CurrencyToPayEtid));
    return offer;
}

/// Returns the reason why the power-up cannot be used on the board; an empty string if it can.
std::string FindUseError(const SoloPowerupComponent& powerup, const SoloGameUsePowerupCommand& command,
                         const SoloBoard& board) {
    const int day = command.day_index(), cells = command.cell_ids_size();
    if (board.is_complete()) return fmt::format("cannot use power up on completed game state for day id {}", day);
    switch (powerup.type()) {
    case SoloPowerupType_Unset: return fmt::format("powerup etid {} has unset type", command.powerup_etid());
    case SoloPowerupType_RevealWrong:
        return IsRevealWrongActive(board) ? fmt::format("cannot reveal wrong on day id {} already revealed", day) : "";
    case SoloPowerupType_RevealHint:
        return cells == 0 ? fmt::format("cannot reveal word, cell id count {}", cells) : "";
    case SoloPowerupType_RevealLetters:
        if (cells == 0) return fmt::format("cannot reveal letter, cell id count {}", cells);
        if (cells > powerup.int_param())
            return fmt::format("powerup can only reveal {} letters, but command was sent {}", powerup.int_param(),
                               cells);
        return "";
    default: return "";
    }
}

SoloGameEnterLetterCommandResult RevealCells(const SoloGameUsePowerupCommand& command, CommandScope& scope,
                                             SoloBoardId id) {
    SoloGameEnterLetterCommandResult total;
    for (const auto& revealed :
         DoRevealCells(scope, id, {command.cell_ids().data(), size_t(command.cell_ids_size())})) {
        total.mutable_hint_solved_ids()->MergeFrom(revealed.hint_solved_ids());
        total.set_new_stars(total.new_stars() + std::max(revealed.new_stars(), 0));
        total.set_game_complete(total.game_complete() || revealed.game_complete());
    }
    return total;
}

/// Opens the month that contains `day`, and backs up the stars and chests of the previous month. They are restored if
/// the player returns to that month, for instance after the device's clock was corrected.
void BeginMonthOf(int day, Player& player, Time now) {
    constexpr auto monthBackupKey = "solo_month";
    const auto monthIndexOf = [](const Date& month) { return month.year() * 12 + month.month(); };
    auto& solo = *player.mutable_solo_game_state();
    const SoloGameMetaState previousMonth = solo.meta_state();
    OpenSoloMonth(solo, day);
    const int monthIndex = monthIndexOf(solo.meta_state().current_month()),
              previousMonthIndex = monthIndexOf(previousMonth.current_month());
    if (!previousMonth.has_current_month() || monthIndex == previousMonthIndex) return;
    SoloGameMetaState restored;
    const bool isRestored = RestoreRun(player, monthBackupKey, monthIndex, restored);
    BackUpRun(player, monthBackupKey, previousMonthIndex, previousMonth, now);
    if (!isRestored) return;
    // Keeps the current streak, which continues across months.
    restored.set_current_streak(previousMonth.current_streak());
    restored.set_prev_streak(previousMonth.prev_streak());
    restored.set_last_played_day_in_streak(previousMonth.last_played_day_in_streak());
    restored.set_keep_streak_offered_last_played_day(previousMonth.keep_streak_offered_last_played_day());
    if (previousMonth.has_streak_expires_after())
        *restored.mutable_streak_expires_after() = previousMonth.streak_expires_after();
    *solo.mutable_meta_state() = std::move(restored);
}

} // namespace

bool ShouldCreateGameState(const LivePlayer& player, int day) {
    const auto* board = FindSoloBoard(player.record, {SoloBoard::Normal, day});
    return !board || !IsValidSoloBoard(*board) || (board->is_complete() && IsSoloMetaEnabled(player));
}

void BeginSoloBoard(SoloGameState& solo, SoloBoard& board) {
    solo.clear_solo_game_last_used_powerups();
    board.set_num_fillable_cells(CountFillableCells(board));
    board.clear_last_played(); // stops the timer, which is still marked as running if the game was killed
}

bool IsRevealWrongActive(const SoloBoard& board) {
    return board.powerups_used().contains(KnownETs::SoloPowerupRevealWrong);
}

PlayerCommand CreateSoloGamePlayCommand(int day, std::string difficulty, std::optional<SoloBoard> newBoard) {
    SoloGamePlayCommand payload;
    payload.set_day_index(day);
    payload.set_difficulty(std::move(difficulty));
    if (newBoard) *payload.mutable_new_state() = std::move(*newBoard);
    return Command(std::move(payload));
}

PlayerCommand CreateSoloGameUsePowerupCommand(int powerupEtid, SoloBoardId board, std::span<const int> cells,
                                              bool isFree, std::string source) {
    SoloGameUsePowerupCommand payload;
    payload.set_powerup_etid(powerupEtid);
    payload.set_day_index(board.day);
    payload.set_game_type(board.type);
    payload.mutable_cell_ids()->Add(cells.begin(), cells.end());
    payload.set_is_free(isFree);
    payload.set_source(std::move(source));
    return Command(std::move(payload));
}

PlayerCommand CreateSoloGameFreeLettersPromptCommand() { return Command(SoloGameFreeLettersPromptCommand()); }

PlayerCommandResult ExecuteCommand(const SoloGamePlayCommand& command, CommandScope& scope) {
    Player& record = scope.player.record;
    const int day = command.day_index();
    const bool hasMeta = IsSoloMetaEnabled(scope.player);
    if (!command.has_new_state()) {
        const auto* board = FindSoloBoard(record, {SoloBoard::Normal, day});
        if (!board) return ErrorResult(fmt::format("no solo state created for {}", day));
        if (board->is_complete())
            return ErrorResult(fmt::format("solo game already complete for day index {}{}", day,
                                           hasMeta ? " but no new state was created" : ""));
    }

    auto& solo = *record.mutable_solo_game_state();
    if (hasMeta) {
        BeginMonthOf(day, record, scope.now);
        // Restores a streak that was lost only because of a wrong clock.
        RestoreStreak(record, scope.now);
    }
    *solo.mutable_last_played() = ToTimestamp(scope.now);
    auto& board = (*solo.mutable_day_states())[day];
    if (command.has_new_state()) {
        board = command.new_state();
        board.set_day_index(day);
        board.set_difficulty(command.difficulty());
        *board.mutable_calendar_date() = ToTimestamp(scope.now);
        solo.set_total_solo_matches_started(solo.total_solo_matches_started() + 1);
        if (hasMeta) ++(*solo.mutable_meta_state()->mutable_attempts_per_day())[day];
    }
    BeginSoloBoard(solo, board);
    SoloGamePlayCommandResult result;
    *result.mutable_game_state() = board;
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const SoloGameUsePowerupCommand& command, CommandScope& scope) {
    LivePlayer& player = scope.player;
    const int etid = command.powerup_etid();
    const auto* powerup = FindComponent<SoloPowerupComponent>(player, etid);
    if (!powerup || !FindComponent<ResourceComponent>(player, etid))
        return ErrorResult(fmt::format("powerup {} missing resource or powerup component", etid));
    const auto payment = FindPayment(command, scope);
    if (!payment) return ErrorResult(payment.error());
    if (!player.record.has_solo_game_state()) return ErrorResult("null solo game state");
    auto& solo = *player.record.mutable_solo_game_state();

    const SoloBoardId id{command.game_type(), command.day_index()};
    auto* board = FindSoloBoard(player.record, id);
    if (!board && id.type == SoloBoard::ProgressionQuest) return OkResult();
    if (!board && id.type == SoloBoard::SoloJourney) return ErrorResult("null solo journey game state");
    if (!board) return ErrorResult(fmt::format("no solo game state for day index {}", id.day));
    if (auto error = FindUseError(*powerup, command, *board); !error.empty()) return ErrorResult(std::move(error));

    if (id.type == SoloBoard::Normal) *solo.mutable_last_played() = ToTimestamp(scope.now);
    if (!command.is_free()) {
        if (*payment) ExecuteOffer(**payment, player, scope.now, command.source());
        GrantResource(player, etid, -1, scope.now, scope.CreateContext(GrantContextType::DeductPowerupSolo));
    }
    ++(*board->mutable_powerups_used())[etid];
    (*solo.mutable_solo_game_last_used_powerups())[etid] = true;
    SoloGameUsePowerupCommandResult result;
    // Do not use `board` below. Revealing the last cells of a journey's or quest's board removes it from the record.
    *result.mutable_result() =
        powerup->type() == SoloPowerupType_RevealHint || powerup->type() == SoloPowerupType_RevealLetters
            ? RevealCells(command, scope, id)
            : SoloGameEnterLetterCommandResult();
    SoloPowerupUsedModelEvent usedEvent;
    usedEvent.set_powerup_etid(etid);
    player.Raise(std::move(usedEvent));
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const SoloGameFreeLettersPromptCommand&, CommandScope& scope) {
    Player& record = scope.player.record;
    if (!record.has_solo_game_state()) return ErrorResult("null solo game state");
    *record.mutable_solo_game_state()->mutable_last_free_letters_rv_prompt() =
        FromDateTime(platform::GetStartOfDay(ToLocalTime(scope.now)), DateType_Local);
    return OkResult();
}

void AddSoloCommands(CommandTable& commands) {
    commands.Add<SoloGameBeginTimerCommand>(SavePolicy::Deferred);
    commands.Add<SoloGameEndTimerCommand>(); // saved within milliseconds, together with the letters entered before
    commands.Add<SoloGameEnterLetterCommand>(SavePolicy::Deferred);
    MarkPlayerAction<SoloGameEnterLetterCommand>();
    commands.Add<SoloGameFreeLettersPromptCommand>();
    commands.Add<SoloGamePlayCommand>();
    commands.Add<SoloGameUsePowerupCommand>();
    AddSoloMonthCommands(commands);
}

} // namespace game
