#pragma once

#include "services/social/chat/ChatRecords.h"

namespace client {

/// Returns the text of an automatic message in the team's chat, such as the news of a member's win streak. Uses only
/// numbers and short names from `message`, since a modified client may have sent it.
std::string FormatTeamNews(const ChatMessage& message);

} // namespace client
