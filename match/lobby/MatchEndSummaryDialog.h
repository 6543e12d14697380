#pragma once

#include "match/lobby/EndedMatches.h"
#include "match/lobby/MatchEndViews.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shows the results of matches whose end the player has not seen yet.
class MatchEndSummaryDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(std::vector<Match> completedMatches);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void SetSelectedDifficulty(const std::string& difficulty);
    void OnSaveStreakClicked();

    EndedMatches ended;
    platform::Ref<platform::Text> totalText;
    platform::Ref<ScrollingListMultiView> list;
    std::vector<platform::Ref<MatchEndTabButton>> tabButtons; // small boards first
    platform::Ref<SingleMatchEnd> single;
    platform::Ref<StateSwitch> containerStateSwitch; // states: single, list
    platform::Ref<StateSwitch> buttonStateSwitch;    // states: save_single, save, continue
    std::vector<platform::Ref<platform::Text>> keepStreakCostText;
    bool playerSavedStreaks = false, isRecorded = false;
};

} // namespace client
