#pragma once

namespace client {

/// The next move of a bot, which the service stores until it is due.
struct QuibbletPendingBotTurn {
    std::int64_t HappensOn = 0;
    int TurnDelay = 0; // seconds from the player's turn to the bot's move
    game::QuibbletGameState NewGameState;
    std::string SerializedNewGameState; // the new game state as JSON
    std::string BotNewMoveDescription;
    std::string BotNextMovePNTitle;
    std::string BotNextMovePNBody;
    bool BotNextMoveCompleted = false; // whether the move ends the match
    std::string BotMatchCompletedText;
    std::string BotChatMessagePendingText;
    int BotChatMessageDelay = 0; // in seconds
    std::int64_t BotMatchChatSendTime = 0;
};

} // namespace client
