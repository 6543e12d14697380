#pragma once

#include "match/turn/BoardPart.h"
#include "match/waiting/MatchEmojiWidget.h"

namespace client {

/// Emojis that the player sends to the other side of his match, without a word.
class MatchEmojis : public BoardPart {
public:
    /// The first of its bars; it is hidden where nobody can send one.
    MatchEmojiWidget& Bar() const { return *EmojiBars.front(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void Follow();
    void Select(int etid, const std::string& source);
    void SendChatEmoji(int etid, const std::string& source);
    platform::Task<void> GetMore(std::string source);

    std::vector<platform::Ref<MatchEmojiWidget>> EmojiBars;
};

} // namespace client
