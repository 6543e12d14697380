#include "modes/letter_challenge/VaravRules.h"

#include "app/ExperimentNames.h"
#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/Purchases.h"
#include "state/PuzzleDates.h"
#include "state/ReplacedRuns.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

constexpr int firstDayNumber = 365; // LocalDayNumber() of 1 January 2023, which is day 0 of the letter challenge
const std::string streakName = "varav";
constexpr auto streakBackupKey = "varav_streak";

bool HasWord(const VaravState& state, int slot) { return state.current_entered_words().contains(slot); }

void CopyStreak(const VaravState& from, VaravState& to) {
    to.set_streak(from.streak());
    to.set_last_day_index(from.last_day_index());
    *to.mutable_current_entered_words() = from.current_entered_words();
}

/// Returns the player's streak. A streak that ended only because the device's clock was ahead counts as unbroken.
VaravState StreakOf(const Player& player, Time now) {
    const VaravState& state = player.varav_state();
    VaravState streak;
    CopyStreak(state, streak);
    if (!FindFutureRun(player, streakBackupKey, now, streak)) return streak;
    const int lastDay = streak.last_day_index(), yesterday = VaravDay(now) - 1;
    streak.set_last_day_index(std::max(lastDay, std::min(lastDay + state.streak(), yesterday)));
    return streak;
}

bool AreSlotsFull(const LivePlayer& player, const VaravState& state) {
    return state.current_entered_words_size() >= VaravTuning(player).word_slot_lengths_size();
}

/// Whether the player has missed a day or has not completed yesterday's challenge. Both break the streak.
bool HasMissedDay(const LivePlayer& player, const VaravState& streak, int today, Time now) {
    const int trustedDay = std::min(today, DayNumberOf(StreakTime(player, streakName, now)) - firstDayNumber);
    const int missedDays = trustedDay - streak.last_day_index() - 1;
    return missedDays > 0 || (missedDays == 0 && !AreSlotsFull(player, streak));
}

void BreakStreak(Player& player, Time now) {
    VaravState& state = *player.mutable_varav_state();
    VaravState brokenStreak;
    CopyStreak(state, brokenStreak);
    BackUpRun(player, streakBackupKey, state.last_day_index(), brokenStreak, now);
    state.set_prev_streak(state.streak());
    state.set_streak(0);
}

} // namespace

int VaravDay(Time now) { return LocalDayNumber(now) - firstDayNumber; }

bool HasVaravOfToday(const Player& player, Time now) {
    return player.has_varav_state() && !IsNewDay(VaravDay(now), player.varav_state().last_day_index());
}

const VaravComponent& VaravTuning(const LivePlayer& player) {
    const auto* tuning = FindComponent<VaravComponent>(player, KnownETs::FeatureVarav);
    return tuning ? *tuning : VaravComponent::default_instance();
}

bool AreVaravSlotsFull(const LivePlayer& player) { return AreSlotsFull(player, player.record.varav_state()); }

bool IsVaravTimed(const LivePlayer& player) { return GetExperimentVariant(player, ExperimentNames::Varav) == 2; }

bool CanPlayVarav(const LivePlayer& player, Time now) {
    if (!CheckFeature(player, KnownETs::FeatureVarav, now) || VaravTuning(player).word_slot_lengths().empty())
        return false;
    if (!HasVaravOfToday(player.record, now)) return true;
    const VaravState& state = player.record.varav_state();
    return !state.is_completed() && !(IsVaravTimed(player) && state.seconds_left() < 1);
}

int VaravStreakAtRisk(const LivePlayer& player, Time now) {
    const VaravState streak = StreakOf(player.record, now);
    return player.record.has_varav_state() && HasMissedDay(player, streak, VaravDay(now), now) ? streak.streak() : 0;
}

int VaravKeepStreakCost(const LivePlayer& player, int streak) {
    for (const auto& costRange : VaravTuning(player).daily_streak_tuning().costs())
        if (streak >= costRange.min_streak() && (costRange.max_streak() == 0 || streak <= costRange.max_streak()))
            return costRange.coin_cost();
    return 0;
}

