#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"

namespace client {

/// The arrivals at the home screen after which a prompt may open: any arrival, the start of the game, or the end of a
/// match.
enum class PromptTrigger {
    Any,
    Start,
    StartOrMatch,
    Match,
    // Only after the game starts or after a match, once all other prompts have been checked. May open even if one of
    // those has just been shown.
    AfterAllOthers
};

enum class ExtraRule {
    Nothing,
    CanWait,       // may be postponed if another prompt has opened within the last minute
    AnnouncesEvent // only announces that an event has begun: at most one such prompt is shown per day
};

/// Defines when a prompt may open on the home screen. Some prompts show rewards, or news if there are no rewards. They
/// have the kind Due, so that no cooldown delays the rewards, and call MayOpenPrompt themselves before they show news.
struct PromptRules {
    constexpr PromptRules(HomePrompt prompt, PromptTrigger trigger, PromptKind kind,
                          ExtraRule extraRule = ExtraRule::Nothing)
        : Prompt(prompt), Arrival(trigger), Kind(kind), Extra(extraRule) {}

    HomePrompt Prompt;
    PromptTrigger Arrival;
    PromptKind Kind;
    ExtraRule Extra;
};

constexpr auto promptRules = std::to_array<PromptRules>({
    {HomePrompt::Reminder, PromptTrigger::Start, PromptKind::Due},
    {HomePrompt::TileStyleIntro, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::FirstMatch, PromptTrigger::Start, PromptKind::Due},
    {HomePrompt::NewAccount, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::Lesson, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::Missions, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::Account, PromptTrigger::Any, PromptKind::Due},
    // If the pending reward is the final reward for the missions, this prompt may be postponed like those with
    // ExtraRule::CanWait.
    {HomePrompt::PendingReward, PromptTrigger::Any, PromptKind::Reward},
    {HomePrompt::LevelUp, PromptTrigger::Any, PromptKind::Reward},
    {HomePrompt::SeasonReward, PromptTrigger::Any, PromptKind::Reward},
    {HomePrompt::LatePurchase, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::PendingLink, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::LoginCalendar, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::EndedLeague, PromptTrigger::Any, PromptKind::Due, ExtraRule::CanWait},
    {HomePrompt::DuelJourney, PromptTrigger::Start, PromptKind::News},
    {HomePrompt::WelcomeBack, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::EndedMatches, PromptTrigger::Any, PromptKind::Due, ExtraRule::CanWait},
    {HomePrompt::DuelJourneyIntro, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::TrackingReward, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::TileShop, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::Season, PromptTrigger::Any, PromptKind::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::CollectionEvent, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::TravelWorldIntro, PromptTrigger::Any, PromptKind::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::SubscriberGifts, PromptTrigger::Any, PromptKind::Reward},
    {HomePrompt::Planner, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::MessageOfTheDay, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::SoloEventReward, PromptTrigger::Any, PromptKind::Reward},
    {HomePrompt::PointsChest, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::MonthChests, PromptTrigger::Any, PromptKind::Reward},
    {HomePrompt::EndedRewardPass, PromptTrigger::Any, PromptKind::Due, ExtraRule::CanWait},
    {HomePrompt::FirstInvitation, PromptTrigger::Any, PromptKind::Due},
    {HomePrompt::Notifications, PromptTrigger::Any, PromptKind::Question},
    {HomePrompt::NewMatch, PromptTrigger::Any, PromptKind::Question},
    {HomePrompt::FeatureUnlocked, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::NewQuest, PromptTrigger::Any, PromptKind::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::EventBegins, PromptTrigger::Any, PromptKind::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::ProgressiveOffer, PromptTrigger::Any, PromptKind::Offer},
    {HomePrompt::SoloJourney, PromptTrigger::Any, PromptKind::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::PickPrize, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::PiggyBank, PromptTrigger::Start, PromptKind::Offer},
    {HomePrompt::Milestones, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::Achievements, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::LimitedAvatars, PromptTrigger::Any, PromptKind::News},
    {HomePrompt::BrainChallenge, PromptTrigger::StartOrMatch, PromptKind::Due, ExtraRule::CanWait},
    {HomePrompt::WeekendTourneyReward, PromptTrigger::StartOrMatch, PromptKind::Due, ExtraRule::CanWait},
    {HomePrompt::BoardSize, PromptTrigger::Match, PromptKind::Question},
    // This prompt has the kind Due, since it may show rewards.
    {HomePrompt::AchievementNews, PromptTrigger::AfterAllOthers, PromptKind::Due},
});

static_assert(promptRules.size() == std::size_t(HomePrompt::End), "each HomePrompt needs a row in promptRules");
static_assert(
    [] {
        for (std::size_t i = 0; i < promptRules.size(); ++i)
            if (promptRules[i].Prompt != HomePrompt(i)) return false;
        return true;
    }(),
    "the rows of promptRules must be in the order of HomePrompt");

constexpr const PromptRules& RulesOf(HomePrompt prompt) { return promptRules[std::size_t(prompt)]; }

} // namespace client
