#include "modes/race/RaceModeDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "match/lifecycle/NewMatch.h"
#include "modes/race/RaceModeRewardDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using game::RacePhase;
using platform::Task;
using namespace std::chrono_literals;

namespace {

const std::string seenAtTimer = "RaceModeDialog_SeenAt";
constexpr auto tutorialLayout = "UI/RaceMode/RaceModeTutorialDialog";

std::string DescribeRaceGoal(const game::RaceModeConfig& race) {
    const auto& goal =
        GameState::Player->Templates().GetEntityTemplateById(race.achievement_etid())->components().achievement();
    const int points = goal.tiers().empty() || goal.tiers(0).goals().empty() ? 0 : goal.tiers(0).goals(0).score();
    return Loc::alize(goal.presentation().description(), {{"score", std::to_string(points)}});
}

} // namespace

const char* RaceStateName(const game::RaceStanding& standing) {
    switch (standing.Round) {
    case RacePhase::Active: return "active";
    case RacePhase::TimesUp: return "over_timesup";
    case RacePhase::OverLost: return "over_lost";
    case RacePhase::OverPlaced:
        return !standing.IsWon() ? "over_lost" : standing.Place == 0 ? "over_firstplace" : "over_otherplace";
    default: return "start";
    }
}

std::string RacePlaceText(const game::RaceStanding& standing) {
    if (standing.Round == RacePhase::NotStarted || standing.Place < 0) return "---";
    return Loc::alize("race_place", {{"place", std::to_string(standing.Place + 1)}});
}
std::string RaceScoreText(const game::RaceStanding& standing) {
    return standing.Round == RacePhase::NotStarted ? "---" : std::to_string(standing.Score);
}

// --- The tutorial

void RaceModeTutorialDialog::Describe(platform::Description& d) {
    HowToPlayDialog::Describe(d);
    d.Bind<&RaceModeTutorialDialog::descLabel>();
}

void RaceModeTutorialDialog::Show() {
    const auto* race = RaceModeManager::Standing().Config;
    const auto untilNextRace = game::TimeUntilNextRace(*GameState::Player, GameTime::Now());
    descLabel->SetText(race ? DescribeRaceGoal(*race)
                            : Loc::alize("event_starts_in", {{"time", FormatTimeLeft(untilNextRace, 2)}}));
}

// --- A lane

void RaceModePlayerLane::Describe(platform::Description& d) {
    using Lane = RaceModePlayerLane;
    d.Bind<&Lane::playerStateSwitch, &Lane::lane, &Lane::placeMark, &Lane::placeLabel, &Lane::playerProfile>();
}

void RaceModePlayerLane::Setup(const game::RaceStanding& standing, int rival) {
    const bool isMe = rival < 0, hasRunner = isMe || rival < int(standing.Rivals.size());
    // Before the race starts, the rivals' lanes are shown empty.
    node->SetActive(hasRunner || standing.Round == RacePhase::NotStarted);
    playerStateSwitch->SetState(isMe ? "player" : "bot");
    if (!hasRunner) {
        placeMark->SetActive(false);
        SetProgress(0, 1);
        shownId = 0;
        WrapErrors(playerProfile->InitAsOther(std::nullopt));
        return;
    }
    const int score = isMe ? standing.Score : standing.Scores[size_t(rival)],
              place = isMe ? standing.Place : standing.Places[size_t(rival)];
    const bool isPlaced = place >= 0 && (score >= standing.Goal || standing.Round == RacePhase::Active);
    placeMark->SetActive(isPlaced);
    placeLabel->SetText(std::to_string(place + 1));
    SetProgress(score, std::max(standing.Goal, 1));
    const std::int64_t id = isMe ? GameState::Player->record.id() : standing.Rivals[size_t(rival)];
    if (std::exchange(shownId, id) == id) return;
    WrapErrors(isMe ? playerProfile->InitAsMe() : playerProfile->InitAsOther(id));
}

/// Fills the lane according to the score. At a score of 0, one seventh is already filled, because the avatar covers
/// that part.
void RaceModePlayerLane::SetProgress(int score, int goal) { lane->Setup(goal + 6 * score, 7 * goal); }

void RaceModePlayerLane::AnimateFrom(int score) {
    const int currentValue = lane->Value(), goal = lane->Total() / 7;
    if (shownId == 0 || goal + 6 * score >= currentValue) return;
    SetProgress(score, goal);
    WrapErrors(lane->AnimateProgressBar(currentValue, 900ms, 300ms));
}

// --- The race

Task<bool> RaceModeDialog::Display(std::string source, bool displayOnly) {
    if (!RaceModeManager::Standing().Config) return HowToPlayDialog::Display(tutorialLayout);
    return ShowForAnswer<bool>("UI/RaceMode/RaceModeDialog", DisplayOptions{std::move(source), displayOnly});
}

bool RaceModeDialog::IsDue() {
    if (!RaceModeManager::IsActive()) return false;
    const auto standing = RaceModeManager::Standing();
    if (standing.HasReward()) return true;
    const auto& player = GameState::Player->record;
    const int seenScore = game::GetCounterValue(player, SeenScoreCounter),
              promptInterval = std::max(standing.Config->dialog_prompt_value(), 1);
    if (standing.Round == RacePhase::Active) return seenScore / promptInterval != standing.Score / promptInterval;
    return seenScore != standing.Score || game::GetTimer(player, seenAtTimer) == 0 ||
           game::GetTimeSinceTimer(player, seenAtTimer, GameTime::Now()) >= 12 * 3600;
}

