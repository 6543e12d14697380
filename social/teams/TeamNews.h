#pragma once

#include "services/social/chat/ChatRecords.h"

namespace client {

/// Returns the text of an automatic message in the team's chat, such as "I reached level 12!", in the reader's
/// language. Takes only numbers and single words from the message, so that a modified client cannot insert any text.
/// Returns an empty string for an unknown type of message.
std::string FormatTeamNews(const ChatMessage& message);

} // namespace client
