#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/clues/HintIcons.h"

namespace client {

/// A cell of a crossword that holds a clue as text or picture, or two of them, with arrows to where their words begin.
class ClueCell : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// At the bottom of a cell. Those without a clue do well without: a whole board of them would take a frame.
    static ClueCell& MakeIn(platform::Node& cell);

    /// The word that runs right and the one that runs down; either may be missing. Two clues are always texts. Pictures
    /// are those for the board's language.
    void Show(const game::QuibbletHint* right, const game::QuibbletHint* down, const std::string& locale);

    /// Of two clues the other one pales.
    enum class Half { Both, Upper, Lower };
    void Emphasize(Half half);

    /// The two halves of a cell with two clues.
    platform::Ref<platform::Node> TopHintContainer, BottomHintContainer;

private:
    void OnCreated() override;
    /// The picture has come.
    void ShowPicture();
    void ShowBoth(const game::QuibbletHint& right, const game::QuibbletHint& down);

    platform::Ref<platform::Node> SimpleHintState, IconHintState, SplitHintState, SplitLine, ArrowRight, ArrowDown,
        ArrowUpperRight;
    platform::Ref<platform::Text> SimpleHintLabel, SplitHintTop, SplitHintBottom;
    platform::Ref<QuibbletsHintIcon> HintIcon;
};

} // namespace client
