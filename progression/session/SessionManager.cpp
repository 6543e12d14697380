#include "progression/session/SessionManager.h"

#include "analytics/AnalyticsManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "platform/core/Dates.h"
#include "platform/core/MainLoop.h"
#include "progression/session/SessionCommands.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/SocialManager.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/ProfileMetadata.h"
#include "state/PuzzleDates.h"
#include "state/ResourceStats.h"
#include "ui/Features.h"

namespace client {

void RegisterSession(Features& features) {
    game::AddSessionCommands(*features.commands);
    features.At(LifecycleEvent::EveryFrame, &SessionManager::Update);
    features.At(LifecycleEvent::Suspend, &SessionManager::OnSuspend);
    features.At(LifecycleEvent::Resume, &SessionManager::OnResume);
    features.At(LifecycleEvent::Restart, &SessionManager::OnRestart);
}

} // namespace client

namespace client::SessionManager {

namespace {

constexpr platform::Seconds bankInterval{60};

std::optional<platform::Seconds> lastFlushTime; // start of the play time that is not saved yet; none without a session

std::string TeamType() {
    const auto& social = ServiceLocator::Social;
    if (!social || social->IsOffline()) return "unknown";
    return social->Me().GuildId > 0 ? "regular" : "none";
}

platform::Seconds RealTime() { return platform::MainLoop::Get().RealTime(); }

void BankSession() {
    if (!GameState::Player || !lastFlushTime) return;
    lastFlushTime = RealTime();
    WrapErrors(Enqueue(game::CreateBankSessionTimeCommand()));
}

platform::Task<void> BeginSession() {
    co_await Enqueue(game::CreateStartSessionCommand());
    game::FeatureHooks::CheckAndStartSeasonalAchievement();
    if (GameState::Player) game::KeepCustomPictureUnlocked(*GameState::Player);
}

} // namespace

void StartSession() {
    if (!GameState::Player) return;
    lastFlushTime = RealTime();
    WrapErrors(BeginSession());
}

bool BeginDay() {
    if (!GameState::Player) return false;
    const game::Player& player = *GameState::Player;
    const int today = platform::DayIndex(GameTime::NowLocal());
    if (!game::IsNewDay(today, player.dau_date())) return false;
    game::LogInventory(*GameState::Player, GameTime::Now());
    Stats::Count(StatsAction::dau,
                 {{StatsProp::level, FormatNumber(player.highest_level_completed())},
                  {StatsProp::is_facebook_connected, game::FeatureHooks::IsConnectedToSocialNetwork()},
                  {StatsProp::team_type, TeamType()}});
    if (today == player.dau_date() + 1 && ServiceLocator::Adjust->LogEventOnce("d1_retainer"))
        Stats::Count(StatsAction::d1_retainer);
    WrapErrors(Enqueue(game::CreateLogDAUCommand(today)));
    ServiceLocator::Analytics->LogDAU();
    return true;
}

void OnResume() { StartSession(); }

void OnSuspend() {
    BankSession();
    lastFlushTime.reset();
}

void OnRestart() { lastFlushTime.reset(); }

void Update() {
    if (!lastFlushTime || RealTime() - *lastFlushTime <= bankInterval) return;
    BankSession();
    if (GameState::LoadComplete) BeginDay();
}

platform::TimeSpan SessionDuration() {
    if (!GameState::Player || !GameState::Player->record.has_session_time()) return {};
    return std::max(platform::TimeSpan::zero(),
                    GameTime::Now() - game::ToTime(GameState::Player->record.session_time()));
}

} // namespace client::SessionManager
