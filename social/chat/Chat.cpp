#include "social/chat/Chat.h"

#include "social/chat/ChatInput.h"
#include "social/chat/ChatListView.h"
#include "ui/Features.h"

namespace client {

void RegisterChat(Features& features) {
    features.Widget<ChatInput>();
    features.Widget<ChatListView>();
    features.Widget<ChatMessageCell>();
}

} // namespace client
