#include "social/friends/FriendsListManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/NameOrder.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/NewMatch.h"
#include "match/rules/MatchHooks.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/FriendCommands.h"
#include "social/friends/PlayerQuestion.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

constexpr const char* suggestionTimer = "friends_list_prompt_cd";
constexpr int notificationTextCount = 3;

const game::FriendsListState& GetFriendsState() { return GameState::Player->record.friends_list_state(); }
const char* GetPlayerType(const PlayerProfile& profile) { return profile.IsBot ? "bot" : "human"; }
const std::vector<std::int64_t>& GetFollowedPlayers() {
    static const std::vector<std::int64_t> none;
    return ServiceLocator::Social ? ServiceLocator::Social->Friends() : none;
}

bool IsSuggestionOnCooldown() {
    return game::GetTimeSinceTimer(GameState::Player->record, suggestionTimer, GameTime::Now()) <
           game::Tuning(*GameState::Player).friends_list_add_prompt_cooldown();
}

/// Whether to suggest this player as a friend: not a friend yet, not blocked, and not suggested before.
bool CanSuggest(std::int64_t playerId) {
    const auto& matches = ServiceLocator::Social->Matches;
    return !Contains(GetFollowedPlayers(), playerId) && !GetFriendsState().follower_prompted().contains(playerId) &&
           !(matches && matches->IsBlocked(playerId));
}

/// Tells the service to follow or unfollow a player. If that fails, shows an error and returns false.
DetachedTask<bool> SetFollowing(std::int64_t playerId, bool isFollowing) {
    const int error =
        co_await WithLoadingScreen(ServiceLocator::Social->UpdateFollowingStatus(isFollowing, playerId, isFollowing));
    if (error)
        WrapErrors(AlertDialog::DisplayFailure(
            Loc::alize(game::Embedded, "oops"),
            Loc::alize(game::Embedded, isFollowing ? "friends_list_add_friend_fail" : "friends_list_remove_fail")));
    co_return !error;
}

} // namespace

void FriendsListManager::Init() {
    MatchHooks::TurnTaken.Add(*this, [this](const TurnSummary& turn) {
        if (IsPlayerFriend(turn.OpponentId))
            WrapErrors(Enqueue(game::CreateFriendsListInteractionCommand(turn.OpponentId)));
    });
    MatchHooks::MatchOver.Add(*this, [this](const MatchResult& result) {
        if (const auto& social = ServiceLocator::Social; social && Contains(social->Bots(), result.Match.OpponentId()))
            TrySetBotAdds(result.Match.OpponentId());
    });
}

int FriendsListManager::FriendListLimit() const { return game::Tuning(*GameState::Player).friends_list_limit(); }
bool FriendsListManager::IsFeatureUnlocked() const { return Feature::IsUnlocked(game::KnownETs::FeatureFriendsList); }
bool FriendsListManager::IsPlayerFriend(std::int64_t playerId) const {
    return Contains(GetFollowedPlayers(), playerId) && IsFeatureUnlocked();
}

FriendsListManager::FriendCount FriendsListManager::GetFriendStatsCount() const {
    FriendCount count;
    for (const std::int64_t id : GetFollowedPlayers())
        ++(Contains(ServiceLocator::Social->Bots(), id) ? count.Bots : count.Human);
    return count;
}

Task<std::vector<PlayerProfile>> FriendsListManager::LoadAllFriendsProfiles() {
    std::vector<PlayerProfile> friends;
    if (!ServiceLocator::Social) co_return friends;
    for (auto& [id, profile] : co_await ServiceLocator::Social->LoadPlayerProfiles(GetFollowedPlayers()))
        if (!profile.IsDeleted) friends.push_back(std::move(profile));
    std::ranges::sort(friends, &SortsBefore, &PlayerProfile::ScreenName);
    std::ranges::stable_sort(friends, [](const PlayerProfile& one, const PlayerProfile& other) {
        return game::WasMetMoreRecently(GameState::Player->record, one.PlayerId, other.PlayerId);
    });
    co_return friends;
}

DetachedTask<bool> FriendsListManager::TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow) {
    if (int(GetFollowedPlayers().size()) >= FriendListLimit()) {
        WrapErrors(
            AlertDialog::Display(Loc::alize("friends_list_full"),
                                 Loc::alize("friends_list_limit", {{"number", FormatNumber(FriendListLimit())}})));
        co_return false;
    }
    if (!co_await SetFollowing(playerId, true)) co_return false;
    Stats::Count(StatsAction::friend_list_add_friend, {{StatsProp::source, source}});
    WrapErrors(Enqueue(game::CreateFriendsListInteractionCommand(playerId)));
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({playerId});
    if (profiles.empty()) co_return false;
    const PlayerProfile& newFriend = profiles.begin()->second;
    const bool wantsToPlay = co_await PlayerQuestionDialog::Display(
        {.Profile = newFriend,
         .Header = Loc::alize("friends_list_new_title"),
         .Body = Loc::alize("friends_list_new_desc", {{"name", GetDisplayName(newFriend)}}),
         .Yes = canPlayNow ? Loc::alize("friends_list_play_now") : ""});
    if (!wantsToPlay || !canPlayNow) co_return false;
    co_return co_await StartMatchWithFriend(newFriend, "new_friend");
}

