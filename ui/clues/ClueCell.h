#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/clues/HintIcons.h"

namespace client {

/// A crossword cell that contains one or two clues, as text or picture, and arrows to the first letters of their words.
class ClueCell : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Adds a ClueCell to a cell of the board. Call this only for cells with a clue, since adding one to every cell
    /// would take a whole frame.
    static ClueCell& MakeIn(platform::Node& cell);

    /// Shows the clue of the word to the right and the clue of the word down. Either may be null. If there are both,
    /// shows them as text, even if they have pictures. `locale` is the board's language; it selects the pictures.
    void Show(const game::QuibbletHint* right, const game::QuibbletHint* down, const std::string& locale);

    /// Which clue to emphasise in a cell with two clues. The other clue is faded.
    enum class Half { Both, Upper, Lower };
    void Emphasize(Half half);

    /// The two halves of a cell with two clues.
    platform::Ref<platform::Node> TopHintContainer, BottomHintContainer;

private:
    void OnCreated() override;
    /// Replaces the text of the clue with its picture. Called when the picture has been loaded.
    void ShowPicture();
    void ShowTwoClues(const game::QuibbletHint& right, const game::QuibbletHint& down);

    platform::Ref<platform::Node> SimpleHintState, IconHintState, SplitHintState, SplitLine, ArrowRight, ArrowDown,
        ArrowUpperRight;
    platform::Ref<platform::Text> SimpleHintLabel, SplitHintTop, SplitHintBottom;
    platform::Ref<QuibbletsHintIcon> HintIcon;
};

} // namespace client
