#include "progression/seasons/SeasonalAchievementsManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "progression/achievements/Goals.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

using game::SeasonRun;

namespace {

bool AreSeasonsUnlocked() {
    return GameState::Player && Feature::IsUnlocked(game::KnownETs::FeatureSeasonalAchievements);
}

game::GoalTrack TrackOf(const SeasonRun& season) {
    return game::TrackOf(*GameState::Player, *season.Record, GameTime::Now());
}

/// Returns the player's last season, if it has ended.
std::optional<SeasonRun> FindEndedSeason() {
    auto season = GameState::Player ? game::CurrentSeason(*GameState::Player) : std::nullopt;
    if (!season || GameTime::Now() < season->End || !Feature::IsUnlocked(season->Etid())) return std::nullopt;
    return season;
}

bool IsForCountry(game::SeasonalAchievementLocale locale) {
    const bool isInUSA = GameState::GeoIp && GameState::GeoIp->country() == "United States";
    return locale == game::SeasonalAchievementLocale_Any || isInUSA == (locale == game::SeasonalAchievementLocale_USA);
}

bool IsFlagSet(const std::string& flag) { return game::CheckFlag(*GameState::Player, flag); }

} // namespace

std::optional<SeasonRun> SeasonalAchievementsManager::GetActiveSeasonalAchievement() const {
    if (!AreSeasonsUnlocked()) return std::nullopt;
    auto season = game::CurrentSeason(*GameState::Player);
    if (!season || !season->IsOn(GameTime::Now()) || !Feature::IsUnlocked(season->Etid())) return std::nullopt;
    if (!season->HasRanking() && TrackOf(*season).IsComplete()) return std::nullopt;
    return season;
}

std::optional<EventInstance> SeasonalAchievementsManager::FindEvent(const SeasonRun& season) const {
    if (!season.HasRanking() || !ServiceLocator::Social || !ServiceLocator::Social->Events) return std::nullopt;
    const auto& boards = GameState::Player->record.seasonal_achievement_state().leaderboards();
    const auto joinedRanking = boards.find(season.Etid());
    const auto current = game::CurrentSeason(*GameState::Player);
    // The record may still contain the ranking of the same season in an earlier year, which does not count.
    const bool hasJoined =
        joinedRanking != boards.end() && current && current->Etid() == season.Etid() && current->Year == season.Year;
    for (const EventInstance& event : ServiceLocator::Social->Events->Catalog()) {
        const bool isMatch = hasJoined
                                 ? event.UniqueId == joinedRanking->second.event_instance_id()
                                 : event.Type == EventType::Seasonal && event.StartsOn <= season.Start &&
                                       event.EndsOn >= season.End &&
                                       Contains(season.Content().valid_event_template_names(), event.TemplateName);
        if (isMatch) return event;
    }
    return std::nullopt;
}

SeasonalAchievementsManager::Standing SeasonalAchievementsManager::StandingIn(const EventInstance& event) const {
    const EventManager& service = *ServiceLocator::Social->Events;
    Standing standing{.Points = service.GetScore(event), .Place = service.GetKnownPlace(event)};
    if (!ranking || rankedEvent != event.UniqueId) return standing;
    for (const auto& member : ranking->Members) // from the highest score down, so the nearest one is assigned last
        if (member.Score > standing.Points) standing.NextToReach = int(member.Score);
    return standing;
}

platform::Task<void> SeasonalAchievementsManager::RefreshRanking(EventInstance event) {
    auto newRanking = co_await ServiceLocator::Social->Events->GetLeaderboardForEvent(event);
    if (!newRanking) co_return;
    ranking = std::move(newRanking);
    rankedEvent = event.UniqueId;
}

// --- From one season to the next

std::optional<SeasonalAchievementsManager::Startable> SeasonalAchievementsManager::FindStartable() const {
    const auto now = GameTime::Now();
    for (const SeasonRun& season : game::SeasonRunsAround(*GameState::Player, now)) {
        if (!season.IsOn(now) || !Feature::IsUnlocked(season.Etid()) || !IsForCountry(season.Content().locale()))
            continue;
        const auto event = FindEvent(season);
        if (!season.HasRanking() || event) return Startable{season, event ? event->UniqueId : -1};
    }
    return std::nullopt;
}

