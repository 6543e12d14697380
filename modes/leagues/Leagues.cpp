#include "modes/leagues/Leagues.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/rules/LeagueHooks.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueActionsDialog.h"
#include "modes/leagues/LeagueBooster.h"
#include "modes/leagues/LeagueBoosterDialog.h"
#include "modes/leagues/LeagueDivisionsDialog.h"
#include "modes/leagues/LeagueHudButton.h"
#include "modes/leagues/LeagueRewardsDialog.h"
#include "modes/leagues/LeagueTutorialDialog.h"
#include "modes/leagues/LeagueView.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/RequirementValues.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/Reminders.h"
#include "ui/tabs/TabButton.h"

namespace client {

using namespace std::chrono_literals;

namespace {

GameLeagueManager* Manager() { return ServiceLocator::Leagues.get(); }

std::optional<LeagueStandings> FindStandings() {
    auto board = Manager() && GameLeagueManager::IsOpen() ? GameLeagueManager::Service().Standings() : std::nullopt;
    const LeagueTier* tier = board ? GameLeagueManager::Service().CurrentTier() : nullptr;
    return tier ? std::optional(LeagueStandings{std::move(*board), *tier}) : std::nullopt;
}

int IsInLeague(const game::LivePlayer&, const game::Requirement& requirement, platform::Time) {
    const auto& social = ServiceLocator::Social;
    return social && social->Leagues && social->Leagues->Rules() &&
           social->Me().CurrentLeague == requirement.check_subject();
}

void GiveLeaguePoints(game::LivePlayer&, const game::Grant& grant, platform::Time, const game::GrantContext&,
                      game::GrantResult& result) {
    if (!Manager() || !GameLeagueManager::CanEarn()) return;
    if (grant.grant_subject().empty())
        Manager()->GivePoints(grant.grant_amount(), "");
    else
        Manager()->LogLeagueAction(grant.grant_subject(), 1);
    result.Add(grant);
}

// --- Local notifications

void ScheduleIfFuture(const ScheduleReminder& schedule, platform::Time at, const char* key) {
    if (at > ServiceLocator::Time->GetGameTime(false)) schedule(at, "", Loc::alize(game::Notifications, key));
}
platform::Time EndOfJoinedSeason() {
    const bool hasLeague = GameLeagueManager::IsOpen() && GameLeagueManager::Service().IsRegistered();
    return hasLeague ? GameLeagueManager::Service().SeasonEnd() : platform::Time();
}
/// Returns the time of the reminder: 17:00 local time, 19 to 43 hours before the season ends.
platform::Time AfternoonBeforeSeasonEnd() {
    const platform::Time end = EndOfJoinedSeason();
    if (end == platform::Time()) return end;
    return platform::FromLocalTime(platform::GetStartOfDay(platform::ToLocalTime(end - 36h)) + 17h);
}

void AddReminders() {
    LocalNotifManager::Get().Add(
        {.StatsId = "leagues",
         .StatsAdditional = "ended",
         .Schedule =
             [](const ScheduleReminder& schedule) { ScheduleIfFuture(schedule, EndOfJoinedSeason(), "league_ended"); },
         .Feature = game::KnownETs::FeatureLeagues});
    LocalNotifManager::Get().Add({.StatsId = "leagues",
                                  .StatsAdditional = "ending",
                                  .Schedule =
                                      [](const ScheduleReminder& schedule) {
                                          ScheduleIfFuture(schedule, AfternoonBeforeSeasonEnd(), "league_ending_soon");
                                      },
                                  .Feature = game::KnownETs::FeatureLeagues});
}

// --- Entries at home

/// Claims the prize of an ended season, and shows the season's result. Returns false if there is no unclaimed season.
platform::Task<bool> ShowLastSeason() {
    const auto season = Manager() ? Manager()->GetFirstUnclaimedReward() : std::nullopt;
    if (!season) co_return false;
    co_return co_await LeagueRewardsDialog::Display(*season, true);
}

void RegisterLeagueHomeEntries() {
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<TabButton>(HomeTab::Leagues, "UI/Lobby/Tabs/Leagues", &GameLeagueManager::IsUnlocked);
    home.AddEntry<LeagueHudButton>(HomeShortcut::League, "UI/Leagues/LeagueHudButton", &GameLeagueManager::IsOpen);
    home.AddScreen<LeagueScreenView>(LeagueScreenView::ScreenId, "UI/Leagues/LeagueScreenView");
    home.AddPrompt(HomePrompt::EndedLeague, [](HomeArrival) { return ShowLastSeason(); });
    home.AddDestination(game::KnownETs::FeatureLeagues, &ShowLeague);
    PlannedPrompts::Get().Add(
        game::KnownETs::FeatureLeagues,
        {.isAvailable =
             [](const std::string&) { return Manager() && Manager()->GetFirstUnclaimedReward().has_value(); },
         .show = []() -> platform::Task<bool> {
             RecordPrompt(PromptKind::Due); // starts the cooldown that delays other prompts at home
             co_return co_await ShowLastSeason();
         },
         .isRateLimited = false,
         .after = AfterPrompt::Nothing});
}

} // namespace

void RegisterLeagues(Features& features) {
    game::AddLeagueBoosterCommands(*features.commands);
    features.SocialManager(ServiceLocator::Leagues);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::Leagues, &GameLeagueManager::Update);
    features.Widget<LeagueActionLineItem>();
    features.Widget<LeagueBadgeView>();
    features.Widget<LeagueBreakerListItem>();
    features.Widget<LeagueDivisionLineItem>();
    features.Widget<LeagueLeaderboardCell>();
    features.Widget<LeagueTierListItem>();
    features.Widget<LeaguesTabBadge>();
    features.Layout<LeagueActionsDialog>("UI/Leagues/LeagueActionsDialog");
    features.Layout<LeagueBoosterDialog>("UI/Leagues/LeagueBoosterDialog");
    features.Layout<LeagueBoosterTier>("UI/Leagues/LeagueBoosterTier");
    features.Layout<LeagueDivisionsDialog>("UI/Leagues/LeagueDivisionsDialog");
    features.Layout<LeagueListView>("UI/Leagues/LeagueListView");
    features.Layout<LeagueRewardsDialog>("UI/Leagues/LeagueRewardsDialog");
    features.Layout<LeagueRewardsDialog>("UI/Leagues/LeagueRewardsDialogVariant");
    features.Layout<LeagueTutorialDialog>("UI/Leagues/LeaguesTutorialDialog");
    features.Layout<LeagueView>("UI/Leagues/LeagueView");

    game::FeatureHooks::LogLeagueAction = [](const std::string& action, int count) {
        if (Manager()) Manager()->LogLeagueAction(action, count);
    };
    game::FeatureHooks::GetLeaguePointsForAction = [](const std::string& action, int count) {
        return Manager() ? Manager()->GetLeaguePointsForAction(action, count, false) : 0;
    };
    LeagueHooks::FindStandings = &FindStandings;
    LeagueHooks::OfferBooster = &ShowLeagueBoosters;
    LeagueHooks::AddPoints = [](int points) {
        if (Manager()) Manager()->AddPoints(points);
    };
    PlayerProfilePic::LeagueOfBot = [](std::int64_t bot) {
        return Manager() && GameLeagueManager::CanEarn() ? Manager()->GetBotLeague(bot) : std::string();
    };
    game::RegisterRequirement(game::LeagueTierRequirement, &IsInLeague);
    game::RegisterGrant(game::LeagueScoreGrant, &GiveLeaguePoints);
    AddReminders();
    RegisterLeagueHomeEntries();
}

} // namespace client
