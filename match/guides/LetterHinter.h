#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

class QuibbletsGameTile;
class QuibbletsPlaceableLetter;

/// A newcomer who hesitates is shown where a letter of his tray belongs: a hand takes a pale copy of it there, again
/// and again, until he does something himself. Who has hesitated for long can read how it is played.
class LetterHinter : public BoardPart {
public:
    void Cancel();
    /// The turn's time stands still while he reads.
    platform::Task<void> DoHowToPlayAutoPop();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void Follow();
    void RestartIdleTime();
    /// He plays, is rather new here, and nothing else wants his attention.
    bool MayHelp() const;

    void DoLetterHint();
    platform::Task<void> Play(platform::Ref<QuibbletsPlaceableLetter> letter);

    platform::Ref<platform::Node> OffsetContainer;
    platform::Ref<platform::OpacityGroup> OuterCanvas, Hand, GhostLetter;
    platform::Ref<platform::Text> GhostLetterString;
    platform::Ref<QuibbletsGameTile> hintedGameTile; // none: no hint runs
    std::optional<platform::Seconds> lastLetterMove; // none before the turn's letters can be moved
};

} // namespace client