int VaravVideoHintsLeft(const LivePlayer& player) {
    const VaravComponent& tuning = VaravTuning(player);
    const int limit = GetTotalLifetimeSpendCents(player.record) >= 1 ? tuning.rv_hints_per_day_payers()
                                                                     : tuning.rv_hints_per_day_non_payers();
    return std::max(limit - player.record.varav_state().num_rv_hints(), 0);
}

std::expected<VaravHint, std::string> NextVaravHint(const LivePlayer& player) {
    const VaravState& state = player.record.varav_state();
    const auto& lengths = VaravTuning(player).word_slot_lengths();
    if (state.current_words_size() != lengths.size()) return std::unexpected("invalid words");
    VaravHint hint;
    while (hint.slot < lengths.size() && HasWord(state, hint.slot)) ++hint.slot;
    // If a hint has already revealed letters of a word that the player has not found, the next hint continues with that
    // word.
    for (const auto& hintState : state.current_hint_states())
        if (hint.word.empty() && !HasWord(state, hintState.word_slot_index())) {
            hint.slot = hintState.word_slot_index();
            hint.word = hintState.revealed_word();
        }
    if (hint.slot < 0 || hint.slot >= lengths.size()) return std::unexpected("failed to find word slot");
    for (const auto& hintState : state.current_hint_states())
        if (hintState.word_slot_index() == hint.slot) hint.letter = std::max(hint.letter, hintState.letter_index() + 1);
    const int length = lengths[hint.slot];
    for (const auto& word : state.current_words()) {
        const bool isPlaced = std::ranges::any_of(state.current_entered_words(),
                                                  [&](const auto& placed) { return placed.second == word; });
        if (hint.word.empty() && int(word.size()) == length && !isPlaced) hint.word = word;
    }
    if (hint.word.empty()) return std::unexpected("no hinted word found");
    if (hint.letter >= std::min(length, int(hint.word.size()))) return std::unexpected("letter index out of bounds");
    hint.completesWord = hint.letter + 1 == length;
    return hint;
}

PlayerCommand CreateStartVaravCommand(int dayIndex, std::string letters, std::vector<std::string> words,
                                      bool paidKeepStreak, int keepStreakCost) {
    StartVaravCommand payload;
    payload.set_day_index(dayIndex);
    payload.set_letters(std::move(letters));
    payload.mutable_challenge_words()->Assign(words.begin(), words.end());
    payload.set_paid_keep_streak(paidKeepStreak);
    payload.set_keep_streak_cost(keepStreakCost);
    return Command(std::move(payload));
}
PlayerCommand CreateSubmitTurnVaravCommand(int slotIndex, std::string word) {
    SubmitTurnVaravCommand payload;
    payload.set_word_slot_index(slotIndex);
    payload.set_word(std::move(word));
    return Command(std::move(payload));
}
PlayerCommand CreateHintVaravCommand(int coins) {
    HintVaravCommand payload;
    if (coins > 0) payload.set_cost_currency(KnownETs::Coins);
    payload.set_cost_amount(coins);
    return Command(std::move(payload));
}
PlayerCommand CreateVaravUpdateTimerCommand(int secondsLeft) {
    VaravUpdateTimerCommand payload;
    payload.set_seconds_left(secondsLeft);
    return Command(std::move(payload));
}
PlayerCommand CreateCompleteVaravCommand() { return Command(CompleteVaravCommand()); }

