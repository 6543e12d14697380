#include "lobby/home/HomePrompts.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "economy/due_rewards/DueRewards.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/PromptRules.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "progression/missions/PlayerMissions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

namespace {

LobbyScene* ActiveLobbyScene() {
    return ServiceLocator::UI ? dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene()) : nullptr;
}

bool IsHomeInFront() {
    const LobbyScene* scene = ActiveLobbyScene();
    return scene && GameState::LoadComplete && scene->IsAtHome() && !ServiceLocator::UI->IsDialogOpen() &&
           !HomeEntries::Get().isTutorialRunning();
}

/// Whether the home scene does not accept input yet, for example because it is still being animated into view.
bool IsHomeInputLocked() {
    const LobbyScene* scene = ActiveLobbyScene();
    return scene && !scene->InputEnabled();
}

PromptKind KindOf(HomePrompt prompt) {
    const PromptRules& rules = RulesOf(prompt);
    const bool canWait =
        rules.Extra == ExtraRule::CanWait || (prompt == HomePrompt::PendingReward && IsMissionsRewardDue());
    if (!canWait) return rules.Kind;
    return HasPromptOpenedRecently() ? PromptKind::Reward : PromptKind::Due;
}

bool AnnouncesEvent(HomePrompt prompt) { return RulesOf(prompt).Extra == ExtraRule::AnnouncesEvent; }

bool IsTriggeredBy(HomeArrival arrival, HomePrompt prompt) {
    switch (RulesOf(prompt).Arrival) {
    case PromptTrigger::Any: return true;
    case PromptTrigger::Start: return arrival == HomeArrival::Start;
    case PromptTrigger::StartOrMatch: return arrival != HomeArrival::Return;
    case PromptTrigger::Match: return arrival == HomeArrival::AfterMatch;
    case PromptTrigger::AfterAllOthers: break; // TryOpenAll opens these after all other prompts
    }
    return false;
}

} // namespace

void HomePrompts::Arrive(HomeArrival arrival) {
    if (isDisabled) return;
    pendingArrival = arrival;
    if (!isRunning) WrapErrors(Run());
}

void HomePrompts::Resume() {
    if (isRunning || !IsHomeInFront()) return;
    if (pendingArrival || urgentPrompt)
        WrapErrors(Run());
    else if (const auto prompt = TakeEndedEventPrompt())
        WrapErrors(ShowEventResult(*prompt));
}

void HomePrompts::RetryPrompts() {
    if (isRunning) return;
    if (IsHomeInFront())
        Arrive(HomeArrival::Return);
    else if (ActiveLobbyScene() && ActiveLobbyScene()->IsAtHome() && ServiceLocator::UI->IsDialogOpen() &&
             !pendingArrival && !isDisabled)
        pendingArrival = HomeArrival::Return;
}

Task<void> HomePrompts::ShowEventResult(HomePrompt prompt) {
    const ReentrancyGuard guard(isRunning);
    if (MayOpenPrompt(KindOf(prompt)) && co_await TryOpen(prompt, HomeArrival::Return)) RecordPrompt(KindOf(prompt));
}

Task<void> HomePrompts::Run() {
    const ReentrancyGuard guard(isRunning);
    while (pendingArrival || (urgentPrompt && IsHomeInFront())) {
        co_await platform::EndOfFrame();
        while (IsHomeInputLocked()) co_await platform::NextFrame();
        if (ActiveLobbyScene() && ServiceLocator::UI->IsDialogOpen())
            co_return; // Resume calls this function again once the dialog is closed
        const auto urgent = IsHomeInFront() ? std::exchange(urgentPrompt, std::nullopt) : std::nullopt;
        if (urgent && co_await TryOpen(*urgent, HomeArrival::Return)) {
            RecordPrompt(KindOf(*urgent));
            pendingArrival.reset(); // open only one prompt each time the player returns to the home screen
        }
        if (pendingArrival) co_await TryOpenAll(*std::exchange(pendingArrival, std::nullopt));
    }
}

std::vector<HomePrompt> HomePrompts::OrderFor(HomeArrival arrival) {
    using enum HomePrompt;
    std::vector<HomePrompt> order;
    if (arrival == HomeArrival::Start) order = {PendingLink, WeekendTourneyReward, PendingReward};
    if (arrival == HomeArrival::AfterMatch)
        order = {Account,          Lesson,          PendingReward,
                 PendingLink, // a friend may be waiting for the answer to an invitation
                 Missions,         Notifications,   TileStyleIntro, WeekendTourneyReward,
                 EndedLeague,
                 BrainChallenge, // only shows the reward; the challenge itself is offered when the game starts
                 DuelJourneyIntro, SoloEventReward, PointsChest,    FeatureUnlocked,
                 Season, // early, because the season's items already appear on the player's boards
                 NewQuest,         EventBegins,     SoloJourney,    PickPrize,
                 BoardSize};
    for (const PromptRules& rules : promptRules)
        if (IsTriggeredBy(arrival, rules.Prompt) && !Contains(order, rules.Prompt)) order.push_back(rules.Prompt);
    return order;
}

Task<void> HomePrompts::TryOpenAll(HomeArrival arrival) {
    TakeEndedEventPrompt(); // marks events that have ended as handled, so that Resume does not show their results again
    for (const HomePrompt prompt : OrderFor(arrival)) {
        if (!IsHomeInFront()) break;
        const bool isInRewardSummary = arrival == HomeArrival::Start && KindOf(prompt) == PromptKind::Reward;
        if ((!isInRewardSummary && !MayOpenPrompt(KindOf(prompt))) ||
            (AnnouncesEvent(prompt) && !MayOpenEventPrompt()) || !co_await TryOpen(prompt, arrival))
            continue;
        if (AnnouncesEvent(prompt))
            RecordEventPrompt();
        else
            RecordPrompt(KindOf(prompt));
        break;
    }
    if (arrival == HomeArrival::Return) co_return;
    for (const PromptRules& rules : promptRules)
        if (rules.Arrival == PromptTrigger::AfterAllOthers && IsHomeInFront() && MayOpenPrompt(KindOf(rules.Prompt)))
            co_await TryOpen(rules.Prompt, arrival);
}

Task<bool> HomePrompts::TryOpen(HomePrompt prompt, HomeArrival arrival) {
    const auto& prompts = HomeEntries::Get().Prompts();
    const auto handler = prompts.find(prompt);
    if (handler == prompts.end()) co_return false;
    try {
        co_return co_await handler->second(arrival);
    } catch (const std::exception& error) {
        logger.Error("prompt {} failed: {}", int(prompt), error.what());
        co_return false;
    }
}

} // namespace client
