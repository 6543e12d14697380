#pragma once

#include "services/social/chat/ChatRecords.h"

namespace client {

/// Returns the text of news that a game has posted to the team's chat, such as "I reached level 12!", in the reader's
/// language. Takes only numbers and single words from the message, never a text of the sender's choice. Empty for
/// unknown news.
std::string ReadTeamNews(const ChatMessage& message);

} // namespace client
