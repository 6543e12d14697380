#pragma once

#include "services/social/chat/ChatRecords.h"

namespace client {

/// What the game says by itself in a team's chat, such as "I reached level 12!", in the language of whoever reads it.
/// Of what was sent only the numbers and single words count, never a text of the sender's choice. Empty for news that
/// nobody knows.
std::string ReadTeamNews(const ChatMessage& message);

} // namespace client
