#include "services/social/chat/GameChatManager.h"

#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"

namespace client {

GameChatManager::GameChatManager() : service(ServiceLocator::Social->Chat) {}

void GameChatManager::PostGameplayUpdate(const std::string& message, const std::string& roomId) {
    service->SendUserMessage({.Text = message, .Format = GamePlayUpdateFormat, .Persist = false, .ShouldCensor = false},
                             roomId);
}

void GameChatManager::PostEmoji(const std::string& emojiId, const std::string& roomId) {
    service->SendUserMessage({.Text = emojiId, .MessageSubType = "Emoji"}, roomId);
}

} // namespace client
