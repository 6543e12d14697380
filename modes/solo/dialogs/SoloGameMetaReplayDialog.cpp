#include "modes/solo/dialogs/SoloGameMetaReplayDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

bool IsAtLimit(int day) {
    constexpr int defaultLimit = 3;
    const auto* tuning = game::SoloMonthTuning(*GameState::Player);
    const auto& attempts = GameState::Player->record.solo_game_state().meta_state().attempts_per_day();
    const auto entry = attempts.find(day);
    return entry != attempts.end() && entry->second >= (tuning ? tuning->day_attempt_limit() : defaultLimit);
}

bool IsInCurrentMonth(int day) {
    const auto toDate = [](platform::Time local) { return game::FromDateTime(local, game::DateType_Local); };
    return game::AreSameMonth(toDate(game::DateOfSoloDay(day)), toDate(GameTime::NowLocal()));
}

} // namespace

bool SoloGameMetaReplayDialog::CanOffer(int dayIndex) {
    const auto* board = SoloModeManager::GetGameStateForDay(dayIndex);
    return IsAtLimit(dayIndex) || !board || board->stars_earned() < 3;
}

platform::Task<bool> SoloGameMetaReplayDialog::Display(int dayIndex) {
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Solo/SoloGameMetaReplayDialog";
    parameters->DayIndex = dayIndex;
    return ShowForAnswer(std::move(parameters));
}

void SoloGameMetaReplayDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloGameMetaReplayDialog::TextSwitch, &SoloGameMetaReplayDialog::ReplayStateSwitch,
           &SoloGameMetaReplayDialog::Stars, &SoloGameMetaReplayDialog::DayLabel,
           &SoloGameMetaReplayDialog::CoinCostLabel, &SoloGameMetaReplayDialog::VideoButton,
           &SoloGameMetaReplayDialog::OnAcceptW2EClicked, &SoloGameMetaReplayDialog::OnAcceptCoins>();
}

void SoloGameMetaReplayDialog::Show() {
    const int day = ParametersAs<Parameters>().DayIndex;
    // The calendar shows only the current month, so the player could not return to a board of the last month.
    CloseWhenOver(*this, [this, day] { return isAccepting || IsInCurrentMonth(day); });
    const auto* board = SoloModeManager::GetGameStateForDay(day);
    const int stars = board ? board->stars_earned() : 0;
    const bool isAtLimit = IsAtLimit(day);
    for (size_t i = 0; i < Stars.size(); ++i) SafeSetActive(Stars[i], int(i) < stars);
    ReplayStateSwitch->SetState(isAtLimit ? "limit" : "play");
    TextSwitch->SetState(isAtLimit ? "limit" : stars > 0 ? "replay" : "0stars");
    SafeSetText(DayLabel, SoloModeManager::FormatDay(day));
    SafeSetText(CoinCostLabel, std::to_string(SoloModeManager::ReplayPrice()));
    SafeSetActive(VideoButton, game::FeatureHooks::IsRewardedVideoAvailable());
}

platform::Task<void> SoloGameMetaReplayDialog::Accept(SoloPayment payment) {
    const ReentrancyGuard guard(isAccepting);
    if (!guard) co_return;
    if (co_await ServiceLocator::SoloModeManager->Begin(ParametersAs<Parameters>().DayIndex, true, payment))
        CloseWith(true);
}

} // namespace client
