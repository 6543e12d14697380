#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// A cell of a crossword that holds a clue as text or picture, or two of them, with arrows to where their words begin.
class ClueCell : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// The word that runs right and the one that runs down; either may be missing. Two clues are always texts.
    void Show(const game::QuibbletHint* right, const game::QuibbletHint* down);

    /// Of two clues the other one pales.
    enum class Half { Both, Upper, Lower };
    void Emphasize(Half half);

    /// The two halves of a cell with two clues.
    platform::Ref<platform::Node> TopHintContainer, BottomHintContainer;

private:
    void ShowBoth(const game::QuibbletHint& right, const game::QuibbletHint& down);

    platform::Ref<platform::Node> SimpleHintState, IconHintState, SplitHintState, SplitLine, ArrowRight, ArrowDown,
        ArrowUpperRight;
    platform::Ref<platform::Text> SimpleHintLabel, SplitHintTop, SplitHintBottom;
    platform::Ref<platform::Image> HintIcon;
};

/// The picture of a clue; nothing when there is none of that name.
platform::Sprite ClueIcon(const std::string& icon);

} // namespace client
