#pragma once

#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/Goals.h"
#include "ui/BaseDialog.h"

namespace client {

struct Features;
/// Registers the missions: a few small tasks for new players. They pay automatically. After the last one there is a
/// final reward, and they disappear.
void RegisterMissions(Features& features);

/// Returns the missions in display order; none once the final reward is due.
game::OpenGoals GetPlayerMissions();
/// Whether the final reward waits on the home screen.
bool IsMissionsRewardDue();

/// A row for each mission. The card on the home screen has only two rows, for the next ones.
class PlayerMissionsUI : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    void Setup();
    /// Opens the dialog with all missions.
    void OnClicked();

    std::vector<platform::Ref<AchievementUI>> achievementUIs;
};

/// The missions in the match list, with a check mark for each one that is done.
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
    platform::Ref<platform::Text> nextText; // the next mission
    std::optional<int> shownDoneCount;
};

class PlayerMissionsDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player wants to start a match.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnPlayNowClicked() { CloseWith(true); }
};

} // namespace client
