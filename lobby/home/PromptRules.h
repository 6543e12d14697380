#pragma once

#include "ads/planner/Pace.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// The arrivals after which a prompt is asked.
enum class AskedAfter {
    Any,
    Start,
    StartOrMatch,
    Match,
    AllOthers // asked after all others, even if one of them has opened; not after HomeArrival::Return
};

enum class Besides {
    Nothing,
    CanWait,       // can wait: postponed if another prompt has opened within the last minute
    AnnouncesEvent // only announces an event that has begun: at most one a day
};

/// The rules for one prompt at home. A prompt that brings either a reward or news is Due, and calls HasRoomFor itself.
struct PromptRules {
    constexpr PromptRules(HomePrompt place, AskedAfter arrival, Unasked kind, Besides besides = Besides::Nothing)
        : Place(place), Arrival(arrival), Kind(kind), More(besides) {}

    HomePrompt Place;
    AskedAfter Arrival;
    Unasked Kind;
    Besides More;
};

constexpr auto promptRules = std::to_array<PromptRules>({
    {HomePrompt::Reminder, AskedAfter::Start, Unasked::Due},
    {HomePrompt::TileStyleIntro, AskedAfter::Any, Unasked::News},
    {HomePrompt::FirstMatch, AskedAfter::Start, Unasked::Due},
    {HomePrompt::NewAccount, AskedAfter::Any, Unasked::Due},
    {HomePrompt::Lesson, AskedAfter::Any, Unasked::Due},
    {HomePrompt::Missions, AskedAfter::Any, Unasked::News},
    {HomePrompt::Account, AskedAfter::Any, Unasked::Due},
    {HomePrompt::PendingReward, AskedAfter::Any, Unasked::Reward}, // rewards for missions can wait
    {HomePrompt::LevelUp, AskedAfter::Any, Unasked::Reward},
    {HomePrompt::SeasonReward, AskedAfter::Any, Unasked::Reward},
    {HomePrompt::LatePurchase, AskedAfter::Any, Unasked::Due},
    {HomePrompt::Invitation, AskedAfter::Any, Unasked::Due},
    {HomePrompt::LoginCalendar, AskedAfter::Any, Unasked::Due},
    {HomePrompt::EndedLeague, AskedAfter::Any, Unasked::Due, Besides::CanWait},
    {HomePrompt::DuelJourney, AskedAfter::Start, Unasked::News},
    {HomePrompt::WelcomeBack, AskedAfter::Any, Unasked::Due},
    {HomePrompt::EndedMatches, AskedAfter::Any, Unasked::Due, Besides::CanWait},
    {HomePrompt::DuelJourneyIntro, AskedAfter::Any, Unasked::Due},
    {HomePrompt::TrackingReward, AskedAfter::Any, Unasked::Due},
    {HomePrompt::TileShop, AskedAfter::Any, Unasked::News},
    {HomePrompt::Season, AskedAfter::Any, Unasked::News, Besides::AnnouncesEvent},
    {HomePrompt::CollectionEvent, AskedAfter::Any, Unasked::Due},
    {HomePrompt::TravelWorldIntro, AskedAfter::Any, Unasked::News, Besides::AnnouncesEvent},
    {HomePrompt::SubscriberGifts, AskedAfter::Any, Unasked::Reward},
    {HomePrompt::Planner, AskedAfter::Any, Unasked::Due},
    {HomePrompt::MessageOfTheDay, AskedAfter::Any, Unasked::News},
    {HomePrompt::SoloEventReward, AskedAfter::Any, Unasked::Reward},
    {HomePrompt::PointsChest, AskedAfter::Any, Unasked::Due},
    {HomePrompt::MonthChests, AskedAfter::Any, Unasked::Reward},
    {HomePrompt::EndedRewardPass, AskedAfter::Any, Unasked::Due, Besides::CanWait},
    {HomePrompt::FirstInvitation, AskedAfter::Any, Unasked::Due},
    {HomePrompt::Notifications, AskedAfter::Any, Unasked::Question},
    {HomePrompt::NewMatch, AskedAfter::Any, Unasked::Question},
    {HomePrompt::FeatureUnlocked, AskedAfter::Any, Unasked::News},
    {HomePrompt::NewQuest, AskedAfter::Any, Unasked::News, Besides::AnnouncesEvent},
    {HomePrompt::EventBegins, AskedAfter::Any, Unasked::News, Besides::AnnouncesEvent},
    {HomePrompt::ProgressiveOffer, AskedAfter::Any, Unasked::Offer},
    {HomePrompt::SoloJourney, AskedAfter::Any, Unasked::News, Besides::AnnouncesEvent},
    {HomePrompt::PickPrize, AskedAfter::Any, Unasked::News},
    {HomePrompt::PiggyBank, AskedAfter::Start, Unasked::Offer},
    {HomePrompt::Milestones, AskedAfter::Any, Unasked::News},
    {HomePrompt::Achievements, AskedAfter::Any, Unasked::News},
    {HomePrompt::LimitedAvatars, AskedAfter::Any, Unasked::News},
    {HomePrompt::BrainChallengeReward, AskedAfter::StartOrMatch, Unasked::Due, Besides::CanWait},
    {HomePrompt::WeekendTourneyReward, AskedAfter::StartOrMatch, Unasked::Due, Besides::CanWait},
    {HomePrompt::BoardSize, AskedAfter::Match, Unasked::Question},
    {HomePrompt::AchievementNews, AskedAfter::AllOthers, Unasked::Due}, // brings rewards or news
});

static_assert(promptRules.size() == std::size_t(HomePrompt::End), "each HomePrompt needs a row in promptRules");
static_assert(
    [] {
        for (std::size_t i = 0; i < promptRules.size(); ++i)
            if (promptRules[i].Place != HomePrompt(i)) return false;
        return true;
    }(),
    "the rows of promptRules stand in the order of HomePrompt");

constexpr const PromptRules& RulesOf(HomePrompt place) { return promptRules[std::size_t(place)]; }

} // namespace client
