#include "modes/survivor/SurvivorModeView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/regenerating_resource/RegeneratingResource.h"
#include "modes/events/GameEventManager.h"
#include "modes/survivor/SurvivorModeLeaderboardHelpDialog.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr platform::Seconds tickInterval = 500ms;
SurvivorModeManager& Manager() { return *ServiceLocator::SurvivorModeManager; }

} // namespace

void SurvivorModeView::Describe(platform::Description& d) {
    using View = SurvivorModeView;
    ScreenView::Describe(d);
    d.Bind<&View::TicketAmountLabel, &View::TicketText, &View::PlayersAmountLabel, &View::PlayButtonSwitch,
           &View::Buttons, &View::Intro, &View::Ranking, &View::PrizePlaces, &View::Prizes, &View::MyProfile,
           &View::BotProfiles, &View::RankingWidget, &View::OnPlayClicked, &View::OnPlayRvClicked, &View::OnHelpClicked,
           &View::OnLeaderboardHelpClicked>();
}

void SurvivorModeView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    Feature::MarkOpened(game::KnownETs::FeatureSurvivorMode);
    RenderIdle();
}

void SurvivorModeView::OnShown(bool back) {
    ScreenView::OnShown(back);
    Stats::Count(StatsAction::survivor_view_ui, {{StatsProp::source, StatsSource}});
}

void SurvivorModeView::OnFrame() {
    if (GameState::Player && platform::MainLoop::Get().RealTime() - lastTick >= tickInterval) RenderTickets();
}

void SurvivorModeView::RenderIdle() {
    if (!SurvivorModeManager::IsFeatureUnlocked()) return;
    // Updates the screen if the weekly ranking begins or ends while the screen is open.
    ObserveRun(*this, &SurvivorModeManager::CurrentRun, [this] {
        if (!isStarting) RenderIdle();
    });
    isStarting = false;
    Buttons->SetActive(true);
    const int opponentCount = game::SurvivorTuning(*GameState::Player)->num_other_players();
    PlayersAmountLabel->SetText(FormatNumber(opponentCount + 1));
    for (int i = 0; i < int(BotProfiles.size()); ++i) {
        BotProfiles[size_t(i)]->node->SetActive(i < opponentCount);
        BotProfiles[size_t(i)]->ShowEmpty(true);
    }
    WrapErrors(MyProfile->InitAsMe());
    ShowPrizes();
    RenderTickets();
    auto ranking = Manager().FindLeaderboard();
    Intro->SetActive(!ranking);
    Ranking->SetActive(ranking.has_value());
    if (!ranking) return;
    // Joins the ranking, so that it lists the player even before the first tournament.
    if (!ServiceLocator::Social->Events->HasRegistered(ranking->UniqueId))
        ServiceLocator::Events->ForceRegisterAndScore(*ranking, 0);
    auto table = CreateEventRanking(*std::move(ranking), 50);
    table.TimeKey = "duel_journey_time_left";
    table.MyName = Loc::alize("you_caps");
    RankingWidget->Show(std::move(table));
    WrapErrors(ShowLastRanking());
}

void SurvivorModeView::ShowPrizes() {
    const auto& rewards = game::SurvivorTuning(*GameState::Player)->reward_tuning();
    for (int i = 0; i < int(PrizePlaces.size()); ++i) {
        const bool hasReward = i < rewards.size() && !rewards[i].rewards().empty();
        PrizePlaces[size_t(i)]->node->Parent()->SetActive(hasReward);
        if (!hasReward) continue;
        const auto& places = rewards[i].final_position_range();
        PrizePlaces[size_t(i)]->SetText(places.min() == places.max()
                                            ? Loc::alize("survivor_place", {{"place", FormatNumber(places.min())}})
                                            : fmt::format("{}–{}", places.min(), places.max()));
        Prizes[size_t(i)]->Load(rewards[i].rewards(0), {});
    }
}

Task<void> SurvivorModeView::ShowLastRanking() {
    if (auto rewards = co_await Manager().ClaimLastRanking(); !rewards.empty())
        co_await ChestOpenedDialog::DisplayAsOverlay(std::move(rewards), false,
                                                     Loc::alize("survivor_leaderboard_rewards_header"));
}

void SurvivorModeView::RenderTickets() {
    lastTick = platform::MainLoop::Get().RealTime();
    if (isStarting) return;
    const int tickets = SurvivorModeManager::Tickets();
    TicketAmountLabel->SetText(FormatNumber(tickets));
    PlayButtonSwitch->SetState(tickets > 0 ? "play" : game::FeatureHooks::IsRewardedVideoAvailable() ? "rv" : "off");
    const int secondsToNextTicket =
        game::GetSecondsUntilNextResource(*GameState::Player, game::KnownETs::SurvivorModeTicket, GameTime::Now());
    TicketText->SetText(secondsToNextTicket < 0
                            ? Loc::alize("survivor_tickets_full")
                            : Loc::alize("survivor_tickets_timer",
                                         {{"time", FormatTimeLeft(std::chrono::seconds(secondsToNextTicket), 2)}}));
}

Task<void> SurvivorModeView::Play(bool withVideo) {
    const ReentrancyGuard guard(isStarting);
    if (!guard || !SurvivorModeManager::IsFeatureUnlocked()) co_return;
    const auto& tuning = *game::SurvivorTuning(*GameState::Player);
    const auto grantTicket = game::CreateGrantResourceCommand(tuning.currency_cost_etid(),
                                                              tuning.currency_cost_amount(), "survivor_mode_rv");
    if (withVideo &&
        !co_await game::FeatureHooks::WatchRewardedVideo({"survivor_enter", "survivor_enter", "", -1, {grantTicket}}))
        co_return;
    if (!co_await Manager().StartNewTournament(withVideo)) {
        co_await ShowMatchStartFailure();
        co_return;
    }
    co_await FillSeats();
    if (co_await Manager().StartNewRound()) co_return;
    co_await SurvivorModeManager::CancelTournament();
    RenderIdle();
    co_await AlertDialog::DisplayFailure(Loc::alize("create_match_error_generic_header"),
                                         Loc::alize("survivor_error_body"));
}

/// Animates how opponents take their seats, in random order and with decreasing delays.
Task<void> SurvivorModeView::FillSeats() {
    Buttons->SetActive(false);
    const int opponentCount = std::min(Manager().State().bot_players_order_size(), int(BotProfiles.size()));
    std::vector<int> order;
    for (int seat = 0; seat < opponentCount; ++seat) order.push_back(seat);
    Shuffle(order);
    for (int i = 0; i < opponentCount; ++i) {
        const int seat = order[size_t(i)];
        BotProfiles[size_t(seat)]->ShowOpponent(
            Manager().State().bot_profiles().at(Manager().State().bot_players_order(seat)));
        PlayersAmountLabel->SetText(fmt::format("{}/{}", i + 2, opponentCount + 1));
        co_await platform::Wait(std::chrono::milliseconds(110 - 90 * i / opponentCount));
    }
    co_await platform::Wait(500ms);
}

void SurvivorModeView::OnHelpClicked() {
    WrapErrors(HowToPlayDialog::Display("UI/SurvivorMode/SurvivorModeHowToPlayDialog"));
}

void SurvivorModeView::OnLeaderboardHelpClicked() { WrapErrors(SurvivorModeLeaderboardHelpDialog::Display()); }

void ShowSurvivorMode(const std::string& source) {
    SurvivorModeView::StatsSource = source;
    if (auto* scene = ServiceLocator::UI->ActiveScene()) scene->ShowScreen(SurvivorModeView::ScreenId);
}

} // namespace client
