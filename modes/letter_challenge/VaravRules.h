#pragma once

#include "state/Commands.h"

namespace game {

// The letter challenge. Each day the player gets seven letters, and fills slots with words made of them.

/// Returns the number of the player's local day. Day 0 is 1 January 2023.
int VaravDay(Time now);
/// Whether the player has already started today's challenge.
bool HasVaravOfToday(const Player& player, Time now);
const VaravComponent& VaravTuning(const LivePlayer& player);

bool AreVaravSlotsFull(const LivePlayer& player);
/// Whether today's challenge can be started or resumed.
bool CanPlayVarav(const LivePlayer& player, Time now);
bool IsVaravTimed(const LivePlayer& player);

/// Returns the length of the player's streak if the player has missed a day or has not finished the last challenge;
/// otherwise 0. The next challenge ends such a streak, unless the player pays to keep it.
int VaravStreakAtRisk(const LivePlayer& player, Time now);
int VaravKeepStreakCost(const LivePlayer& player, int streak);
int VaravVideoHintsLeft(const LivePlayer& player);

/// The letter that the next hint reveals. `slot` is the index of the slot in which `word` belongs, and `letter` the
/// index of the letter in `word`.
struct VaravHint {
    int slot = 0, letter = 0;
    std::string word;
    bool completesWord = false;
};
std::expected<VaravHint, std::string> NextVaravHint(const LivePlayer& player);

/// Starts the day's letter challenge. `words` are in the order of the slots; `keepStreakCost` is in coins.
PlayerCommand CreateStartVaravCommand(int dayIndex, std::string letters, std::vector<std::string> words,
                                      bool paidKeepStreak, int keepStreakCost);
PlayerCommand CreateSubmitTurnVaravCommand(int slotIndex, std::string word);
/// Reveals the next letter. `coins` is the price; 0 if the player watched a video instead.
PlayerCommand CreateHintVaravCommand(int coins);
PlayerCommand CreateVaravUpdateTimerCommand(int secondsLeft);
/// Completes the day: extends the streak and grants the reward. Does so only once, even if the command is resent.
PlayerCommand CreateCompleteVaravCommand();
void AddVaravCommands(CommandTable& commands);

} // namespace game
