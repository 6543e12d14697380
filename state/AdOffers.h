#pragma once

#include "state/LivePlayer.h"

namespace game {

// Videos that a player may watch for a reward, and how much more he gets where advertisers pay well.

/// From 0 to 3. Only under an experiment, and by what the next ad would bring.
int GetRVBoostLevel(const LivePlayer& player);
/// 1 stands for ads that bring next to nothing.
int GetITTBoostLevel(const LivePlayer& player);

// --- A video before a turn, when the last one was some turns ago, or by chance and so many times a day.
/// The first option that is for this player; null when none is.
const RvBeforeTurnOption* GetRvBeforeTurnTuning(const LivePlayer& player, Time now);
bool ShouldShowRvBeforeTurn(LivePlayer& player, Time now);
void ResetRvBeforeTurnCounter(LivePlayer& player);
void IncRvBeforeTurnCounter(LivePlayer& player);

// --- Coins for a video, wherever somebody is short of them: so many a day in all places together.
bool IsCoinVideoLeft(const LivePlayer& player);
/// The coins, and one video less.
std::vector<PlayerCommand> CreateCoinVideoReward(const LivePlayer& player, int coins, const std::string& source);

} // namespace game