PlayerCommandResult ExecuteCommand(const StartVaravCommand& command, CommandScope& scope) {
    VaravState& state = *scope.player.record.mutable_varav_state();
    const VaravState streak = StreakOf(scope.player.record, scope.now);
    if (VaravState backup; RestoreFutureRun(scope.player.record, streakBackupKey, scope.now, backup))
        CopyStreak(streak, state);
    const bool continuesStreak = !HasMissedDay(scope.player, streak, command.day_index(), scope.now);
    if (command.paid_keep_streak()) {
        if (command.keep_streak_cost() > 0)
            GrantResource(scope.player, KnownETs::Coins, -command.keep_streak_cost(), scope.now,
                          scope.CreateContext(GrantContextType::VaravKeepStreak));
    } else if (!continuesStreak) {
        BreakStreak(scope.player.record, scope.now);
    }
    state.set_is_completed(false);
    state.set_daily_challenge_index(state.daily_challenge_index() + 1);
    state.set_last_day_index(command.day_index());
    RecordStreakDay(scope.player.record, streakName, scope.now);
    state.clear_current_hint_states();
    state.clear_current_entered_words();
    state.set_current_letters(command.letters());
    *state.mutable_current_words() = command.challenge_words();
    state.set_num_rv_hints(0);
    if (IsVaravTimed(scope.player)) state.set_seconds_left(VaravTuning(scope.player).timer_seconds());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const SubmitTurnVaravCommand& command, CommandScope& scope) {
    VaravState& state = *scope.player.record.mutable_varav_state();
    if (HasWord(state, command.word_slot_index())) return ErrorResult("word already in slot");
    (*state.mutable_current_entered_words())[command.word_slot_index()] = command.word();
    SubmitTurnVaravCommandResult result;
    auto& hints = *state.mutable_current_hint_states();
    for (int i = 0; i < hints.size();) {
        if (hints[i].revealed_word() != command.word()) {
            ++i;
            continue;
        }
        auto& clearedSlots = *result.mutable_word_slots_hints_cleared();
        if (std::ranges::find(clearedSlots, hints[i].word_slot_index()) == clearedSlots.end())
            clearedSlots.Add(hints[i].word_slot_index());
        hints.DeleteSubrange(i, 1);
    }
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const HintVaravCommand& command, CommandScope& scope) {
    const bool isPaid = command.cost_amount() > 0;
    if (isPaid && GetResourceValue(scope.player, command.cost_currency(), scope.now) < command.cost_amount())
        return ErrorResult("cannot afford");
    const auto hint = NextVaravHint(scope.player);
    if (!hint) return ErrorResult(hint.error());
    VaravState& state = *scope.player.record.mutable_varav_state();
    auto& hintState = *state.add_current_hint_states();
    hintState.set_word_slot_index(hint->slot);
    hintState.set_letter_index(hint->letter);
    hintState.set_revealed_letter(hint->word.substr(hint->letter, 1));
    hintState.set_revealed_word(hint->word);
    if (hint->completesWord) (*state.mutable_current_entered_words())[hint->slot] = hint->word;
    if (isPaid)
        GrantResource(scope.player, command.cost_currency(), -command.cost_amount(), scope.now,
                      scope.CreateContext(GrantContextType::VaravHint));
    else
        state.set_num_rv_hints(state.num_rv_hints() + 1);
    HintVaravCommandResult result;
    result.set_word_index(hint->slot);
    result.set_letter_index(hint->letter);
    result.set_hinted_letter(hintState.revealed_letter());
    result.set_completes_word(hint->completesWord);
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const VaravUpdateTimerCommand& command, CommandScope& scope) {
    scope.player.record.mutable_varav_state()->set_seconds_left(command.seconds_left());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const CompleteVaravCommand&, CommandScope& scope) {
    if (!scope.player.record.has_varav_state()) return ErrorResult("completed daily challenge without state data");
    VaravState& state = *scope.player.record.mutable_varav_state();
    if (state.is_completed()) return OkResult(GenericGrantsCommandResult());
    state.set_is_completed(true);
    state.set_streak(state.streak() + 1);
    state.set_best_streak(std::max(state.best_streak(), state.streak()));
    const auto grantResult = ProcessGrants(scope.player, VaravTuning(scope.player).rewards(), scope.now,
                                           scope.CreateContext(GrantContextType::VaravReward));
    scope.player.Raise(VaravCompletedModelEvent());
    return OkResult(grantResult.ToCommandResult());
}

void AddVaravCommands(CommandTable& commands) {
    commands.Add<CompleteVaravCommand>();
    commands.Add<HintVaravCommand>();
    commands.Add<StartVaravCommand>();
    MarkAutomaticUnless<StartVaravCommand>([](const StartVaravCommand& start) { return start.paid_keep_streak(); });
    commands.Add<SubmitTurnVaravCommand>();
    commands.Add<VaravUpdateTimerCommand>(SavePolicy::Deferred);
}

} // namespace game
