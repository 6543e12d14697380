#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Explains how to solve a board, and the goal: stars for a fast solution or, in the quest, not being eliminated.
class SoloGameHowToPlayDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::SoloBoard::Type boardType = game::SoloBoard::Normal);
    static void Describe(platform::Description& d);

private:
    struct DifficultyUi {
        platform::Ref<platform::Text> TwoStarTimeLabel, ThreeStarTimeLabel;
        std::vector<platform::Ref<platform::Text>> LeagueCupAmounts; // league points for one, two and three stars
        static void Describe(platform::Description& d) {
            d.Bind<&DifficultyUi::TwoStarTimeLabel, &DifficultyUi::ThreeStarTimeLabel,
                   &DifficultyUi::LeagueCupAmounts>();
        }
    };

    void Show() override;
    /// Shows the time limits for the stars at a difficulty. Returns false if the content does not define them.
    bool Render(const DifficultyUi& ui, const std::string& difficulty);

    platform::Ref<platform::Text> title, howTo, aim;
    /// Paragraphs of the text: `starTimes` about time limits, `cups` about league points.
    std::vector<platform::Ref<platform::Node>> starTimes, cups;
    platform::Ref<StateSwitch> MetaSwitch;
    DifficultyUi EasyDifficulty, MediumDifficulty, HardDifficulty;
};

} // namespace client
