#include "progression/seasons/SeasonViews.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/ViewEventBus.h"
#include "platform/draw/Style.h"
#include "progression/achievements/GoalDestinations.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Payment.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

using game::SeasonRun;
using platform::Task;

namespace {

std::string NameOf(const SeasonRun& season) {
    return Loc::alize(season.Record->components().achievement().presentation().name());
}

void ShowCountdown(const platform::Ref<TimeLeftLabel>& label, const SeasonRun& season) {
    if (label)
        label->Show({.End = season.End, .Format = &TimeLeftLabel::TwoParts, .AtEnd = TimeLeftLabel::EndText::Nothing});
}

/// Returns when the player can no longer collect points: when the season ends in the player's time zone, or when the
/// event ends, whichever is earlier.
platform::Time EndOfCollecting(const game::EntityTemplate& season, const EventInstance& event) {
    const platform::Time now = GameTime::Now();
    for (const SeasonRun& run : game::SeasonRunsAround(*GameState::Player, now))
        if (run.Record == &season && run.IsOn(now)) return std::min(run.End, event.EndsOn);
    return event.EndsOn;
}

/// Applies the season's colour, if the content sets one.
void ShowColour(const platform::Ref<platform::Image>& tint, const game::SeasonalAchievementComponent& content) {
    const auto value = platform::Style::Get().Value(content.gradient_name());
    const auto colour = value ? platform::Colour::Parse(*value) : std::nullopt;
    SafeSetActive(tint, colour.has_value());
    if (colour) SafeSetColor(tint, *colour);
}

/// Shows the season's picture, if the content sets one.
void ShowIcon(const platform::Ref<platform::Node>& iconNode, const game::AssetRef& picture) {
    SafeSetActive(iconNode, !picture.path().empty());
    if (iconNode && !picture.path().empty()) SetIcon(iconNode, picture);
}

void StartMatchIfAccepted(bool isAccepted) {
    if (isAccepted) OpenGoalDestination("play_match", "season");
}

Task<void> OpenSeason(int etid, int year) {
    const auto season = game::SeasonRunOf(*GameState::Player, etid, year);
    if (!season) co_return;
    const bool hasSeenIntro = game::CheckFlag(*GameState::Player, game::IntroFlagOf(etid));
    const auto event = ServiceLocator::SeasonalAchievements->FindEvent(*season);
    if (event && hasSeenIntro)
        StartMatchIfAccepted(co_await SeasonalLeaderboardDialog::Display(*season->Record, *event));
    else {
        if (!hasSeenIntro) WrapErrors(Enqueue(game::CreateSetFlagCommand(game::IntroFlagOf(etid), 1)));
        StartMatchIfAccepted(co_await SeasonalAchievementDialog::Display(*season, SeasonDialogState::Intro));
    }
}

/// Returns the rewards for the next milestone. For a season with a ranking, returns those for the first place.
std::vector<game::Grant> GetNextRewards(const SeasonRun& season, const game::GoalTrack& goals) {
    if (season.HasRanking()) {
        const auto event = ServiceLocator::SeasonalAchievements->FindEvent(season);
        return event && !event->PrizeTiers.empty() ? event->PrizeTiers.front().Rewards : std::vector<game::Grant>();
    }
    const auto* goal = game::TierGoalOf(*GameState::Player, *season.Record, goals.CurrentTier(), GameTime::Now());
    return goal ? std::vector<game::Grant>(goal->rewards().begin(), goal->rewards().end()) : std::vector<game::Grant>();
}

} // namespace

// --- The row

void SeasonalAchievementLobbyItem::Describe(platform::Description& d) {
    using Row = SeasonalAchievementLobbyItem;
    d.Bind<&Row::title, &Row::OnClicked>();
    d.Optional<&Row::typeSwitch, &Row::progressText, &Row::seasonIcon, &Row::playButton, &Row::tint, &Row::timeLeft,
               &Row::track, &Row::rewardItems, &Row::lobbyBackground, &Row::achievementBackground, &Row::extraIcon,
               &Row::Claim, &Row::standing, &Row::whatToCollect, &Row::steps, &Row::milestoneText,
               &Row::OnPlayNowClicked>();
}

void SeasonalAchievementLobbyItem::OnCreated() {
    HomeEntries::Get().changed.Add(*this, &SeasonalAchievementLobbyItem::Setup);
}

