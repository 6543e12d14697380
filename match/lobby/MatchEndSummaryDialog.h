#pragma once

#include "match/lobby/EndedMatches.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

/// The matches of one board size, and the streak that they leave.
class MatchEndHeader : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    platform::Ref<platform::Text> HeaderText, streakText;
};

class MatchEndListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    platform::Task<void> Setup();
    platform::Ref<PlayerProfilePic> profilePic;
    platform::Ref<platform::Text> nameText, matchText;
    platform::Ref<StateSwitch> mainStateSwitch; // won, lost
};

/// How the matches ended that nobody has looked at, and what that means for the streaks, which can be kept for coins.
/// However the dialog is closed, the player has seen it then.
class MatchEndSummaryDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(std::vector<Match> completedMatches);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnSaveStreakClicked();

    EndedMatches ended;
    platform::Ref<ScrollingListMultiView> list;
    platform::Ref<StateSwitch> buttonStateSwitch; // save, continue
    platform::Ref<platform::Text> keepStreakCostText;
    bool playerSavedStreaks = false, isBooked = false;
};

} // namespace client
