#pragma once

#include "platform/widgets/TextField.h"
#include "platform/widgets/Toggle.h"
#include "services/social/teams/TeamManager.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

class TeamEmblem;

/// Creates a team, or edits the player's team.
class CreateEditTeamDialog : public AnswerDialog<bool> {
public:
    /// Edits `existingTeam`, or creates a team if it is empty. Returns whether the team was created or changed.
    static platform::Task<bool> Display(std::optional<Team> existingTeam);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    bool IsNew() const { return !GetSubject<std::optional<Team>>(); }
    void SelectLevel(int index);
    void OnTeamBadgeClicked() { WrapErrors(BeginBadgeSelection()); }
    platform::Task<void> BeginBadgeSelection();
    void SelectEmblem(std::string name);
    void OnRequiredLevelLeftClicked() { SelectLevel(levelIndex - 1); }
    void OnRequiredLevelRightClicked() { SelectLevel(levelIndex + 1); }
    void OnSaveClicked() { WrapErrors(Save()); }
    platform::Task<void> Save();

    platform::Ref<platform::TextField> TeamNameInput;
    platform::Ref<platform::Text> TeamNameError, RequiredLevel, TeamCreateCostLabel, HeaderLabel;
    platform::Ref<platform::Node> LevelChoice, SaveButton, CreateButton;
    platform::Ref<platform::Toggle> AutoJoin;
    platform::Ref<TeamEmblem> TeamBadge;
    TeamForm form;
    /// The minimum levels that the player can choose for new members; 0 admits all players. Levels are counted from 1,
    /// as on the screen.
    std::vector<int> minLevelChoices = {0};
    int levelIndex = 0;
    bool isBusy = false;
};

/// A team emblem to choose.
class TeamEmblemOptionCell : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClick();

    platform::Ref<TeamEmblem> Emblem;
    platform::Ref<platform::Node> SelectedState;
};

/// Lets the player choose a team emblem. Returns the current emblem if the player closes the dialog without a choice.
class TeamEmblemSelectionDialog : public AnswerDialog<std::string> {
public:
    static platform::Task<std::string> Display(std::string currentSelection);
    static void Describe(platform::Description& d);

private:
    friend TeamEmblemOptionCell;
    void Show() override;
    void OnOkClicked() { CloseWith(selectedEmblem); }

    platform::Ref<ScrollingGridView> EmblemOptions;
    std::string selectedEmblem;
};

} // namespace client
