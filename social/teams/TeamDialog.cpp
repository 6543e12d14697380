#include "social/teams/TeamDialog.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "services/social/SocialManager.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamEvents.h"
#include "social/teams/TeamInfoDialog.h"
#include "social/teams/TeamsTutorialDialog.h"
#include "state/Feature.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/Doober.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::Task;

namespace {

constexpr int maxFlyingCoins = 10;

Task<void> FlyCoin(platform::Ref<platform::Node> from, platform::Ref<platform::Node> to, int number) {
    co_await platform::Wait(std::chrono::milliseconds(100 * number));
    if (from && to) co_await Doober::Spawn(from, to, true, game::KnownETs::Coins);
}

} // namespace

Task<bool> TeamDialog::Display() {
    if (TeamsTutorialDialog::ShouldDisplay()) co_await TeamsTutorialDialog::Display();
    co_return co_await ShowForAnswer<bool>("UI/Dialogs/TeamsDialog");
}

void TeamDialog::Describe(platform::Description& d) {
    using Dialog = TeamDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Tabs, &Dialog::ChatTab, &Dialog::RequestsTab, &Dialog::EventTab, &Dialog::TitleLabel,
           &Dialog::Emblem, &Dialog::Coins, &Dialog::below, &Dialog::OnInfoClicked, &Dialog::OnHelpClicked>();
}

void TeamDialog::Show() {
    Feature::MarkOpened(game::KnownETs::FeatureTeams);
    answer = true;
    Coins->Init(game::KnownETs::Coins);
    ServiceLocator::Teams->Service().changed.Add(*this, &TeamDialog::OnTeamChanged);
    OnTeamChanged();
}

void TeamDialog::ShowTabs() {
    const GameTeamManager& teams = *ServiceLocator::Teams;
    const Team* team = teams.MyTeam();
    ChatTab->SetVisible(team &&
                        (ServiceLocator::Social->Chat->Enabled() || ServiceLocator::Teams->Service().TeamChat()));
    RequestsTab->SetVisible(team && teams.CurrentPlayerIsAtLeastOfficer());
    RequestsTab->SetBadge(false, team ? int(team->PendingRequests.size()) : 0);
    EventTab->SetVisible(team && ServiceLocator::TeamEventManager->FindEvent());
}

void TeamDialog::OnTeamChanged() {
    const Team* team = ServiceLocator::Teams->MyTeam();
    const std::int64_t teamId = team ? team->TeamId : 0;
    TitleLabel->SetText(team ? EscapeUntrustedText(TeamNameWithoutSuffix(team->TeamName), 40)
                             : Loc::alize("team_find"));
    Emblem->LoadEmblem(teamId, team ? team->Emblem : "");
    ShowTabs();
    if (std::exchange(shownTeamId, teamId) == teamId && Tabs->ActiveTab() && Tabs->ActiveTab()->IsVisible()) {
        Tabs->RefreshTabStates();
        if (auto* page = dynamic_cast<TeamPage*>(Tabs->ActiveTab()->Contents.Get())) page->Render();
        return;
    }
    Tabs->TearDown();
    Tabs->Init(!team ? TabNameSearch : ChatTab->IsVisible() ? TabNameChat : TabNameMyTeam);
}

void TeamDialog::OnInfoClicked() {
    if (const Team* team = ServiceLocator::Teams->MyTeam()) WrapErrors(TeamInfoDialog::Display(team->ToSummary()));
}

void TeamDialog::OnHelpClicked() { WrapErrors(TeamsTutorialDialog::Display()); }

void TeamDialog::ReduceHeight(float height) {
    if (!below) return;
    below->SetSizeDelta({0, std::max(0.f, height)});
    below->Parent()->LayoutNow(); // needed before the pages measure how much space they have
}

void TeamDialog::AnimateCoinsToCounter(platform::Ref<platform::Node> from, int amount) {
    if (amount < 1) return;
    PlayClip("CashRegister");
    for (int i = 0; i < std::min(amount, maxFlyingCoins); ++i) WrapErrors(FlyCoin(from, Coins->node, i));
}

} // namespace client
