#pragma once

#include "cosmetics/CosmeticEmojiEquipt.h"
#include "match/turn/BoardPart.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

class MatchEmojiSequence : public BoardPart {
public:
    /// Plays the opponent's latest emoji, unless it was played before or the player has muted emojis.
    platform::Task<void> PlayOpponentEmojiIfNeeded();
    platform::Task<void> Play(int emojiEtid, PlayerProfile opponent);
    /// Shows an emoji that the opponent has just sent, in a small bubble.
    void ShowReceivedEmoji();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Model().changed.Add(*this, &MatchEmojiSequence::UpdateFromMatch); }
    void UpdateFromMatch();
    /// Returns the opponent's profile; null if emojis are locked or muted, or if the opponent is blocked.
    const PlayerProfile* FindSender() const;
    /// Returns the content id of the opponent's new emoji; 0 if there is none. Also marks the emoji of a human opponent
    /// as seen.
    int TakeNewEmoji(const PlayerProfile& opponent) const;

    platform::Ref<platform::OpacityGroup> emojiUnderlay, emojiContent, emojiBubble;
    platform::Ref<PlayerProfilePic> emojiSender;
    platform::Ref<CosmeticEmojiWidget> turnEmoji, emojiArrived;
};

} // namespace client
