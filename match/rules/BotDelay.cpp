#include "match/rules/BotDelay.h"

#include "app/util/Lists.h"

namespace game {

namespace {

constexpr int delayWithoutTuning = 30;

/// Returns a random number that is at least `min` and less than `max`. Returns `min` if the range is empty.
int PickFromRange(const Int32Range& range, client::Random& random) {
    return range.max() > range.min() ? random.Next(range.min(), range.max()) : range.min();
}

std::string MakeMatchKindKey(const BotDelayContext& match) {
    std::string kind = fmt::format("{}_{}", match.mode, match.difficulty);
    for (char& letter : kind)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return kind;
}

} // namespace

int GetBotTurnDelayForDuel(int turnCount, int botLetters, client::Random& random) {
    if (turnCount < 4) return random.Next(22, 29);
    if (turnCount < 6) return random.Next(17, 21);
    return botLetters > 2 ? random.Next(15, 21) : random.Next(10, 16);
}

int GenerateBotTurnRandomizedDelay(const BotTurnDelayTuning* tuning, const BotDelayContext& match,
                                   client::Random& random) {
    if (!tuning) return delayWithoutTuning;
    if (match.isDuel) return GetBotTurnDelayForDuel(match.turnCount, match.botLetters, random);
    const auto& rangesByKind = tuning->mode_difficulty_bot_delay_range_seconds();
    if (const auto found = rangesByKind.find(MakeMatchKindKey(match)); found != rangesByKind.end())
        return PickFromRange(found->second, random);
    return PickFromRange(match.isBotOnline ? tuning->online_bot_delay_range_seconds()
                                           : tuning->offline_bot_delay_range_seconds(),
                         random);
}

std::optional<AssignedBotDelay> TryGetExperimentalBotDelay(const BotDelayTuning& tuning,
                                                           const BotDelayState& delayState, std::int64_t bot,
                                                           int recentMatchesCompleted, Time now) {
    const auto& delays = delayState.bot_delay_states();
    if (const auto found = delays.find(bot);
        found != delays.end() && found->second.has_delay_expiration() && ToTime(found->second.delay_expiration()) > now)
        return AssignedBotDelay{found->second.delay_seconds()};
    if (recentMatchesCompleted < tuning.num_initial_matches())
        return AssignedBotDelay{tuning.initial_match_delay_seconds()};
    const auto& sequence = tuning.delay_sequence_seconds();
    if (sequence.empty()) return {};
    return AssignedBotDelay{sequence[delayState.next_index() % sequence.size()], true};
}

} // namespace game
