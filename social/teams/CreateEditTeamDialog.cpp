#include "social/teams/CreateEditTeamDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "protocol/Limits.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamRequests.h"
#include "social/teams/TeamRules.h"
#include "state/FeatureHooks.h"
#include "state/Levels.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/OutOfPremium.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/FlyUpText.h"

#include <unicode/unistr.h>

namespace client {

using platform::Task;

namespace {

/// Returns the text key of the error in a team's name; null if the name is valid.
const char* FindTeamNameErrorKey(const std::string& name) {
    const int length = icu::UnicodeString::fromUTF8(name).length();
    return length == 0                                ? "guild_error_team_name_empty"
           : length < game::Limits::MinTeamNameLength ? "guild_error_team_name_too_short"
           : length > game::Limits::MaxTeamNameLength ? "guild_error_team_name_too_long"
           : name.contains('#')                       ? "team_error_name_sign"
                                                      : nullptr;
}

bool IsNameError(int error) {
    return error >= TeamError::NameTooShort && error <= TeamError::NameChangedTooRecently &&
           error != TeamError::NotAllowed;
}

} // namespace

Task<bool> CreateEditTeamDialog::Display(std::optional<Team> existingTeam) {
    return ShowForAnswer<bool>("UI/Dialogs/CreateEditTeamDialog", std::move(existingTeam));
}

void CreateEditTeamDialog::Describe(platform::Description& d) {
    using Dialog = CreateEditTeamDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::TeamNameInput, &Dialog::TeamNameError, &Dialog::RequiredLevel, &Dialog::TeamCreateCostLabel,
           &Dialog::HeaderLabel, &Dialog::LevelChoice, &Dialog::SaveButton, &Dialog::CreateButton, &Dialog::AutoJoin,
           &Dialog::TeamBadge, &Dialog::OnTeamBadgeClicked, &Dialog::OnRequiredLevelLeftClicked,
           &Dialog::OnRequiredLevelRightClicked, &Dialog::OnSaveClicked>();
}

void CreateEditTeamDialog::Show() {
    const auto& existing = GetSubject<std::optional<Team>>();
    const game::LivePlayer& player = *GameState::Player;
    TeamNameError->SetText("");
    // Closes the dialog as soon as the player has a team: another team may accept the player, or an earlier request to
    // create one may succeed late.
    if (IsNew())
        ServiceLocator::Teams->Service().changed.Add(*this, [this] {
            if (!isBusy && ServiceLocator::Teams->MyTeam()) Close();
        });
    SaveButton->SetActive(!IsNew());
    CreateButton->SetActive(IsNew());
    HeaderLabel->SetText(Loc::alize(IsNew() ? "guild_create_header" : "guild_edit_header"));
    const game::Requirement* cost = game::TeamCreateCost(player);
    TeamCreateCostLabel->SetText(FormatNumber(cost ? cost->check_amount() : 0));

    for (const int level : game::Tuning(player).teams().level_requirement_thresholds())
        if (level <= game::PlayerLevel(player)) minLevelChoices.push_back(level);
    // Also offer the minimum level that the team has now.
    if (existing && existing->MinLevel > 0) minLevelChoices.push_back(existing->MinLevel + 1);
    std::ranges::sort(minLevelChoices);
    minLevelChoices.erase(std::ranges::unique(minLevelChoices).begin(), minLevelChoices.end());
    LevelChoice->SetActive(minLevelChoices.size() > 1);
    const int currentLevel = existing && existing->MinLevel > 0 ? existing->MinLevel + 1 : 0;
    SelectLevel(int(std::ranges::find(minLevelChoices, currentLevel) - minLevelChoices.begin()));

    if (existing) {
        TeamNameInput->SetText(TeamNameWithoutSuffix(existing->TeamName));
        AutoJoin->SetIsOn(existing->JoinPolicy == TeamJoinPolicy::TeamPolicyOpen);
        SelectEmblem(existing->Emblem);
    } else if (const auto& emblems = ServiceLocator::Teams->Service().EmblemOptions(); !emblems.empty()) {
        SelectEmblem(emblems[std::size_t(platform::ToUnixTime(GameTime::Now())) % emblems.size()]);
    }
}

void CreateEditTeamDialog::SelectLevel(int index) {
    levelIndex = (index + int(minLevelChoices.size())) % int(minLevelChoices.size());
    const int level = minLevelChoices[std::size_t(levelIndex)];
    form.MinLevel = std::max(0, level - 1);
    RequiredLevel->SetText(level < 1 ? Loc::alize("guild_join_min_level_any")
                                     : Loc::alize("guild_join_min_level_plus", {{"levelAmount", FormatNumber(level)}}));
}

Task<void> CreateEditTeamDialog::BeginBadgeSelection() {
    SelectEmblem(co_await TeamEmblemSelectionDialog::Display(form.Emblem));
}

void CreateEditTeamDialog::SelectEmblem(std::string name) {
    form.Emblem = std::move(name);
    TeamBadge->ShowEmblem(form.Emblem);
}

Task<void> CreateEditTeamDialog::Save() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    form.Name = std::string(Trim(TeamNameInput->GetText()));
    form.Policy = AutoJoin->IsOn() ? TeamJoinPolicy::TeamPolicyOpen : TeamJoinPolicy::TeamPolicyApproval;
    const char* nameErrorKey = FindTeamNameErrorKey(form.Name);
    TeamNameError->SetText(nameErrorKey ? Loc::alize(nameErrorKey) : "");
    if (nameErrorKey) co_return;

