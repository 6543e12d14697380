#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class MatchEmojiWidget;

/// Emojis that the player sends to the other side of his match, without a word.
class MatchEmojis : public BoardPart {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void Follow();
    void Select(int etid, const std::string& source);
    void Send(int etid, const std::string& source);
    platform::Task<void> GetMore(std::string source);

    std::vector<platform::Ref<MatchEmojiWidget>> EmojiBars;
};

} // namespace client
