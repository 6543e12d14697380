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

LobbyScene* Scene() {
    return ServiceLocator::UI ? dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene()) : nullptr;
}

bool IsHomeInFront() {
    const LobbyScene* scene = Scene();
    return scene && GameState::LoadComplete && scene->IsAtHome() && !ServiceLocator::UI->IsDialogOpen() &&
           !HomeEntries::Get().isLessonRunning();
}

/// Whether the home scene is still sliding in.
bool IsStillArriving() {
    const LobbyScene* scene = Scene();
    return scene && !scene->InputEnabled();
}

Unasked KindOf(HomePrompt place) {
    const PromptRules& rules = RulesOf(place);
    const bool canWait =
        rules.More == Besides::CanWait || (place == HomePrompt::PendingReward && IsMissionsRewardDue());
    if (!canWait) return rules.Kind;
    return HasJustMetSomething() ? Unasked::Reward : Unasked::Due;
}

bool AnnouncesEvent(HomePrompt place) { return RulesOf(place).More == Besides::AnnouncesEvent; }

bool IsAskedAfter(HomeArrival arrival, HomePrompt place) {
    switch (RulesOf(place).Arrival) {
    case AskedAfter::Any: return true;
    case AskedAfter::Start: return arrival == HomeArrival::Start;
    case AskedAfter::StartOrMatch: return arrival != HomeArrival::Return;
    case AskedAfter::Match: return arrival == HomeArrival::AfterMatch;
    case AskedAfter::AllOthers: break; // AskAll handles these
    }
    return false;
}

} // namespace

void HomePrompts::Arrive(HomeArrival arrival) {
    if (isOff) return;
    next = arrival;
    if (!isRunning) WrapErrors(Run());
}

void HomePrompts::Resume() {
    if (isRunning || !IsHomeInFront()) return;
    if (next || urgent)
        WrapErrors(Run());
    else if (const auto place = TakeNewlyEndedEvent())
        WrapErrors(ShowEnding(*place));
}

void HomePrompts::LookAgain() {
    if (isRunning) return;
    if (IsHomeInFront())
        Arrive(HomeArrival::Return);
    else if (Scene() && Scene()->IsAtHome() && ServiceLocator::UI->IsDialogOpen() && !next && !isOff)
        next = HomeArrival::Return;
}

Task<void> HomePrompts::ShowEnding(HomePrompt place) {
    const ReentrancyGuard guard(isRunning);
    if (HasRoomFor(KindOf(place)) && co_await Ask(place, HomeArrival::Return)) RecordPrompt(KindOf(place));
}

Task<void> HomePrompts::Run() {
    const ReentrancyGuard guard(isRunning);
    while (next || (urgent && IsHomeInFront())) {
        co_await platform::EndOfFrame();
        while (IsStillArriving()) co_await platform::NextFrame();
        if (Scene() && ServiceLocator::UI->IsDialogOpen()) co_return; // Resume continues once the dialog is closed
        const auto first = IsHomeInFront() ? std::exchange(urgent, std::nullopt) : std::nullopt;
        if (first && co_await Ask(*first, HomeArrival::Return)) {
            RecordPrompt(KindOf(*first));
            next.reset(); // one prompt per arrival
        }
        if (next) co_await AskAll(*std::exchange(next, std::nullopt));
    }
}

std::vector<HomePrompt> HomePrompts::OrderFor(HomeArrival arrival) {
    using enum HomePrompt;
    std::vector<HomePrompt> order;
    if (arrival == HomeArrival::Start) order = {Invitation, WeekendTourneyReward, PendingReward};
    if (arrival == HomeArrival::AfterMatch)
        order = {Account,
                 Lesson,
                 PendingReward,
                 Invitation, // a friend is waiting
                 Missions,
                 Notifications,
                 TileStyleIntro,
                 WeekendTourneyReward,
                 EndedLeague,
                 BrainChallengeReward, // only for its reward; the challenge itself is offered at a start
                 DuelJourneyIntro,
                 SoloEventReward,
                 PointsChest,
                 FeatureUnlocked,
                 Season, // its items are on the player's boards already
                 NewQuest,
                 EventBegins,
                 SoloJourney,
                 PickPrize,
                 BoardSize};
    for (const PromptRules& rules : promptRules)
        if (IsAskedAfter(arrival, rules.Place) && !Contains(order, rules.Place)) order.push_back(rules.Place);
    return order;
}

Task<void> HomePrompts::AskAll(HomeArrival arrival) {
    TakeNewlyEndedEvent(); // records ended events as known, so that Resume does not show them as well
    for (const HomePrompt place : OrderFor(arrival)) {
        if (!IsHomeInFront()) break;
        const bool isGathered = arrival == HomeArrival::Start && KindOf(place) == Unasked::Reward;
        if ((!isGathered && !HasRoomFor(KindOf(place))) || (AnnouncesEvent(place) && !HasRoomForEvent()) ||
            !co_await Ask(place, arrival))
            continue;
        if (AnnouncesEvent(place))
            RecordEventPrompt();
        else
            RecordPrompt(KindOf(place));
        break;
    }
    if (arrival == HomeArrival::Return) co_return;
    for (const PromptRules& rules : promptRules)
        if (rules.Arrival == AskedAfter::AllOthers && IsHomeInFront() && HasRoomFor(KindOf(rules.Place)))
            co_await Ask(rules.Place, arrival);
}

Task<bool> HomePrompts::Ask(HomePrompt place, HomeArrival arrival) {
    const auto& prompts = HomeEntries::Get().Prompts();
    const auto prompter = prompts.find(place);
    if (prompter == prompts.end()) co_return false;
    try {
        co_return co_await prompter->second(arrival);
    } catch (const std::exception& error) {
        logger.Error("prompt {} failed: {}", int(place), error.what());
        co_return false;
    }
}

} // namespace client
