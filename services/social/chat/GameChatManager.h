#pragma once

#include "services/social/chat/ChatManager.h"

namespace client {

/// Messages that the game sends by itself, besides those that players write.
class GameChatManager : public platform::Object {
public:
    GameChatManager();
    void Init() {}

    ChatManager& Service() const { return *service; }
    bool Enabled() const { return service->Enabled(); }

    /// The format of messages to the other clients in the room, which players do not see.
    static constexpr const char* GamePlayUpdateFormat = "GameplayUpdate";
    void PostGameplayUpdate(const std::string& message, const std::string& roomId);
    /// `emojiId` is the name of its content record.
    void PostEmoji(const std::string& emojiId, const std::string& roomId);

private:
    std::shared_ptr<ChatManager> service;
};

} // namespace client
