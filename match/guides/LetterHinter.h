#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

class QuibbletsGameTile;
class QuibbletsPlaceableLetter;

/// Helps new players who have not moved a letter for a while.
class LetterHinter : public BoardPart {
public:
    void Cancel();
    /// Shows the rules. The clock is paused meanwhile.
    platform::Task<void> DoHowToPlayAutoPop();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void UpdateFromMatch();
    void RestartIdleTime();
    /// Whether the clock is running, and no lesson, dialog or other hint is shown.
    bool CanShowHint() const;

    void DoLetterHint();
    platform::Task<void> PlayHint(platform::Ref<QuibbletsPlaceableLetter> letter);

    platform::Ref<platform::Node> OffsetContainer;
    platform::Ref<platform::OpacityGroup> OuterCanvas, Hand, GhostLetter;
    platform::Ref<platform::Text> GhostLetterString;
    platform::Ref<QuibbletsGameTile> hintedGameTile; // null while no hint is shown
    /// The time of the last letter move, or of the start of the turn. None while it is not the player's turn.
    std::optional<platform::Seconds> idleSince;
};

} // namespace client
