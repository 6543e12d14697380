#pragma once

#include "cosmetics/CosmeticEmojiEquipt.h"
#include "match/turn/BoardPart.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

/// Shows the opponent's emojis. An emoji that was sent with a turn appears with the opponent's picture over a darkened
/// board. An emoji that arrives while the player is on the board appears beside the opponent's name.
class MatchEmojiSequence : public BoardPart {
public:
    /// Plays the opponent's latest emoji, unless it was played before or the player has muted emojis.
    platform::Task<void> PlayOpponentEmojiIfNeeded();
    platform::Task<void> Play(int emojiEtid, PlayerProfile opponent);
    /// Shows an emoji that has just arrived.
    void ShowReceivedEmoji();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Model().changed.Add(*this, &MatchEmojiSequence::UpdateFromMatch); }
    void UpdateFromMatch();
    /// Returns the opponent's profile; null if emojis are locked or muted, or if the opponent is blocked.
    const PlayerProfile* FindSender() const;
    /// Returns the content id of the opponent's new emoji, and marks the emoji as seen. Returns 0 if there is none. If
    /// the opponent is a bot, chooses an emoji for it.
    int TakeNewEmoji(const PlayerProfile& opponent) const;

    platform::Ref<platform::OpacityGroup> emojiUnderlay, emojiContent, emojiBubble;
    platform::Ref<PlayerProfilePic> emojiSender;
    platform::Ref<CosmeticEmojiWidget> turnEmoji, emojiArrived;
};

} // namespace client
