#pragma once

#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/Goals.h"
#include "ui/BaseDialog.h"

namespace client {

struct Features;
/// Registers the missions, a few small tasks for new players.
void RegisterMissions(Features& features);

/// Returns the missions in display order. Returns none once the player has completed them all.
game::OpenGoals GetPlayerMissions();
/// Whether the reward for completing all missions is waiting for the player on the home screen.
bool IsMissionsRewardDue();

/// The rows of missions, in the missions dialog and on the home screen's card. If there are fewer rows than missions,
/// incomplete missions come first.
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

/// A row of the match list with the text of the next mission, and a check mark for each completed one.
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
    platform::Ref<platform::Text> nextText; // text of the next mission
    std::optional<int> shownDoneCount;
};

class PlayerMissionsDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player has tapped the button to start a match.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnPlayNowClicked() { CloseWith(true); }
};

} // namespace client
