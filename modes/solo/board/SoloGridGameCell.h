#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/input/PointerEvents.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/clues/ClueCell.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// One cell of a solo board: clues, a letter, or nothing. It only shows.
class SoloGridGameCell : public platform::Component, public platform::PointerClickHandler {
public:
    static void Describe(platform::Description& d);

    enum class Selection { None, Highlight, Select };

    void Init(const game::SoloBoard& board, int index, std::function<void(int index)> onTapped);
    int CellIndex() const { return index; }
    /// The letter as the board has it now.
    void Render(const game::SoloBoard& board);
    void SetSelection(Selection selection);

    // --- Moments. The letters of a word light up one after the other, and all go out together.
    void PlayEnterLetterTween();
    platform::Task<void> PlayHintSolvedFeedback(int letterIndex, int numLetters);
    /// The letter fades in after the delay; all of them stay until the last has come.
    platform::Task<void> PlayCellRevealedFeedback(std::chrono::milliseconds delay,
                                                  std::chrono::milliseconds longestDelay);

    void OnPointerClick(platform::PointerEvent& event) override;

private:
    void OnDisabled() override;
    /// The light over the cell, with its letter.
    platform::Task<void> Light(std::chrono::milliseconds stays);

    platform::Ref<ClueCell> clues; // none until the cell has held one
    platform::Ref<platform::Node> LetterState;
    platform::Ref<StateSwitch> SelectedSwitch, LetterSwitch;
    platform::Ref<platform::Text> EnteredLetter, AnimationEnteredLetter;
    platform::Ref<platform::Node> RevealedMarker;
    platform::Ref<platform::OpacityGroup> AnimationContainer;

    int index = 0;
    std::function<void(int)> onTapped;
    platform::Tween pop;
};

} // namespace client
