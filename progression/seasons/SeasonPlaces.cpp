// Adds seasons to the match list, to the progress bars after turns, and to the home screen.
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "economy/due_rewards/EndedRanking.h"
#include "progression/achievements/GoalDestinations.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "progression/seasons/SeasonViews.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RequirementValues.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/Pace.h"

namespace client {

using game::SeasonRun;
using platform::DetachedTask, platform::Task;

namespace {

SeasonalAchievementsManager* Seasons() {
    return GameState::Player ? ServiceLocator::SeasonalAchievements.get() : nullptr;
}

// --- Rewards of a season that has ended

using Result = SeasonalLeaderboardDialog::Result;

/// Claims the prize for the player's place in the ranking. None if the service does not answer, or if the prize was
/// claimed before.
DetachedTask<std::optional<Result>> ClaimPlace(int etid, EventInstance event) {
    const auto claim = co_await ServiceLocator::Social->Events->ClaimPlace(event);
    const auto& boards = GameState::Player->record.seasonal_achievement_state().leaderboards();
    const auto ranking = boards.find(etid);
    const bool isDue = ranking != boards.end() && ranking->second.event_instance_id() == event.UniqueId &&
                       !ranking->second.is_rewarded();
    if (!claim || !isDue) co_return std::nullopt;
    Result result{.Place = claim->Rank + 1};
    if (claim->Prize) result.Rewards = claim->Prize->Rewards;
    co_await Enqueue(
        game::CreateSeasonalLeaderboardCommand(game::SeasonalLeaderboardCommandType_Rewarded, etid, result.Rewards));
    co_return result;
}

Task<void> ShowSeasonResult(int etid, EventInstance event, Result result) {
    const auto* season = GameState::Player ? GameState::Player->Templates().GetEntityTemplateById(etid) : nullptr;
    if (season) co_await SeasonalLeaderboardDialog::Display(*season, std::move(event), std::move(result));
}

std::string NameOf(const game::EntityTemplate& season) {
    return Loc::alize(season.components().achievement().presentation().name());
}

DueReward CreateRankingReward(const game::EntityTemplate& season, const EventInstance& event) {
    const int etid = season.entity_template_id();
    return ToDueReward<Result>(
        {.event = event,
         .icon = season.components().seasonal_achievement().seasonal_tile_icon().path(),
         .name = NameOf(season),
         .claim = [etid, event] { return ClaimPlace(etid, event); },
         .show = [etid, event](Result result) { return ShowSeasonResult(etid, event, std::move(result)); }});
}

std::vector<DueReward> FindRewards() {
    std::vector<DueReward> due;
    if (!Seasons()) return due;
    if (const auto season = Seasons()->FindUnclaimedSeason())
        due.push_back({season->Content().seasonal_tile_icon().path(),
                       NameOf(*season->Record),
                       [etid = season->Etid()] { return ClaimReachedTiers({etid}); },
                       {},
                       [name = NameOf(*season->Record)] { return name; }});
    if (!ServiceLocator::Social || !ServiceLocator::Social->Events) return due;
    for (const auto& [etid, board] : GameState::Player->record.seasonal_achievement_state().leaderboards()) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateById(etid);
        if (board.is_rewarded() || !record) continue;
        for (const EventInstance& event : ServiceLocator::Social->Events->Catalog())
            if (event.UniqueId == board.event_instance_id() && event.EndsOn < GameTime::Now())
                due.push_back(CreateRankingReward(*record, event));
    }
    return due;
}

// --- Prompts on the home screen

/// Shows the dialog, and sets `flag` so that it does not open again.
Task<bool> ShowSeasonDialog(SeasonRun season, SeasonDialogState state, std::string flag) {
    WrapErrors(Enqueue(game::CreateSetFlagCommand(std::move(flag), 1)));
    if (co_await SeasonalAchievementDialog::Display(season, state)) OpenGoalDestination("play_match", "season");
    // The next season may have waited for this dialog.
    if (Seasons()) Seasons()->CheckAndStartSeasonalAchievement();
    co_return true;
}

/// Shows the ranking at most once a day.
Task<bool> ShowRankingOfTheDay(SeasonRun season) {
    const auto& boards = GameState::Player->record.seasonal_achievement_state().leaderboards();
    const auto board = boards.find(season.Etid());
    const auto event = Seasons()->FindEvent(season);
    if (board == boards.end() || !event) co_return false;
    const bool wasShown =
        board->second.has_last_autopopped() &&
        std::chrono::abs(GameTime::Now() - game::ToTime(board->second.last_autopopped())) < std::chrono::days(1);
    if (wasShown) co_return false;
    WrapErrors(
        Enqueue(game::CreateSeasonalLeaderboardCommand(game::SeasonalLeaderboardCommandType_AutoPop, season.Etid())));
    if (co_await SeasonalLeaderboardDialog::Display(*season.Record, *event))
        OpenGoalDestination("play_match", "season");
    co_return true;
}

/// Whether the season has started recently and the player has not collected anything in it yet.
bool IsWorthIntroducing(const SeasonRun& season) {
    return HasStartedRecently(season.Start) && TrackOf(*GameState::Player, *season.Record, GameTime::Now()).Points == 0;
}

Task<bool> PromptSeason(HomeArrival) {
    if (!Seasons()) co_return false;
    if (const auto season = Seasons()->ShouldShowExtendDialog())
        co_return co_await ShowSeasonDialog(*season, SeasonDialogState::LastChance,
                                            game::LastChanceFlagOf(season->Etid()));
    if (const auto season = Seasons()->ShouldShowEndedDialog())
        co_return co_await ShowSeasonDialog(*season, SeasonDialogState::Ended, game::EndedFlagOf(season->Etid()));
    Seasons()->CheckAndStartSeasonalAchievement();
    const auto season = ActiveSeason();
    if (season && !game::CheckFlag(*GameState::Player, game::IntroFlagOf(season->Etid())) &&
        IsWorthIntroducing(*season))
        co_return co_await ShowSeasonDialog(*season, SeasonDialogState::Intro, game::IntroFlagOf(season->Etid()));
    co_return season && season->HasRanking() && co_await ShowRankingOfTheDay(*season);
}

/// Returns the player's progress towards the points of the next higher player in the ranking.
std::optional<TurnProgress> ProgressInRanking(const SeasonRun& season, int collected) {
    const auto event = Seasons()->FindEvent(season);
    if (!event) return std::nullopt;
    const auto [points, place, next] = Seasons()->StandingIn(*event);
    // Requests the latest ranking. It arrives too late for this progress bar, but in time for the next turn.
    WrapErrors(Seasons()->RefreshRanking(*event));
    return TurnProgress{.Text = fmt::format(" +{}", FormatNumber(collected)) +
                                (place ? fmt::format(" · #{}", FormatNumber(*place)) : ""),
                        .Before = std::max(0, points - collected),
                        .Now = points,
                        .Goal = std::max(1, next.value_or(points))};
}

std::optional<TurnProgress> ProgressOfSeason(const TurnSummary& turn) {
    const auto season = turn.SeasonalTiles > 0 ? ActiveSeason() : std::nullopt;
    if (!season) return std::nullopt;
    const bool hasRanking = season->HasRanking();
    auto progress = hasRanking ? ProgressInRanking(*season, turn.SeasonalTiles) : ProgressOfTurn(*season->Record);
    if (!progress) return std::nullopt;
    progress->Icon = season->Content().seasonal_tile_icon().path();
    progress->Text = Loc::alize(season->Content().lobby_title()) + (hasRanking ? progress->Text : "");
    return progress;
}

} // namespace

