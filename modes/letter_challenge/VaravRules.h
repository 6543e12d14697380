#pragma once

#include "state/Commands.h"

namespace game {

// The letter challenge: once a day seven letters, and a row of slots for words made of them.

/// The day by the player's clock, counted from 1 January 2023.
int VaravDay(Time now);
/// Whether the letters that he has are those of today. Who flies west lives a day twice, and plays it once.
bool HasVaravOfToday(const Player& player, Time now);
const VaravComponent& VaravTuning(const LivePlayer& player);

/// Whether each slot of the last challenge holds a word.
bool AreVaravSlotsFull(const LivePlayer& player);
/// Whether today's challenge can be begun, or played on.
bool CanPlayVarav(const LivePlayer& player, Time now);
/// With seconds to play it in.
bool IsVaravTimed(const LivePlayer& player);

/// The run of days that is lost when the next challenge begins, unless the player pays; 0 for none.
int VaravStreakAtRisk(const LivePlayer& player, Time now);
int VaravKeepStreakCost(const LivePlayer& player, int streak);
int VaravVideoHintsLeft(const LivePlayer& player);

/// What a hint would reveal now.
struct VaravHint {
    int slot = 0, letter = 0;
    std::string word;
    bool completesWord = false;
};
std::expected<VaravHint, std::string> NextVaravHint(const LivePlayer& player);

/// `words` in the order of the slots. The streak is kept for these coins, or for a video when there are none.
PlayerCommand CreateStartVaravCommand(int dayIndex, std::string letters, std::vector<std::string> words,
                                      bool paidKeepStreak, int keepStreakCost);
PlayerCommand CreateSubmitTurnVaravCommand(int slotIndex, std::string word);
/// For coins; for none after a video.
PlayerCommand CreateHintVaravCommand(int coins);
PlayerCommand CreateVaravUpdateTimerCommand(int secondsLeft);
/// A day counts and pays once, however often it is completed.
PlayerCommand CreateCompleteVaravCommand();
void AddVaravCommands(CommandTable& commands);

} // namespace game
