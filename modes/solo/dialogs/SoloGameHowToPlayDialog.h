#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Explains how to solve a board, and that a fast solution earns more stars. In the quest, warns instead that leaving
/// the board loses it.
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
    /// Shows the time limits and the league points for the stars at a difficulty. Returns false if the content does not
    /// define the time limits.
    bool Render(const DifficultyUi& ui, const std::string& difficulty);

    platform::Ref<platform::Text> title, howTo, aim;
    /// Nodes that are hidden if they do not apply: `starTimes` about time limits, `cups` about league points.
    std::vector<platform::Ref<platform::Node>> starTimes, cups;
    platform::Ref<StateSwitch> MetaSwitch;
    DifficultyUi EasyDifficulty, MediumDifficulty, HardDifficulty;
};

} // namespace client
