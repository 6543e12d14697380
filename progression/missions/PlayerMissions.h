#pragma once

#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/Goals.h"
#include "ui/BaseDialog.h"

namespace client {

struct Features;
/// A few small tasks for who is new. They pay by themselves; when all are done, one reward follows, and they are gone.
void RegisterMissions(Features& features);

/// In the order in which they are shown; none once that reward is on its way.
game::OpenGoals GetPlayerMissions();
/// Whether that reward waits for him at home.
bool IsMissionsRewardDue();

/// A row for each, wherever they are shown; home's card has two, for the next ones.
class PlayerMissionsUI : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    void Setup();
    /// On home's card: all of them, and a match to begin with.
    void OnClicked();

    std::vector<platform::Ref<AchievementUI>> achievementUIs;
};

/// Among the matches: a mark for each, ticked one after the other as they are done.
class PlayerMissionMatchListItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }
    void Refresh();
    platform::Task<void> AnimateLastCheckmark(platform::Ref<platform::Image> mark);
    void OnClicked();

    std::vector<platform::Ref<platform::Image>> checkmarksIncomplete, checkmarksComplete;
    platform::Ref<platform::Text> nextText; // what there is to do
    std::optional<int> shownDone;
};

class PlayerMissionsDialog : public AnswerDialog<bool> {
public:
    /// Whether the player wants to begin.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnPlayNowClicked() { CloseWith(true); }
};

} // namespace client