void RegisterSeasons(Features& features) {
    game::AddSeasonCommands(*features.commands);
    features.Manager(ServiceLocator::SeasonalAchievements);
    features.Widget<SeasonalAchievementLobbyItem>();
    features.Layout<SeasonalAchievementDialog>("UI/Dialogs/SeasonalAchievementDialog");
    features.Layout<SeasonalLeaderboardDialog>("UI/Dialogs/SeasonalLeaderboardDialog");

    game::AddOpenGoals("season", [](const game::LivePlayer&) -> game::OpenGoals {
        const auto season = ActiveSeason();
        return season && !season->HasRanking() ? game::OpenGoals{season->Record} : game::OpenGoals();
    });
    OwesEventPrize[EventType::Seasonal] = [](const EventInstance& event) {
        const auto& rankings = GameState::Player->record.seasonal_achievement_state().leaderboards();
        return std::ranges::any_of(rankings, [&](const auto& season) {
            return season.second.event_instance_id() == event.UniqueId && !season.second.is_rewarded();
        });
    };
    game::FeatureHooks::CheckAndStartSeasonalAchievement = [] {
        if (Seasons()) Seasons()->CheckAndStartSeasonalAchievement();
    };
    game::FeatureHooks::GetActiveSeasonalAchievement = [] {
        const auto season = ActiveSeason();
        return season ? season->Etid() : 0;
    };
    game::RegisterRequirement(game::SeasonalAchievementsIsActiveRequirement,
                              [](const game::LivePlayer&, const game::Requirement&, platform::Time) -> int {
                                  return ActiveSeason().has_value();
                              });

    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<SeasonalAchievementLobbyItem>(MatchListRow::SeasonalAchievement, "UI/Seasons/SeasonRow",
                                                [] { return ActiveSeason().has_value(); });
    home.AddPrompt(HomePrompt::Season, &PromptSeason);
    AddDueRewards(HomePrompt::SeasonReward, &FindRewards);
    TurnProgressBars::Add(TurnProgressBars::SeasonalAchievement, &ProgressOfSeason);
    for (const char* kind : {"new", "ending", "ended"})
        LocalNotifManager::Get().Add({"seasonal_achievement", kind, [kind](const ScheduleReminder& schedule) {
                                          if (Seasons()) Seasons()->ScheduleLocalNotifications(schedule, kind);
                                      }});
}

} // namespace client