void SeasonalAchievementLobbyItem::Setup() {
    const auto season = ActiveSeason();
    if (!season) return; // the season is over, and the parent will remove this row
    title->SetText(Loc::alize(season->Content().lobby_title()));
    SafeSetText(whatToCollect, Loc::alize(season->Content().intro_tile_loc()) + " " +
                                   Loc::alize(season->Record->components().achievement().presentation().description()));
    SafeSetState(typeSwitch, season->HasRanking() ? "leaderboard" : "achievement");
    if (seasonIcon) SetIcon(seasonIcon, season->Content().seasonal_tile_icon());
    ShowColour(tint, season->Content());
    ShowIcon(lobbyBackground, season->Content().lobby_background_icon());
    ShowIcon(achievementBackground, season->Content().lobby_achievement_background_icon());
    ShowIcon(extraIcon, season->HasRanking() ? season->Content().lobby_icon_extra() : game::AssetRef());
    ShowCountdown(timeLeft, *season);
    const auto goals = game::TrackOf(*GameState::Player, *season->Record, GameTime::Now());
    const bool hasReward = !season->HasRanking() && goals.HasReward();
    SafeSetActive(steps, !season->HasRanking());
    SafeSetText(milestoneText, fmt::format("{}/{}", goals.ReachedTiers, goals.TierPoints.size()));
    if (season->HasRanking()) {
        ShowStanding(*season);
    } else {
        SafeSetText(progressText,
                    fmt::format("{}/{}", std::min(goals.Points, goals.CurrentTierPoints()), goals.CurrentTierPoints()));
        if (track) track->Show(*season->Record);
    }
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItems, hasReward ? std::vector<game::Grant>()
                                                                                   : GetNextRewards(*season, goals));
    if (Claim && hasReward)
        Claim->Offer([etid = season->Etid()] { return ClaimNextTier(etid); });
    else if (Claim)
        Claim->ClearOffer();
    SafeSetActive(playButton, !hasReward);
    SafeSetActive(standing, !hasReward);
}

void SeasonalAchievementLobbyItem::ShowStanding(const SeasonRun& season) {
    const auto event = ServiceLocator::SeasonalAchievements->FindEvent(season);
    if (!event) return SafeSetText(progressText, "");
    const auto standing = ServiceLocator::SeasonalAchievements->StandingIn(*event);
    const std::string points = FormatNumber(standing.Points);
    SafeSetText(progressText, standing.Place ? fmt::format("{} · {}", FormatRank(*standing.Place), points) : points);
    if (!standing.Place && !std::exchange(hasRequestedPlace, true)) WrapErrors(RefreshPlace(*event));
}

Task<void> SeasonalAchievementLobbyItem::RefreshPlace(EventInstance event) {
    co_await ServiceLocator::SeasonalAchievements->RefreshRanking(std::move(event));
    Setup();
}

void SeasonalAchievementLobbyItem::OnClicked() {
    if (const auto season = ActiveSeason()) WrapErrors(OpenSeason(season->Etid(), season->Year));
}

void SeasonalAchievementLobbyItem::OnPlayNowClicked() { StartMatchIfAccepted(true); }

// --- Introduction and end

void SeasonalAchievementDialog::Describe(platform::Description& d) {
    using Dialog = SeasonalAchievementDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::dialogStateSwitch, &Dialog::headers, &Dialog::introTileLabel, &Dialog::introCollectLabel,
           &Dialog::introRewardLabel, &Dialog::subheader, &Dialog::extraTime, &Dialog::coinCost, &Dialog::seasonIcons,
           &Dialog::tracks, &Dialog::timeLeft, &Dialog::OnPlayClicked, &Dialog::OnLastChancePayClicked,
           &Dialog::OnLastChanceGiveUpClicked, &Dialog::OnEndedClicked>();
    d.Optional<&Dialog::tint, &Dialog::progressIcon, &Dialog::rewardIcon, &Dialog::steps>();
}

Task<bool> SeasonalAchievementDialog::Display(SeasonRun season, SeasonDialogState state) {
    return ShowForAnswer<bool>("UI/Dialogs/SeasonalAchievementDialog", Subject{season, state});
}

