#pragma once

#include "services/social/chat/ChatManager.h"

namespace client {

/// Sends the chat messages that belong to matches: emojis, and messages between the clients that players do not see.
class GameChatManager : public platform::Object {
public:
    GameChatManager();
    void Init() {}

    ChatManager& Service() const { return *service; }
    bool Enabled() const { return service->Enabled(); }

    /// Marks a chat message as one between the two games. Players do not see it.
    static constexpr const char* GamePlayUpdateFormat = "GameplayUpdate";
    void PostGameplayUpdate(const std::string& message, const std::string& roomId);
    /// Sends an emoji. `emojiId` is the name of its content record.
    void PostEmoji(const std::string& emojiId, const std::string& roomId);

private:
    std::shared_ptr<ChatManager> service;
};

} // namespace client
