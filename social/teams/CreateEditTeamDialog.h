#pragma once

#include "platform/widgets/TextField.h"
#include "platform/widgets/Toggle.h"
#include "services/social/teams/TeamManager.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

class TeamEmblem;

/// Creates a team, or edits the player's own.
class CreateEditTeamDialog : public AnswerDialog<bool> {
public:
    /// Creates a team if there is none. Returns whether it was created or changed.
    static platform::Task<bool> Display(std::optional<Team> existingTeam);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    bool IsNew() const { return !GetSubject<std::optional<Team>>(); }
    void ShowLevel(int index);
    void OnTeamBadgeClicked() { WrapErrors(BeginBadgeSelection()); }
    platform::Task<void> BeginBadgeSelection();
    void SelectEmblem(std::string name);
    void OnRequiredLevelLeftClicked() { ShowLevel(levelIndex - 1); }
    void OnRequiredLevelRightClicked() { ShowLevel(levelIndex + 1); }
    void OnSaveClicked() { WrapErrors(Save()); }
    platform::Task<void> Save();

    platform::Ref<platform::TextField> TeamNameInput;
    platform::Ref<platform::Text> TeamNameError, RequiredLevel, TeamCreateCostLabel, HeaderLabel;
    platform::Ref<platform::Node> LevelChoice, SaveButton, CreateButton;
    platform::Ref<platform::Toggle> AutoJoin;
    platform::Ref<TeamEmblem> TeamBadge;
    TeamForm form;
    std::vector<int> levels = {0}; // selectable minimum levels, from 1; 0: any
    int levelIndex = 0;
    bool isBusy = false;
};

/// One of the emblems that teams may have.
class TeamEmblemOptionCell : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClick();

    platform::Ref<TeamEmblem> Emblem;
    platform::Ref<platform::Node> SelectedState;
};

/// Returns the chosen emblem, or the current one if the dialog is closed without a choice.
class TeamEmblemSelectionDialog : public AnswerDialog<std::string> {
public:
    static platform::Task<std::string> Display(std::string currentSelection);
    static void Describe(platform::Description& d);

private:
    friend TeamEmblemOptionCell;
    void Show() override;
    void OnOkClicked() { CloseWith(selected); }

    platform::Ref<ScrollingGridView> EmblemOptions;
    std::string selected;
};

} // namespace client
