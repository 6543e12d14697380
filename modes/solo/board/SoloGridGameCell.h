#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/input/PointerEvents.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/clues/ClueCell.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class SoloGridGameCell : public platform::Component, public platform::PointerClickHandler {
public:
    static void Describe(platform::Description& d);

    enum class Selection { None, Highlight, Select };

    void Init(const game::SoloBoard& board, int index, std::function<void(int index)> onTapped);
    int CellIndex() const { return index; }
    /// Updates the cell's letter from the board.
    void Render(const game::SoloBoard& board);
    void SetSelection(Selection selection);

    // --- Animations. The letters of a word light up one after the other, and fade out together.
    void PlayEnterLetterTween();
    platform::Task<void> PlayHintSolvedFeedback(int letterIndex, int numLetters);
    /// Lights up the letter after `delay`. All letters fade out together, after the last one has lit up at
    /// `longestDelay`.
    platform::Task<void> PlayCellRevealedFeedback(std::chrono::milliseconds delay,
                                                  std::chrono::milliseconds longestDelay);

    void OnPointerClick(platform::PointerEvent& event) override;

private:
    void OnDisabled() override;
    /// Fades the cell's highlight in, and then out again.
    platform::Task<void> FadeHighlight(std::chrono::milliseconds duration);

    platform::Ref<ClueCell> clues; // created when the cell first shows a clue; null before
    platform::Ref<platform::Node> LetterContainer;
    platform::Ref<StateSwitch> SelectedSwitch, LetterSwitch; // states of LetterSwitch: "normal", "wrong"
    platform::Ref<platform::Text> EnteredLetter, AnimationEnteredLetter;
    platform::Ref<platform::Node> RevealedMarker;
    platform::Ref<platform::OpacityGroup> AnimationContainer;

    int index = 0;
    std::function<void(int)> onTapped;
    platform::Tween letterTween;
};

} // namespace client
