#include "progression/session/SessionManager.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "platform/core/MainLoop.h"
#include "progression/session/SessionCommands.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/ProfileMetadata.h"
#include "ui/Features.h"

namespace client {

void RegisterSession(Features& features) {
    game::AddSessionCommands(*features.commands);
    features.At(Moment::EveryFrame, &SessionManager::Update);
    features.At(Moment::Leaving, &SessionManager::OnSuspend);
    features.At(Moment::Return, &SessionManager::OnResume);
    features.At(Moment::Restart, &SessionManager::OnRestart);
}

} // namespace client

namespace client::SessionManager {

namespace {

constexpr platform::Seconds BankEvery{60};

std::optional<platform::Seconds> lastFlushTime; // none while no session runs

platform::Seconds RealTime() { return platform::MainLoop::Get().RealTime(); }

void BankSession() {
    if (!GameState::Player || !lastFlushTime) return;
    lastFlushTime = RealTime();
    WrapErrors(Enqueue(game::CreateBankSessionTimeCommand()));
}

platform::Task<void> BeginSession() {
    co_await Enqueue(game::CreateStartSessionCommand());
    game::FeatureHooks::CheckAndStartSeasonalAchievement();
    if (GameState::Player) game::KeepCustomProfilePicture(*GameState::Player);
}

} // namespace

void StartSession() {
    if (!GameState::Player) return;
    lastFlushTime = RealTime();
    WrapErrors(BeginSession());
}

void OnResume() { StartSession(); }

void OnSuspend() {
    BankSession();
    lastFlushTime.reset();
}

void OnRestart() { lastFlushTime.reset(); }

void Update() {
    if (lastFlushTime && RealTime() - *lastFlushTime > BankEvery) BankSession();
}

platform::TimeSpan SessionDuration() {
    if (!GameState::Player || !GameState::Player->record.has_session_time()) return {};
    return std::max(platform::TimeSpan::zero(),
                    GameTime::Now() - game::ToTime(GameState::Player->record.session_time()));
}

} // namespace client::SessionManager
