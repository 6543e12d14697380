#pragma once

#include "state/Commands.h"

namespace game {

/// Creates a command that gives a player the first emojis and equips them.
PlayerCommand CreateInitCosmeticEmojisCommand(const std::vector<int>& emojis);
/// Creates a command that unequips an emoji. The player still owns it.
PlayerCommand CreateRemoveCosmeticEmojiCommand(int emojiEtid);
/// Creates a command that records that the player has seen the introduction of tile styles. Also gives the player both
/// tile styles that the introduction offers.
PlayerCommand CreateTileStyleIntroViewedCommand();
void AddCosmeticEmojiCommands(CommandTable& commands);

} // namespace game
