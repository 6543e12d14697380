#pragma once

#include "state/Commands.h"

namespace game {

/// Gives a player the first emojis, and equips them.
PlayerCommand CreateInitCosmeticEmojisCommand(const std::vector<int>& emojis);
/// Unequips an emoji; the player still owns it.
PlayerCommand CreateRemoveCosmeticEmojiCommand(int emojiEtid);
/// Records that the player has seen the introduction of tile styles, and grants the two that it offers.
PlayerCommand CreateTileStyleIntroViewedCommand();
void AddCosmeticEmojiCommands(CommandTable& commands);

} // namespace game
