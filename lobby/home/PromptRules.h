#pragma once

#include "ads/planner/Pace.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// The arrivals after which a prompt is asked.
enum class PromptTrigger {
    Any,
    Start,
    StartOrMatch,
    Match,
    AllOthers // asked after all others, even if one of them has opened; not after HomeArrival::Return
};

enum class ExtraRule {
    Nothing,
    CanWait,       // can wait: postponed if another prompt has opened within the last minute
    AnnouncesEvent // only announces an event that has begun: at most one a day
};

/// The rules for one prompt at home. A prompt that brings either a reward or news is Due, and calls HasRoomFor itself.
struct PromptRules {
    constexpr PromptRules(HomePrompt prompt, PromptTrigger arrival, Unasked kind,
                          ExtraRule extraRule = ExtraRule::Nothing)
        : Prompt(prompt), Arrival(arrival), Kind(kind), Extra(extraRule) {}

    HomePrompt Prompt;
    PromptTrigger Arrival;
    Unasked Kind;
    ExtraRule Extra;
};

constexpr auto promptRules = std::to_array<PromptRules>({
    {HomePrompt::Reminder, PromptTrigger::Start, Unasked::Due},
    {HomePrompt::TileStyleIntro, PromptTrigger::Any, Unasked::News},
    {HomePrompt::FirstMatch, PromptTrigger::Start, Unasked::Due},
    {HomePrompt::NewAccount, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::Lesson, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::Missions, PromptTrigger::Any, Unasked::News},
    {HomePrompt::Account, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::PendingReward, PromptTrigger::Any, Unasked::Reward}, // rewards for missions can wait
    {HomePrompt::LevelUp, PromptTrigger::Any, Unasked::Reward},
    {HomePrompt::SeasonReward, PromptTrigger::Any, Unasked::Reward},
    {HomePrompt::LatePurchase, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::Invitation, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::LoginCalendar, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::EndedLeague, PromptTrigger::Any, Unasked::Due, ExtraRule::CanWait},
    {HomePrompt::DuelJourney, PromptTrigger::Start, Unasked::News},
    {HomePrompt::WelcomeBack, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::EndedMatches, PromptTrigger::Any, Unasked::Due, ExtraRule::CanWait},
    {HomePrompt::DuelJourneyIntro, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::TrackingReward, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::TileShop, PromptTrigger::Any, Unasked::News},
    {HomePrompt::Season, PromptTrigger::Any, Unasked::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::CollectionEvent, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::TravelWorldIntro, PromptTrigger::Any, Unasked::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::SubscriberGifts, PromptTrigger::Any, Unasked::Reward},
    {HomePrompt::Planner, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::MessageOfTheDay, PromptTrigger::Any, Unasked::News},
    {HomePrompt::SoloEventReward, PromptTrigger::Any, Unasked::Reward},
    {HomePrompt::PointsChest, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::MonthChests, PromptTrigger::Any, Unasked::Reward},
    {HomePrompt::EndedRewardPass, PromptTrigger::Any, Unasked::Due, ExtraRule::CanWait},
    {HomePrompt::FirstInvitation, PromptTrigger::Any, Unasked::Due},
    {HomePrompt::Notifications, PromptTrigger::Any, Unasked::Question},
    {HomePrompt::NewMatch, PromptTrigger::Any, Unasked::Question},
    {HomePrompt::FeatureUnlocked, PromptTrigger::Any, Unasked::News},
    {HomePrompt::NewQuest, PromptTrigger::Any, Unasked::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::EventBegins, PromptTrigger::Any, Unasked::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::ProgressiveOffer, PromptTrigger::Any, Unasked::Offer},
    {HomePrompt::SoloJourney, PromptTrigger::Any, Unasked::News, ExtraRule::AnnouncesEvent},
    {HomePrompt::PickPrize, PromptTrigger::Any, Unasked::News},
    {HomePrompt::PiggyBank, PromptTrigger::Start, Unasked::Offer},
    {HomePrompt::Milestones, PromptTrigger::Any, Unasked::News},
    {HomePrompt::Achievements, PromptTrigger::Any, Unasked::News},
    {HomePrompt::LimitedAvatars, PromptTrigger::Any, Unasked::News},
    {HomePrompt::BrainChallengeReward, PromptTrigger::StartOrMatch, Unasked::Due, ExtraRule::CanWait},
    {HomePrompt::WeekendTourneyReward, PromptTrigger::StartOrMatch, Unasked::Due, ExtraRule::CanWait},
    {HomePrompt::BoardSize, PromptTrigger::Match, Unasked::Question},
    {HomePrompt::AchievementNews, PromptTrigger::AllOthers, Unasked::Due}, // brings rewards or news
});

static_assert(promptRules.size() == std::size_t(HomePrompt::End), "each HomePrompt needs a row in promptRules");
static_assert(
    [] {
        for (std::size_t i = 0; i < promptRules.size(); ++i)
            if (promptRules[i].Prompt != HomePrompt(i)) return false;
        return true;
    }(),
    "the rows of promptRules stand in the order of HomePrompt");

constexpr const PromptRules& RulesOf(HomePrompt prompt) { return promptRules[std::size_t(prompt)]; }

} // namespace client
