#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// What a finished board came to.
class SoloGameOverDialog : public AnswerDialog<bool> {
public:
    /// False when the player wants to see the board once more.
    static platform::Task<bool> Display(game::SoloBoardId board);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<bool> {
        game::SoloBoardId Board;
    };
    void Show() override;
    void ShowStreak();

    void OnTapToContinue() { Close(); }
    void OnViewBoard() { CloseWith(false); }

    platform::Ref<StateSwitch> DialogState;
    std::vector<platform::Ref<platform::Node>> StarsFilled;
    platform::Ref<platform::Text> TimeLabel, RewardItems, StreakAmountLabel;
    platform::Ref<platform::Node> StreakContainer;
};

} // namespace client
