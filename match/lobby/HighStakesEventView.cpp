#include "match/lobby/HighStakesEventView.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/stakes/StarsEvent.h"
#include "services/social/SocialManager.h"
#include "social/ranking/Leaderboards.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

void HighStakesEventView::Describe(platform::Description& d) {
    d.Bind<&HighStakesEventView::MyScore, &HighStakesEventView::TimeRemaining, &HighStakesEventView::TimeLeft,
           &HighStakesEventView::OnTap>();
}

void HighStakesEventView::Render() {
    const auto event = FindStarsEvent();
    node->SetActive(event.has_value());
    if (!event) return;
    ObserveRun(*this, &CurrentStarsEvent, [this] { Render(); });
    MyScore->SetText("0");
    TimeLeft->Stop();
    if (event->HasEnded())
        TimeRemaining->SetText(Loc::alize("stakes_event_over"));
    else
        TimeLeft->Show({.End = event->EndsOn, .Format = &TimeLeftLabel::TwoParts});
    WrapErrors(LoadScore());
}

platform::Task<void> HighStakesEventView::LoadScore() {
    const auto event = FindStarsEvent();
    const auto ranking = co_await ServiceLocator::Social->Events->GetLeaderboardForEvent(*event);
    if (ranking && ranking->Me) MyScore->SetText(FormatNumber(int(ranking->Me->Score)));
}

void HighStakesEventView::OnTap() {
    const auto event = FindStarsEvent();
    if (HasLeaderboards())
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureLeaderboard, "event");
    else if (event && LeaderboardView::ShowRules)
        WrapErrors(LeaderboardView::ShowRules(*event));
}

bool HasLeaderboards() { return HomeEntries::Get().FindVisible(HomeShortcut::Leaderboards); }

void OpenLeaderboards() {
    if (HasLeaderboards()) HomeEntries::Get().OpenFeature(game::KnownETs::FeatureLeaderboard, "gems_earned_real");
}

} // namespace client
