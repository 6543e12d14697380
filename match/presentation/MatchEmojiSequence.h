#pragma once

#include "cosmetics/CosmeticEmojiEquipt.h"
#include "match/turn/BoardPart.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

/// The emojis of the opponent. What he has sent with his turn comes with his picture over a darkened board; what he
/// sends while the player sits before it appears beside his name, and disturbs nobody.
class MatchEmojiSequence : public BoardPart {
public:
    /// Each emoji once, and none for who has muted them.
    platform::Task<void> PlayOpponentEmojiIfNeeded();
    platform::Task<void> Play(int emojiEtid, PlayerProfile opponent);
    /// One has just arrived.
    void ShowArrived();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Played().changed.Add(*this, &MatchEmojiSequence::Follow); }
    void Follow();
    /// Null when the player sees no emojis.
    const PlayerProfile* FindSender() const;
    /// 0 for none.
    int FindEmoji(const PlayerProfile& opponent) const;

    platform::Ref<platform::OpacityGroup> emojiUnderlay, emojiContent, emojiBubble;
    platform::Ref<PlayerProfilePic> emojiSender;
    platform::Ref<CosmeticEmojiWidget> emojiSent, emojiArrived;
};

} // namespace client
