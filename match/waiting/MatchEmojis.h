#pragma once

#include "match/turn/BoardPart.h"
#include "match/waiting/MatchEmojiWidget.h"

namespace client {

/// Sends emojis to the opponent.
class MatchEmojis : public BoardPart {
public:
    /// Returns the button that opens the emojis. It is hidden while no emojis can be sent.
    MatchEmojiWidget& Bar() const { return *EmojiBars.front(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void UpdateFromMatch();
    void Select(int etid, const std::string& source);
    void SendChatEmoji(int etid, const std::string& source);
    platform::Task<void> GetMore(std::string source);

    std::vector<platform::Ref<MatchEmojiWidget>> EmojiBars;
};

} // namespace client
