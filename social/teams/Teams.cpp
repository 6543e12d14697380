#include "social/teams/Teams.h"

#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "social/teams/CreateEditTeamDialog.h"
#include "social/teams/EditTeamMemberDialog.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamChatView.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamEvents.h"
#include "social/teams/TeamInfoDialog.h"
#include "social/teams/TeamRoster.h"
#include "social/teams/TeamRules.h"
#include "social/teams/TeamSearch.h"
#include "social/teams/TeamsTutorialDialog.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"

namespace client {

void RegisterTeams(Features& features) {
    game::AddTeamCommands(*features.commands);
    features.SocialManager(ServiceLocator::Teams);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::Teams, &GameTeamManager::Update);
    features.AtSessionStart(ServiceLocator::Teams, &GameTeamManager::OnSessionStart);
    features.SocialManager(ServiceLocator::TeamEventManager);
    features.AtSessionStart(ServiceLocator::TeamEventManager, &TeamEventManager::OnSessionStart);
    features.Widget<HelpRequestCell>();
    features.Widget<TeamCell>();
    features.Widget<TeamChatView>();
    features.Widget<TeamEmblem>();
    features.Widget<TeamEmblemOptionCell>();
    features.Widget<TeamEventView>();
    features.Widget<TeamMemberCell>();
    features.Widget<TeamRankingCell>();
    features.Widget<TeamRequestsPage>();
    features.Widget<TeamRosterPage>();
    features.Widget<TeamSearchPage>();
    features.Layout<CreateEditTeamDialog>("UI/Dialogs/CreateEditTeamDialog");
    features.Layout<EditTeamMemberDialog>("UI/Dialogs/EditTeamMemberDialog");
    features.Layout<TeamDialog>("UI/Dialogs/TeamsDialog");
    features.Layout<TeamEmblemSelectionDialog>("UI/Dialogs/TeamEmblemSelectionDialog");
    features.Layout<TeamInfoDialog>("UI/Dialogs/TeamInfoDialog");
    features.Layout<TeamsTutorialDialog>("UI/Dialogs/TeamsTutorialDialog");

    HomeEntries& home = HomeEntries::Get();
    home.AddButton(HomeShortcut::Team, {.icon = "Art/Icons/Flag",
                                        .textKey = "team_title",
                                        .open = [] { WrapErrors(TeamDialog::Display()); },
                                        .isVisible = &GameTeamManager::IsAvailable,
                                        .badge = [] { return ServiceLocator::Teams->CountPendingTeamActions(); }});
    home.AddDestination(game::KnownETs::FeatureTeams, [](const std::string&) {
        if (GameTeamManager::IsAvailable()) WrapErrors(TeamDialog::Display());
    });
}

} // namespace client
