#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Explains solo boards and their aim: stars for a fast solution, or staying in the quest.
class SoloGameHowToPlayDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::SoloBoard::Type board = game::SoloBoard::Normal);
    static void Describe(platform::Description& d);

private:
    struct DifficultyUi {
        platform::Ref<platform::Text> TwoStarTimeLabel, ThreeStarTimeLabel;
        std::vector<platform::Ref<platform::Text>> LeagueCupAmounts; // for one star, for two, for three
        static void Describe(platform::Description& d) {
            d.Bind<&DifficultyUi::TwoStarTimeLabel, &DifficultyUi::ThreeStarTimeLabel,
                   &DifficultyUi::LeagueCupAmounts>();
        }
    };

    void Show() override;
    /// Shows the time limits for a difficulty. Returns false if the content has none.
    bool Render(const DifficultyUi& ui, const std::string& difficulty);

    platform::Ref<platform::Text> title, howTo, aim;
    std::vector<platform::Ref<platform::Node>> starTimes, cups; // paragraphs on star times, and on league points
    platform::Ref<StateSwitch> MetaSwitch;
    DifficultyUi EasyDifficulty, MediumDifficulty, HardDifficulty;
};

} // namespace client