    const bool isNew = IsNew();
    const game::Requirement* cost = isNew ? game::TeamCreateCost(*GameState::Player) : nullptr;
    game::RequirementList costList;
    if (cost) *costList.Add() = *cost;
    if (!game::CheckCosts(*GameState::Player, costList, GameTime::Now())) {
        if (co_await DisplayOutOfPremium({*cost}, cost->check_subject_id()))
            co_await game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
        co_return;
    }
    GameTeamManager& teams = *ServiceLocator::Teams;
    const int error =
        co_await WithLoadingScreen(isNew ? teams.CreateTeam(form) : teams.EditTeam(form),
                                   Loc::alize(isNew ? "guild_create_loading_screen" : "guild_edit_loading_screen"));
    if (IsNameError(error)) {
        TeamNameError->SetText(DescribeTeamError(error));
    } else if (error && isNew && teams.MyTeam()) {
        CloseWith(true); // the player has a team despite the error, and the page below this dialog shows it
    } else if (error) {
        co_await AlertDialog::DisplayFailure(Loc::alize("alert_generic_error_header"), DescribeTeamError(error));
    } else {
        if (isNew) {
            PlayClip("LevelComplete");
            WrapErrors(FlyUpText::PlayGeneric(
                Loc::alize("guild_create_splash", {{"guildName", EscapeUntrustedText(form.Name, 40)}})));
        }
        CloseWith(true);
    }
}

// --- Emblems

namespace {
struct TeamEmblemOptionCellData : GridCellData {
    std::string Option;
};
} // namespace

void TeamEmblemOptionCell::Describe(platform::Description& d) {
    d.Bind<&TeamEmblemOptionCell::Emblem, &TeamEmblemOptionCell::SelectedState, &TeamEmblemOptionCell::OnClick>();
}

void TeamEmblemOptionCell::OnNewDataReceived() {
    const std::string& option = DataAs<TeamEmblemOptionCellData>().Option;
    Emblem->ShowEmblem(option);
    SelectedState->SetActive(node->GetUpwards<TeamEmblemSelectionDialog>()->selectedEmblem == option);
}

void TeamEmblemOptionCell::OnClick() {
    node->GetUpwards<TeamEmblemSelectionDialog>()->selectedEmblem = DataAs<TeamEmblemOptionCellData>().Option;
    ContainingView().Refresh();
}

Task<std::string> TeamEmblemSelectionDialog::Display(std::string currentSelection) {
    return ShowForAnswer<std::string>("UI/Dialogs/TeamEmblemSelectionDialog", std::move(currentSelection));
}

void TeamEmblemSelectionDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&TeamEmblemSelectionDialog::EmblemOptions, &TeamEmblemSelectionDialog::OnOkClicked>();
}

void TeamEmblemSelectionDialog::Show() {
    answer = selectedEmblem = GetSubject<std::string>();
    EmblemOptions->Init();
    GridItems options;
    for (const std::string& name : ServiceLocator::Teams->Service().EmblemOptions()) {
        const auto option = std::make_shared<TeamEmblemOptionCellData>();
        option->Option = name;
        options.push_back(option);
    }
    EmblemOptions->Populate(std::move(options));
}

} // namespace client