void SeasonalAchievementsManager::CheckAndStartSeasonalAchievement() {
    if (!AreSeasonsUnlocked()) return;
    const auto lastSeason = game::CurrentSeason(*GameState::Player);
    if (lastSeason && lastSeason->IsOn(GameTime::Now()) && Feature::IsUnlocked(lastSeason->Etid())) return;
    // Starts no new season while the home screen still has to offer the rewards or the extra time of the last one.
    if (FindUnclaimedSeason() || ShouldShowExtendDialog()) return;
    const auto startable = FindStartable();
    if (!startable ||
        (lastSeason && lastSeason->Etid() == startable->Season.Etid() && lastSeason->Year == startable->Season.Year))
        return;
    WrapErrors(Enqueue(game::CreateActivateSeasonalAchievementCommand(startable->Season.Etid(), startable->EventId,
                                                                      startable->Season.Year)));
}

std::optional<SeasonRun> SeasonalAchievementsManager::FindUnclaimedSeason() const {
    auto season = FindEndedSeason();
    return season && !season->HasRanking() && TrackOf(*season).HasReward() ? season : std::nullopt;
}

std::optional<SeasonRun> SeasonalAchievementsManager::ShouldShowExtendDialog() const {
    auto season = FindEndedSeason();
    if (!season || season->HasRanking() || IsFlagSet(game::LastChanceFlagOf(season->Etid()))) return std::nullopt;
    return game::LastChanceCost(*GameState::Player, *season, GameTime::Now()) ? season : std::nullopt;
}

std::optional<SeasonRun> SeasonalAchievementsManager::ShouldShowEndedDialog() const {
    auto season = FindEndedSeason();
    if (!season || season->HasRanking() || IsFlagSet(game::EndedFlagOf(season->Etid()))) return std::nullopt;
    // The offer of extra time has priority.
    if (game::LastChanceCost(*GameState::Player, *season, GameTime::Now())) return std::nullopt;
    const auto track = TrackOf(*season);
    return track.Points > 0 && track.ReachedTiers < int(track.TierPoints.size()) ? season : std::nullopt;
}

// --- Local notifications

void SeasonalAchievementsManager::ScheduleLocalNotifications(const ScheduleReminder& schedule,
                                                             std::string_view kind) const {
    if (!AreSeasonsUnlocked()) return;
    const auto now = GameTime::Now();
    const auto scheduleIfDue = [&](std::string_view notificationKind, platform::Time at,
                                   const game::LocalizationKey& text) {
        if (notificationKind == kind && at > now) schedule(at, "", Loc::alize(text));
    };
    for (const SeasonRun& season : game::SeasonRunsAround(*GameState::Player, now)) {
        const auto& content = season.Content();
        if (season.End < now || season.Start - now > std::chrono::days(60) || !Feature::IsUnlocked(season.Etid()))
            continue;
        if (content.has_start_notif()) scheduleIfDue("new", season.Start, content.start_notif());
        // A player who has completed a season without a ranking gets no notifications about its end.
        const auto active = game::CurrentSeason(*GameState::Player);
        const bool isPlayersSeason = active && active->Etid() == season.Etid() && active->Year == season.Year;
        if (isPlayersSeason && !season.HasRanking() && TrackOf(season).IsComplete()) continue;
        for (const auto& notification : content.near_end_notifs())
            scheduleIfDue("ending", season.End - std::chrono::seconds(notification.seconds_before_end()),
                          notification.notif_loc());
        if (content.has_end_notif()) scheduleIfDue("ended", season.End, content.end_notif());
    }
}

std::optional<SeasonRun> ActiveSeason() {
    const auto& seasons = ServiceLocator::SeasonalAchievements;
    return GameState::Player && seasons ? seasons->GetActiveSeasonalAchievement() : std::nullopt;
}

} // namespace client
