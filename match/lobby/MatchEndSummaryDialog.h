#pragma once

#include "match/lobby/EndedMatches.h"
#include "match/lobby/MatchEndViews.h"
#include "ui/BaseDialog.h"

namespace client {

/// How the matches ended that nobody has looked at, and what that means for the streaks, which can be kept for coins.
/// One match is told with both players; of more there is a list for each board size. However the dialog is closed, the
/// player has seen it then, and the matches count like those that he was there for.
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
    platform::Ref<StateSwitch> containerStateSwitch; // single, list
    platform::Ref<StateSwitch> buttonStateSwitch;    // save_single, save, continue
    std::vector<platform::Ref<platform::Text>> keepStreakCostText;
    bool playerSavedStreaks = false, isBooked = false;
};

} // namespace client
