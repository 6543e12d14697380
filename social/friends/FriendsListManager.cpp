#include "social/friends/FriendsListManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "match/game_over/MatchResult.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/MatchOpener.h"
#include "match/rules/MatchNews.h"
#include "services/social/SocialManager.h"
#include "social/friends/FriendDialogs.h"
#include "social/friends/FriendsCommands.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"

namespace client {

using platform::Errand;
using platform::Task;

namespace {

constexpr const char* kAddFriendPromptKey = "friends_list_prompt_cd";

const game::FriendsListState& State() { return GameState::Player->record.friends_list_state(); }
const game::GlobalTuningComponent& Tuning() { return game::Tuning(*GameState::Player); }

void TellFailure(const char* key) {
    WrapErrors(AlertDialog::Display(Loc::alize(game::Embedded, "oops"), Loc::alize(game::Embedded, key)));
}

/// Whom he did something with last comes first, then the others by name.
bool ComesFirst(const PlayerProfile& a, const PlayerProfile& b) {
    const auto& times = State().friend_interactions();
    const auto first = times.find(a.PlayerId), second = times.find(b.PlayerId);
    if (first == times.end() && second == times.end()) return a.ScreenName < b.ScreenName;
    if (first == times.end() || second == times.end()) return first != times.end();
    return game::ToTime(first->second) > game::ToTime(second->second);
}

} // namespace

void FriendsListManager::Init() {
    MatchNews::TurnTaken.Add(*this, &FriendsListManager::OnTurnTaken);
    MatchNews::MatchOver.Add(*this, &FriendsListManager::OnMatchOver);
}

void FriendsListManager::OnTurnTaken(const TurnNews& turn) {
    if (!turn.Match.IsPractice && IsPlayerFriend(turn.OpponentId))
        WrapErrors(Enqueue(game::CreateFriendsListInteractionCommand(turn.OpponentId)));
}

void FriendsListManager::OnMatchOver(const MatchResult& result) {
    const auto& social = ServiceLocator::Social;
    if (!result.Match.IsPractice && social && Contains(social->Bots(), result.OpponentId))
        TrySetBotAdds(result.OpponentId);
}

bool FriendsListManager::IsFeatureUnlocked() { return Feature::IsUnlocked(game::KnownETs::FeatureFriendsList); }
bool FriendsListManager::IsPlayerFriend(std::int64_t playerId) {
    return IsFeatureUnlocked() && ServiceLocator::Social &&
           Contains(ServiceLocator::Social->Me().FollowingPlayerIds, playerId);
}
int FriendsListManager::FriendListLimit() { return Tuning().friends_list_limit(); }

Task<std::vector<PlayerProfile>> FriendsListManager::LoadAllFriends() {
    auto profiles =
        co_await ServiceLocator::Social->LoadPlayerProfiles(ServiceLocator::Social->Me().FollowingPlayerIds);
    std::vector<PlayerProfile> friends;
    for (auto& [id, profile] : profiles)
        if (!profile.IsDeleted) friends.push_back(std::move(profile));
    std::ranges::sort(friends, &ComesFirst);
    co_return friends;
}

// --- One friend

Errand<bool> FriendsListManager::TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (int(social->Me().FollowingPlayerIds.size()) >= FriendListLimit()) {
        TellThatTheListIsFull();
        co_return false;
    }
    co_await LoadingScreen::Display();
    const int error = co_await social->UpdateFollowingStatus(true, playerId, true);
    std::map<std::int64_t, PlayerProfile> profiles;
    if (error == ServiceError::OK) {
        Stats::Count(StatsAction::friend_list_add_friend, {{StatsProp::source, source}});
        WrapErrors(Enqueue(game::CreateFriendsListInteractionCommand(playerId)));
        profiles = co_await social->LoadPlayerProfiles({playerId});
    }
    co_await LoadingScreen::Hide();
    if (error != ServiceError::OK) {
        TellFailure("friends_list_add_friend_fail");
        co_return false;
    }
    const auto profile = profiles.find(playerId);
    co_return profile != profiles.end() && co_await GreetNewFriend(profile->second, canPlayNow);
}

Errand<bool> FriendsListManager::TryRemoveFriend(std::int64_t playerId) {
    co_await LoadingScreen::Display();
    const int error = co_await ServiceLocator::Social->UpdateFollowingStatus(false, playerId, false);
    co_await LoadingScreen::Hide();
    if (error != ServiceError::OK) TellFailure("friends_list_remove_fail");
    co_return error == ServiceError::OK;
}

Errand<bool> FriendsListManager::StartMatchWithFriend(PlayerProfile profile, std::string source) {
    const std::string id = co_await BeginNewMatch(
        {.Source = "friends_list_new_friend",
         .Wish = {.difficulty = GameState::CurrentGameDifficulty(), .forceBotMatch = profile.IsBot},
         .Opponent = profile.PlayerId});
    if (id.empty()) co_return false;
    Stats::Count(StatsAction::friend_play,
                 {{StatsProp::source, source},
                  {StatsProp::opponent, std::string(profile.IsBot ? "bot_friend" : "human_friend")}});
    ServiceLocator::Matches->OnMatchWanted(id);
    co_return true;
}

// --- Who may become one

Task<std::optional<PlayerProfile>> FriendsListManager::GetAddFriendAutoPrompt() {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    const auto now = GameTime::Now();
    const auto sinceLast = game::GetTimeSinceTimer(*GameState::Player, kAddFriendPromptKey, now);
    if (!IsFeatureUnlocked() || !social || social->IsOffline() ||
        sinceLast < Tuning().friends_list_add_prompt_cooldown())
        co_return std::nullopt;
    std::vector<std::int64_t> candidates = social->Me().FollowerPlayerIds;
    for (const auto& [bot, offer] : State().bot_add_timers())
        if (game::ToTime(offer) <= now) candidates.push_back(bot);
    for (const std::int64_t id : candidates) {
        if (IsPlayerFriend(id) || State().follower_prompted().contains(id)) continue;
        const auto found = co_await social->LoadPlayerProfiles({id});
        if (const auto profile = found.find(id); profile != found.end() && !profile->second.IsDeleted)
            co_return profile->second;
    }
    co_return std::nullopt;
}

Errand<void> FriendsListManager::SetFriendAutoPrompted(std::int64_t playerId) {
    co_await EnqueueTogether({game::CreateSetTimerCommand(kAddFriendPromptKey, GameTime::Now()),
                              game::CreateFriendsListPromptCommand(playerId)});
}

void FriendsListManager::TrySetBotAdds(std::int64_t botId) {
    const auto& offers = State().bot_add_timers();
    if (!IsFeatureUnlocked() || int(offers.size()) >= Tuning().bot_add_friend_time_hours_size() ||
        offers.contains(botId) || IsPlayerFriend(botId))
        return;
    WrapErrors(Enqueue(game::CreateFriendsListBotAddCommand(botId)));
}

void FriendsListManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) {
    if (!GameState::Player || !IsFeatureUnlocked() || !ServiceLocator::Social) return;
    int number = 0;
    for (const auto& [bot, offer] : State().bot_add_timers()) {
        const PlayerProfile* profile = ServiceLocator::Social->GetCachedProfile(bot);
        if (!profile || game::ToTime(offer) <= GameTime::Now()) continue;
        schedule(game::ToTime(offer), "",
                 Loc::alize(game::Notifications, fmt::format("friends_list_bot_add_{}", number++ % 3),
                            {{"name", profile->ScreenNameWithoutSuffix()}}));
    }
}

} // namespace client
