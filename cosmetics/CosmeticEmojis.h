#pragma once

#include "state/Commands.h"

namespace game {

/// Creates a command that gives a player the first emojis and equips them.
PlayerCommand CreateInitCosmeticEmojisCommand(const std::vector<int>& emojis);
/// Creates a command that unequips an emoji. The player still owns it.
PlayerCommand CreateRemoveCosmeticEmojiCommand(int emojiEtid);
/// The command also gives the player both tile styles that the introduction offers.
PlayerCommand CreateTileStyleIntroViewedCommand();
void AddCosmeticEmojiCommands(CommandTable& commands);

} // namespace game