void RaceModeDialog::Describe(platform::Description& d) {
    using Dialog = RaceModeDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::stateSwitch, &Dialog::nameText, &Dialog::rankLabel, &Dialog::scoreLabel, &Dialog::timerLabel,
           &Dialog::descLabel, &Dialog::playerLanes, &Dialog::prizes, &Dialog::buttonsContainer,
           &Dialog::continueButton, &Dialog::closeButton, &Dialog::OnStartRound, &Dialog::OnClaimRewards,
           &Dialog::OnPlay, &Dialog::OnHelpClicked>();
}

void RaceModeDialog::Show() {
    Feature::MarkOpened(game::KnownETs::FeatureRaceMode);
    Setup();
    for (const auto& lane : playerLanes)
        lane->AnimateFrom(game::GetCounterValue(GameState::Player->record, SeenScoreCounter));
    WrapErrors(Enqueue(game::CreateSetTimerCommand(seenAtTimer, GameTime::Now())));
    WrapErrors(Enqueue(game::CreateSetCounterCommand(SeenScoreCounter, RaceModeManager::Standing().Score)));
}

void RaceModeDialog::Setup() {
    ObserveRun(*this, &RaceModeManager::CurrentRun, [this] { Setup(); });
    const auto standing = game::GetRaceStanding(*GameState::Player, GameTime::Now(), shownRaceStart);
    if (!standing.Config) return Close(); // the offered race can no longer be started
    shownRaceStart = standing.StartedAt;
    const bool isActive = standing.Round == RacePhase::Active;
    roundEndsAt = isActive ? std::optional(standing.EndsAt) : std::nullopt;
    stateSwitch->SetState(standing.IsWon() && standing.IsClaimed ? "claimed" : RaceStateName(standing));
    nameText->SetText(Loc::alize(RaceModeManager::PresentationOf(*standing.Config).name()));
    rankLabel->SetText(RacePlaceText(standing));
    scoreLabel->SetText(RaceScoreText(standing));
    const bool canAct =
        isActive ? !GetSubject<DisplayOptions>().displayOnly : standing.HasReward() || RaceModeManager::CanStart();
    buttonsContainer->SetActive(canAct);
    continueButton->SetActive(!canAct);
    // The close button is hidden when the dialog opens for the first time.
    closeButton->SetActive(game::GetTimer(GameState::Player->record, seenAtTimer) != 0);
    const bool isNew = standing.Round == RacePhase::NotStarted;
    timerLabel->SetText(
        isNew ? Loc::alize("race_mode_timer",
                           {{"time", FormatTime(std::chrono::seconds(standing.Config->round_duration()), 1)}})
              : "");
    OnFrame(); // updates the countdown
    descLabel->SetText(DescribeRaceGoal(*standing.Config));
    RacePrize::ShowAll(prizes, standing);
    for (int i = 0; i < int(playerLanes.size()); ++i)
        playerLanes[size_t(i)]->Setup(standing, i + 1 < int(playerLanes.size()) ? i : -1);
    if (!isActive) ReportOpened(standing);
}

void RaceModeDialog::ReportOpened(const game::RaceStanding& standing) const {
    Stats::Count(StatsAction::race_start_view,
                 {{StatsProp::id, standing.Config->id()}, {StatsProp::source, GetSubject<DisplayOptions>().source}});
    const bool isOver = standing.Round == RacePhase::OverLost || standing.Round == RacePhase::OverPlaced;
    if (!isOver || GameState::Player->record.race_mode_state().logged_finish()) return;
    Stats::Count(StatsAction::race_finish, {{StatsProp::id, standing.Config->id()},
                                            {StatsProp::position, standing.Place},
                                            {StatsProp::condition, "player_finished"},
                                            {StatsProp::points, standing.Score}});
    WrapErrors(Enqueue(game::CreateRaceModeLoggedFinishCommand()));
}

void RaceModeDialog::OnFrame() {
    if (!roundEndsAt) return;
    const TimeSpan timeLeft = *roundEndsAt - GameTime::Now();
    timerLabel->SetText(Loc::alize("race_mode_timer_active", {{"time", FormatTimeLeft(timeLeft, 2)}}));
}

Task<void> RaceModeDialog::StartRound() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    answer = true;
    co_await HowToPlayDialog::DisplayOnce(tutorialLayout, "RaceModeTutorialDialog_Seen");
    stateSwitch->SetState("starting");
    co_await platform::Wait(std::chrono::milliseconds(Random::Shared().Next(1500, 3000)));
    co_await ServiceLocator::RaceMode->StartNewRace();
    Setup();
}

Task<void> RaceModeDialog::ClaimRewards() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    answer = true;
    const auto standing = RaceModeManager::Standing();
    if (auto rewards = co_await ServiceLocator::RaceMode->Claim(); !rewards.empty())
        co_await RaceModeRewardDialog::Display(standing, std::move(rewards));
    Setup();
}

void RaceModeDialog::Close() {
    if (IsPrepared() && !isBusy && RaceModeManager::Standing().HasReward())
        WrapErrors([]() -> platform::DetachedTask<void> {
            const auto rewards = co_await ServiceLocator::RaceMode->Claim();
            co_await FlyUpText::Play(rewards, 400ms);
        }());
    AnswerDialog::Close();
}

void RaceModeDialog::OnPlay() {
    CloseWith(true);
    WrapErrors(PlayMatchNow("race", &Match::IsClassicMatch));
}

void RaceModeDialog::OnHelpClicked() { WrapErrors(HowToPlayDialog::Display(tutorialLayout)); }

} // namespace client
