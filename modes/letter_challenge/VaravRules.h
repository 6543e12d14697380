#pragma once

#include "state/Commands.h"

namespace game {

// The letter challenge: seven letters a day, and slots for words made of them.

/// Returns the player's local day, counted from 1 January 2023.
int VaravDay(Time now);
/// Whether the player's letters are today's. A day that repeats because the player travelled west counts once.
bool HasVaravOfToday(const Player& player, Time now);
const VaravComponent& VaravTuning(const LivePlayer& player);

/// Whether each slot of the last challenge holds a word.
bool AreVaravSlotsFull(const LivePlayer& player);
/// Whether today's challenge can be started or resumed.
bool CanPlayVarav(const LivePlayer& player, Time now);
/// Whether the challenge has a time limit.
bool IsVaravTimed(const LivePlayer& player);

/// Returns the streak that is lost when the next challenge starts, unless the player pays to keep it; 0 for none.
int VaravStreakAtRisk(const LivePlayer& player, Time now);
int VaravKeepStreakCost(const LivePlayer& player, int streak);
int VaravVideoHintsLeft(const LivePlayer& player);

/// The letter that the next hint reveals.
struct VaravHint {
    int slot = 0, letter = 0;
    std::string word;
    bool completesWord = false;
};
std::expected<VaravHint, std::string> NextVaravHint(const LivePlayer& player);

/// `words` are in the order of the slots. `keepStreakCost` is in coins, 0 if a video paid for the streak.
PlayerCommand CreateStartVaravCommand(int dayIndex, std::string letters, std::vector<std::string> words,
                                      bool paidKeepStreak, int keepStreakCost);
PlayerCommand CreateSubmitTurnVaravCommand(int slotIndex, std::string word);
/// `coins` is the price, 0 after a video.
PlayerCommand CreateHintVaravCommand(int coins);
PlayerCommand CreateVaravUpdateTimerCommand(int secondsLeft);
/// Counts and rewards the day only once, even if the command is resent.
PlayerCommand CreateCompleteVaravCommand();
void AddVaravCommands(CommandTable& commands);

} // namespace game
