#pragma once

#include "match/turn/BoardPart.h"
#include "platform/scene/Canvas.h"

namespace client {

class CosmeticEmojiWidget;
class MatchEmojiWidget;
class PlayerProfilePic;

/// Emojis that the two players of a match send each other, without a word.
class MatchEmojis : public BoardPart {
public:
    /// What the opponent has sent with his last turn; nothing twice, and nothing for who does not want to see them.
    platform::Task<void> ShowOpponentsEmoji();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void Follow();
    void Select(int etid, const std::string& source);
    void Send(int etid, const std::string& source);
    platform::Task<void> GetMore(std::string source);
    /// Notes it as shown. 0 for none.
    int TakeNewEmoji();
    platform::Task<void> Play(int etid);

    std::vector<platform::Ref<MatchEmojiWidget>> EmojiBars;
    platform::Ref<platform::Node> EmojiSequence;
    platform::Ref<platform::OpacityGroup> emojiUnderlay, emojiContent;
    platform::Ref<PlayerProfilePic> emojiSender;
    platform::Ref<CosmeticEmojiWidget> receivedEmoji;
};

} // namespace client
