#pragma once

#include "services/social/chat/ChatManager.h"

namespace client {

/// The game's side of the chat: what it says there by itself, beside what players write.
class GameChatManager : public platform::Object {
public:
    GameChatManager();
    void Init() {}

    ChatManager& Service() const { return *service; }
    bool Enabled() const { return service->Enabled(); }

    /// For the games of those who are there now, not for the players to read.
    static constexpr const char* GamePlayUpdateFormat = "GameplayUpdate";
    void PostGameplayUpdate(const std::string& message, const std::string& roomId);
    /// By the name of its content record.
    void PostEmoji(const std::string& emojiId, const std::string& roomId);

private:
    std::shared_ptr<ChatManager> service;
};

} // namespace client
