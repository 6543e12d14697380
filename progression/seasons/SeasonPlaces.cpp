// Where the player meets a season: among the matches, after a turn, and when he comes home.
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "progression/seasons/SeasonViews.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RequirementValues.h"
#include "ui/Features.h"
#include "ui/Loc.h"

namespace client {

using game::SeasonRun;
using platform::Errand, platform::Task;

namespace {

SeasonalAchievementsManager* Seasons() {
    return GameState::Player ? ServiceLocator::SeasonalAchievements.get() : nullptr;
}

std::optional<SeasonRun> ActiveSeason() { return Seasons() ? Seasons()->GetActiveSeasonalAchievement() : std::nullopt; }

// --- What is owed from a season that is over

Errand<std::vector<game::Grant>> ClaimPlace(int etid, EventInstance event) {
    const auto claim = co_await ServiceLocator::Social->Events->ClaimPlace(event);
    if (!claim) co_return std::vector<game::Grant>(); // no answer: it goes on waiting
    const auto rewards = claim->Prize ? claim->Prize->Rewards : std::vector<game::Grant>();
    const bool isNew = !GameState::Player->record.seasonal_achievement_state().leaderboards().at(etid).is_rewarded();
    co_await Enqueue(
        game::CreateSeasonalLeaderboardCommand(game::SeasonalLeaderboardCommandType_Rewarded, etid, rewards));
    co_return isNew ? rewards : std::vector<game::Grant>();
}

std::vector<DueReward> FindRewards() {
    std::vector<DueReward> due;
    if (!Seasons()) return due;
    const auto titleOf = [](const game::EntityTemplate& record) {
        return Loc::alize(record.components().achievement().presentation().name());
    };
    if (const auto season = Seasons()->FindUnpaidSeason())
        due.push_back({season->Content().seasonal_tile_icon().path(), titleOf(*season->Record),
                       [etid = season->Etid()] { return ClaimReached({etid}); }});
    if (!ServiceLocator::Social || !ServiceLocator::Social->Events) return due;
    for (const auto& [etid, board] : GameState::Player->record.seasonal_achievement_state().leaderboards()) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateById(etid);
        if (board.is_rewarded() || !record) continue;
        for (const EventInstance& event : ServiceLocator::Social->Events->Catalog())
            if (event.UniqueId == board.event_instance_id() && event.EndsOn < GameTime::Now())
                due.push_back({record->components().seasonal_achievement().seasonal_tile_icon().path(),
                               titleOf(*record), [etid, event] { return ClaimPlace(etid, event); }});
    }
    return due;
}

// --- What is told at home

/// Each is told once. At once, as he is at home now.
Task<bool> Tell(SeasonRun season, SeasonDialogState state, std::string flag) {
    WrapErrors(Enqueue(game::CreateSetFlagCommand(std::move(flag), 1)));
    if (co_await SeasonalAchievementDialog::Display(season, state))
        HomeEntries::Get().Go(game::KnownETs::DuelMatches, "season");
    if (Seasons()) Seasons()->CheckAndStartSeasonalAchievement(); // the last one is settled now
    co_return true;
}

/// How he stands, once a day.
Task<bool> ShowRankingOfTheDay(SeasonRun season) {
    const auto& boards = GameState::Player->record.seasonal_achievement_state().leaderboards();
    const auto board = boards.find(season.Etid());
    if (board == boards.end() || !Seasons()->FindEvent(season)) co_return false;
    const bool wasShown = board->second.has_last_autopopped() &&
                          GameTime::Now() - game::ToTime(board->second.last_autopopped()) < std::chrono::days(1);
    if (wasShown) co_return false;
    WrapErrors(
        Enqueue(game::CreateSeasonalLeaderboardCommand(game::SeasonalLeaderboardCommandType_AutoPop, season.Etid())));
    if (co_await SeasonalLeaderboardDialog::Display(season))
        HomeEntries::Get().Go(game::KnownETs::DuelMatches, "season");
    co_return true;
}

Task<bool> PromptSeason(HomeArrival) {
    if (!Seasons()) co_return false;
    if (const auto season = Seasons()->ShouldShowExtendDialog())
        co_return co_await Tell(*season, SeasonDialogState::LastChance, game::LastChanceFlagOf(season->Etid()));
    if (const auto season = Seasons()->ShouldShowEndedDialog())
        co_return co_await Tell(*season, SeasonDialogState::Ended, game::EndedFlagOf(season->Etid()));
    Seasons()->CheckAndStartSeasonalAchievement();
    const auto season = ActiveSeason();
    if (season && !game::CheckFlag(*GameState::Player, game::IntroFlagOf(season->Etid())))
        co_return co_await Tell(*season, SeasonDialogState::Intro, game::IntroFlagOf(season->Etid()));
    co_return season && season->HasRanking() && co_await ShowRankingOfTheDay(*season);
}

std::optional<TurnProgress> ProgressOfSeason(const TurnNews& turn) {
    const auto season = turn.SeasonalTiles > 0 ? ActiveSeason() : std::nullopt;
    auto progress = season && !season->HasRanking() ? ProgressOfTurn(*season->Record) : std::nullopt;
    if (progress) {
        progress->Icon = season->Content().seasonal_tile_icon().path();
        progress->Text = Loc::alize(season->Content().lobby_title());
    }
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
    game::FeatureHooks::CheckAndStartSeasonalAchievement = [] {
        if (Seasons()) Seasons()->CheckAndStartSeasonalAchievement();
    };
    game::FeatureHooks::GetActiveSeasonalAchievement = [] {
        const auto season = ActiveSeason();
        return season ? season->Etid() : 0;
    };
    game::AnswerRequirement(game::SeasonalAchievementsIsActiveRequirement,
                            [](const game::LivePlayer&, const game::Requirement&, platform::Time) -> int {
                                return ActiveSeason().has_value();
                            });

    HomeEntries& home = HomeEntries::Get();
    home.Show<SeasonalAchievementLobbyItem>(MatchListRow::SeasonalAchievement, "UI/Seasons/SeasonRow",
                                            [] { return ActiveSeason().has_value(); });
    home.Prompt(HomePrompt::Season, &PromptSeason);
    AddDueRewards(HomePrompt::SeasonReward, &FindRewards);
    TurnProgressBars::Add(TurnProgressBars::SeasonalAchievement, &ProgressOfSeason);
    LocalNotifManager::Get().Add({"seasonal_achievement", "new", [](const ScheduleReminder& schedule) {
                                      if (Seasons()) Seasons()->ScheduleLocalNotifications(schedule);
                                  }});
}

} // namespace client
