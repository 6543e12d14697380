#pragma once

#include "cosmetics/CosmeticEmojiEquipt.h"
#include "match/turn/BoardPart.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

/// The emoji that the opponent has sent with his turn: his picture and the emoji over a darkened board.
class MatchEmojiSequence : public BoardPart {
public:
    /// Each emoji once, and none for who has muted them.
    platform::Task<void> PlayOpponentEmojiIfNeeded();
    platform::Task<void> Play(int emojiEtid, PlayerProfile opponent);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Played().changed.Add(*this, &MatchEmojiSequence::Follow); }
    void Follow();
    /// 0 for none.
    int FindEmoji(const PlayerProfile& opponent) const;

    platform::Ref<platform::OpacityGroup> emojiUnderlay, emojiContent;
    platform::Ref<PlayerProfilePic> emojiSender;
    platform::Ref<CosmeticEmojiWidget> emojiSent;
};

} // namespace client
