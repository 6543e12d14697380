#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/input/PointerEvents.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/clues/ClueCell.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Displays one cell of a solo board: clues, a letter, or nothing.
class SoloGridGameCell : public platform::Component, public platform::PointerClickHandler {
public:
    static void Describe(platform::Description& d);

    enum class Selection { None, Highlight, Select };

    void Init(const game::SoloBoard& board, int index, std::function<void(int index)> onTapped);
    int CellIndex() const { return index; }
    /// Updates the letter from the board.
    void Render(const game::SoloBoard& board);
    void SetSelection(Selection selection);

    // --- Animations. The letters of a word are highlighted one by one, and fade together.
    void PlayEnterLetterTween();
    platform::Task<void> PlayHintSolvedFeedback(int letterIndex, int numLetters);
    /// Highlights the letter after `delay`. All letters stay lit until the last has appeared.
    platform::Task<void> PlayCellRevealedFeedback(std::chrono::milliseconds delay,
                                                  std::chrono::milliseconds longestDelay);

    void OnPointerClick(platform::PointerEvent& event) override;

private:
    void OnDisabled() override;
    /// Fades the highlight over the cell in and out.
    platform::Task<void> FadeHighlight(std::chrono::milliseconds duration);

    platform::Ref<ClueCell> clues; // null until the cell has shown a clue
    platform::Ref<platform::Node> LetterContainer;
    platform::Ref<StateSwitch> SelectedSwitch, LetterSwitch;
    platform::Ref<platform::Text> EnteredLetter, AnimationEnteredLetter;
    platform::Ref<platform::Node> RevealedMarker;
    platform::Ref<platform::OpacityGroup> AnimationContainer;

    int index = 0;
    std::function<void(int)> onTapped;
    platform::Tween pop;
};

} // namespace client
