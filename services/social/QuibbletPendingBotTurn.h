#pragma once

namespace client {

/// The next move of a computer opponent: the device computes it together with the player's turn, and the match service
/// keeps it until it is due.
struct QuibbletPendingBotTurn {
    std::int64_t HappensOn = 0;
    int TurnDelay = 0; // seconds
    game::QuibbletGameState NewGameState;
    std::string SerializedNewGameState; // the same as JSON
    std::string BotNewMoveDescription;
    std::string BotNextMovePNTitle;
    std::string BotNextMovePNBody;
    bool BotNextMoveCompleted = false; // the move ends the match
    std::string BotMatchCompletedText;
    std::string BotChatMessagePendingText;
    int BotChatMessageDelay = 0; // seconds
    std::int64_t BotMatchChatSendTime = 0;
};

} // namespace client
