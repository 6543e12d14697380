#pragma once

#include "state/Commands.h"

namespace game {

/// The first emojis of a player, his own and ready for use.
PlayerCommand CreateInitCosmeticEmojisCommand(const std::vector<int>& emojis);
/// Takes one out of those that are ready for use; it stays the player's.
PlayerCommand CreateRemoveCosmeticEmojiCommand(int emojiEtid);
/// The player has been shown what tile styles are, and gets the two that he can choose from there.
PlayerCommand CreateTileStyleIntroViewedCommand();
void AddCosmeticEmojiCommands(CommandTable& commands);

} // namespace game