DetachedTask<bool> FriendsListManager::TryRemoveFriend(std::int64_t playerId) { return SetFollowing(playerId, false); }

DetachedTask<bool> FriendsListManager::StartMatchWithFriend(PlayerProfile profile, std::string source) {
    const std::string matchId = co_await BeginNewMatch(
        {.Source = "friends_list_new_friend",
         .Options = {.difficulty = GameState::CurrentGameDifficulty(), .forceBotMatch = profile.IsBot},
         .Opponent = profile.PlayerId,
         .RequiresThisOpponent = true});
    if (matchId.empty()) co_return false;
    Stats::Count(StatsAction::friend_play,
                 {{StatsProp::source, source}, {StatsProp::opponent, profile.IsBot ? "bot_friend" : "human_friend"}});
    if (OnlineMatches()) OnlineMatches()->OnOpenMatchRequested(matchId);
    co_return true;
}

int FriendsListManager::CountSuggestions() const {
    if (!ServiceLocator::Social || IsSuggestionOnCooldown()) return 0;
    return int(std::ranges::count_if(ServiceLocator::Social->Me().FollowerPlayerIds, &CanSuggest));
}

Task<std::optional<PlayerProfile>> FriendsListManager::GetAddFriendAutoPrompt() {
    const auto& social = ServiceLocator::Social;
    const game::Time now = GameTime::Now();
    if (!social || social->IsOffline() || !IsFeatureUnlocked() || IsSuggestionOnCooldown()) co_return std::nullopt;
    std::vector<std::int64_t> candidates = social->Me().FollowerPlayerIds;
    for (const auto& [bot, requestTime] : GetFriendsState().bot_add_timers())
        if (now >= game::ToTime(requestTime)) candidates.push_back(bot);
    for (const std::int64_t id : candidates) {
        if (!CanSuggest(id)) continue;
        const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({id});
        if (!profiles.empty() && !profiles.begin()->second.IsDeleted) co_return profiles.begin()->second;
    }
    co_return std::nullopt;
}

Task<bool> FriendsListManager::SuggestFriend() {
    const ReentrancyGuard guard(isSuggesting);
    if (!guard) co_return false;
    const auto candidate = co_await GetAddFriendAutoPrompt();
    if (!candidate) co_return false;
    Stats::Count(StatsAction::friend_list_new_friend_pop_up, {{StatsProp::type, GetPlayerType(*candidate)}});
    std::vector<game::PlayerCommand> commands;
    commands.push_back(game::CreateSetTimerCommand(suggestionTimer, GameTime::Now()));
    commands.push_back(game::CreateFriendsListPromptCommand(candidate->PlayerId));
    WrapErrors(EnqueueTogether(std::move(commands)));
    const std::string name = GetDisplayName(*candidate);
    const bool isAccepted = co_await PlayerQuestionDialog::Display(
        {.Profile = *candidate,
         .Header = Loc::alize("friends_list_add_friend_title", {{"name", name}}),
         .Body = Loc::alize(candidate->IsBot ? "friends_list_add_friend_desc" : "friends_list_has_added_you",
                            {{"name", name}}),
         .Yes = Loc::alize("friends_list_add")});
    if (!isAccepted) co_return false;
    co_return co_await TryAddNewFriend(candidate->PlayerId, "add_friend_pop_up", true);
}

void FriendsListManager::TrySetBotAdds(std::int64_t botId) {
    const auto& timers = GetFriendsState().bot_add_timers();
    if (IsFeatureUnlocked() && int(timers.size()) < game::MaxBotFriendRequests(*GameState::Player) &&
        !IsPlayerFriend(botId) && !timers.contains(botId))
        WrapErrors(Enqueue(game::CreateFriendsListBotAddCommand(botId)));
}

void FriendsListManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    if (!ServiceLocator::Social || !IsFeatureUnlocked()) return;
    for (const auto& [bot, requestTime] : GetFriendsState().bot_add_timers()) {
        const PlayerProfile* profile = ServiceLocator::Social->GetCachedProfile(bot);
        if (profile && game::ToTime(requestTime) > GameTime::Now())
            schedule(game::ToTime(requestTime), "",
                     Loc::alize(game::Notifications,
                                fmt::format("friends_list_bot_add_{}", Random::Shared().Next(notificationTextCount)),
                                {{"name", profile->ScreenNameWithoutSuffix()}}));
    }
}

} // namespace client