void SeasonalAchievementDialog::Render(SeasonDialogState state) {
    const SeasonRun& season = GetSubject<Subject>().Season;
    const auto& content = season.Content();
    SafeSetText(headers, NameOf(season));
    for (const auto& iconNode : seasonIcons) SetIcon(iconNode, content.seasonal_tile_icon());
    if (content.has_seasonal_turn_progress_icon()) SetIcon(progressIcon, content.seasonal_turn_progress_icon());
    ShowIcon(rewardIcon, content.seasonal_reward_icon());
    ShowColour(tint, content);
    if (season.Record->components().has_achievement() && !season.HasRanking())
        for (const auto& track : tracks) track->Show(*season.Record);
    SafeSetActive(steps, !season.HasRanking());
    switch (state) {
    case SeasonDialogState::Intro:
        dialogStateSwitch->SetState("intro");
        introTileLabel->SetText(Loc::alize(content.intro_tile_loc()));
        introCollectLabel->SetText(Loc::alize(content.intro_collect_loc()));
        introRewardLabel->SetText(Loc::alize(content.intro_reward_loc()));
        ShowCountdown(timeLeft, season);
        break;
    case SeasonDialogState::LastChance:
        dialogStateSwitch->SetState("lastChance");
        subheader->SetText(Loc::alize(content.last_chance_subheader_loc()));
        extraTime->SetText(Loc::alize(game::Achievements, "seasonal_achievement_extra_time",
                                      {{"hours", std::to_string(content.last_chance_seconds() / 3600)}}));
        coinCost->SetText(std::to_string(content.last_chance_coin_cost()));
        break;
    case SeasonDialogState::Ended:
        Stats::Count(StatsAction::view_seasonal_event_end_pop_up);
        dialogStateSwitch->SetState("end");
        subheader->SetText(Loc::alize(content.ended_subheader_loc()));
        break;
    }
}

Task<void> SeasonalAchievementDialog::BuyTime() {
    const SeasonRun season = GetSubject<Subject>().Season;
    // The command that extends the season also takes the coins, so `Buy` returns no other command for the payment.
    const PaidOffer offer{.Price = [season]() -> std::optional<ResourcePrice> {
                              const auto cost = game::LastChanceCost(*GameState::Player, season, GameTime::Now());
                              return cost ? std::optional(ResourcePrice{*cost}) : std::nullopt;
                          },
                          .Buy =
                              [season](ResourcePrice) {
                                  return std::vector{game::CreateExtendSeasonalAchievementCommand(season.Etid())};
                              }};
    if (!co_await Pay(offer)) co_return;
    RaiseViewEventLater(game::SeasonalAchievementExtendedViewEvent());
    Stats::Count(StatsAction::view_seasonal_event_continue_pop_up, {{StatsProp::accepted, true}});
    Close();
}

void SeasonalAchievementDialog::OnLastChanceGiveUpClicked() {
    Stats::Count(StatsAction::view_seasonal_event_continue_pop_up, {{StatsProp::accepted, false}});
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::EndedFlagOf(GetSubject<Subject>().Season.Etid()), 1)));
    Render(SeasonDialogState::Ended);
}

// --- The ranking

void SeasonalLeaderboardDialog::Describe(platform::Description& d) {
    using Dialog = SeasonalLeaderboardDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::dialogStateSwitch, &Dialog::header, &Dialog::activeSubtitle, &Dialog::myPlace, &Dialog::timeLeft,
           &Dialog::ranking, &Dialog::OnLeaderboardPlayNowClicked>();
    d.Optional<&Dialog::seasonIcons, &Dialog::tint, &Dialog::Rewards>();
}

Task<bool> SeasonalLeaderboardDialog::Display(const game::EntityTemplate& season, EventInstance event,
                                              std::optional<Result> result) {
    return ShowForAnswer<bool>("UI/Dialogs/SeasonalLeaderboardDialog",
                               Subject{&season, std::move(event), std::move(result)});
}

void SeasonalLeaderboardDialog::Show() {
    const auto& [season, event, result] = GetSubject<Subject>();
    const auto& content = season->components().seasonal_achievement();
    const auto& name = season->components().achievement().presentation().name();
    header->SetText(Loc::alize(result && content.has_lobby_title_ended() ? content.lobby_title_ended() : name));
    activeSubtitle->SetText(Loc::alize(content.leaderboard_active()));
    for (const auto& iconNode : seasonIcons) SetIcon(iconNode, content.seasonal_tile_icon());
    ShowColour(tint, content);
    dialogStateSwitch->SetState(!result ? "active" : result->Rewards.empty() ? "ended" : "won");
    if (result) {
        myPlace->SetText(FormatRank(result->Place));
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, result->Rewards);
    } else
        timeLeft->Show({.End = EndOfCollecting(*season, event),
                        .Format = &TimeLeftLabel::TwoParts,
                        .AtEnd = TimeLeftLabel::EndText::Nothing});
    ranking->Setup(event);
}

void SeasonalLeaderboardDialog::Close() {
    if (IsPrepared()) {
        const auto& [season, event, result] = GetSubject<Subject>();
        const auto standing = ServiceLocator::SeasonalAchievements->StandingIn(event);
        Stats::Count(StatsAction::view_seasonal_event_leaderboard_pop_up,
                     {{StatsProp::status, std::string(result ? "finished" : "in_progress")},
                      {StatsProp::position, result ? result->Place : standing.Place.value_or(-1)},
                      {StatsProp::icons_collected, standing.Points}});
    }
    AnswerDialog::Close();
}

} // namespace client
