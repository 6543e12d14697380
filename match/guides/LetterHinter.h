#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

class QuibbletsGameTile;
class QuibbletsPlaceableLetter;

/// Helps new players who have not moved a letter for a while. Shows where a letter belongs, or opens the rules.
class LetterHinter : public BoardPart {
public:
    void Cancel();
    /// Opens a dialog that explains how to drag letters. The clock is paused meanwhile.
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
    /// The start of the time without a move: the last letter move, the start of the turn, or the end of a lesson. None
    /// while the player is not playing a turn.
    std::optional<platform::Seconds> idleSince;
};

} // namespace client
