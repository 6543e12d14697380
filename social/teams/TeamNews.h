#pragma once

#include "services/social/chat/ChatRecords.h"

namespace client {

/// Takes only numbers and single words from the message, so that a modified client cannot insert any text.
std::string FormatTeamNews(const ChatMessage& message);

} // namespace client
