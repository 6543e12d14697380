#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "match/QuibbletsGameboard.h"
#include "modes/brain_challenge/BrainChallengeWidgets.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/brain_challenge/DailyBrainChallengeDialogs.h"
#include "modes/brain_challenge/DailyBrainChallengeManager.h"
#include "state/FeatureHooks.h"
#include "ui/Features.h"
#include "ui/places/HomeCards.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

std::string FormatGoalTimeLeft() {
    return FormatTimeDigitalTwoParts(std::chrono::seconds(game::BrainSecondsLeft(BrainState())));
}

} // namespace

void DailyBrainChallengeCarouselItem::Describe(platform::Description& d) {
    d.Bind<&DailyBrainChallengeCarouselItem::stateSwitch, &DailyBrainChallengeCarouselItem::timerLabel,
           &DailyBrainChallengeCarouselItem::days, &DailyBrainChallengeCarouselItem::OnClick>();
}

void DailyBrainChallengeCarouselItem::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &DailyBrainChallengeCarouselItem::Setup);
}

void DailyBrainChallengeCarouselItem::Setup() {
    if (!GameState::Player) return;
    const bool isComplete = game::IsBrainTodayComplete(BrainState());
    SafeSetText(timerLabel, FormatGoalTimeLeft());
    days->Show(BrainState().days_completed(), isComplete ? -1 : BrainState().days_completed());
    stateSwitch->SetState(isComplete ? "complete" : game::HasStartedBrain(BrainState()) ? "active" : "start");
}

void DailyBrainChallengeCarouselItem::OnClick() { ServiceLocator::DailyBrainChallenge->ShowDialog(); }

void DailyBrainChallengeWidget::Describe(platform::Description& d) {
    d.Bind<&DailyBrainChallengeWidget::container, &DailyBrainChallengeWidget::timerLabel>();
    d.Optional<&DailyBrainChallengeWidget::checkMatch>();
}

void DailyBrainChallengeWidget::OnEnabled() {
    const auto* board = node->GetUpwards<QuibbletsGameboard>();
    const bool doesMatchCount = !checkMatch || (board && board->Model().Match().IsClassicMatch());
    const bool isActive =
        doesMatchCount && ServiceLocator::DailyBrainChallenge && ServiceLocator::DailyBrainChallenge->IsActive();
    SafeSetActive(container, isActive);
    if (isActive) SafeSetText(timerLabel, FormatGoalTimeLeft());
}

void RegisterBrainChallenge(Features& features) {
    const auto isUnlocked = [] {
        return ServiceLocator::DailyBrainChallenge && ServiceLocator::DailyBrainChallenge->IsUnlocked();
    };
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<DailyBrainChallengeCarouselItem>(HomeCard::BrainChallenge,
                                                   "UI/Carousel/DailyBrainChallengeCarouselItem", isUnlocked);
    HomeCards::Get().SetRank(HomeCard::BrainChallenge, [] {
        return ServiceLocator::DailyBrainChallenge->IsActive() ? HomeCards::DailyGame : HomeCards::DefaultRank;
    });
    home.AddPrompt(HomePrompt::BrainChallenge, [](HomeArrival arrival) -> platform::Task<bool> {
        const auto& manager = ServiceLocator::DailyBrainChallenge;
        if (!manager || AreRewardsDue()) co_return false;
        co_return co_await manager->ShowDialogIfNeeded(arrival == HomeArrival::Start);
    });
    home.AddDestination(game::KnownETs::FeatureDailyBrainChallenge,
                        [](const std::string&) { ServiceLocator::DailyBrainChallenge->ShowDialog(); });

    game::AddBrainCommands(*features.commands);
    game::FeatureHooks::ResetDailyBrainChallenge = &game::ResetBrainDay;
    features.Manager(ServiceLocator::DailyBrainChallenge);
    LocalNotifManager::Get().Add({"daily_brain_challenge", "",
                                  [](const ScheduleReminder& schedule) {
                                      if (const auto& manager = ServiceLocator::DailyBrainChallenge)
                                          manager->ScheduleLocalNotifications(schedule);
                                  },
                                  game::KnownETs::FeatureDailyBrainChallenge});
    features.Widget<BrainDays>();
    features.Widget<DailyBrainChallengeWidget>();
    features.Layout<DailyBrainChallengeCompletedDialog>("UI/Dialogs/DailyBrainChallengeCompletedDialog");
    features.Layout<DailyBrainChallengeStartDialog>("UI/Dialogs/DailyBrainChallengeStartDialog");
    features.Layout<DailyBrainChallengeStartedDialog>("UI/Dialogs/DailyBrainChallengeStartedDialog");
}

} // namespace client
