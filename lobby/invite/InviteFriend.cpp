#include "lobby/invite/InviteFriend.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeStarter.h"
#include "platform/core/Dates.h"
#include "platform/scene/Description.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "social/friends/InviteFriends.h"
#include "state/Feature.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/FlyUpText.h"

namespace game {

using std::chrono::days;

static Time EndOfInviteFriendDays(const LivePlayer& player) {
    return ToTime(player.record.invite_friend_timestamp()) + days(Tuning(player).invite_friend_days_visible());
}

PlayerCommand CreateClickedInviteFriendItemCommand() { return Command(ClickedInviteFriendItemCommand()); }

PlayerCommandResult ExecuteCommand(const ClickedInviteFriendItemCommand&, CommandScope& scope) {
    LivePlayer& player = scope.player;
    // The reward was already given, for instance after a double tap.
    if (player.record.has_clicked_invite_friend()) return OkResult();
    player.record.set_has_clicked_invite_friend(true);
    GrantList reward;
    *reward.Add() = MakeGrant(ResourceGrant, KnownETs::Coins, Tuning(player).invite_friend_coins_rewarded());
    ProcessGrants(player, reward, scope.now, scope.CreateContext(GrantContextType::InviteFriend));
    return OkResult();
}

PlayerCommand CreateSetNextInviteFriendTimestampCommand() { return Command(SetNextInviteFriendTimestampCommand()); }

PlayerCommandResult ExecuteCommand(const SetNextInviteFriendTimestampCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    if (player.has_invite_friend_timestamp() && scope.now < EndOfInviteFriendDays(scope.player)) return OkResult();
    Time nextStart = FromLocalTime(GetStartOfDay(ToLocalTime(scope.now)));
    if (player.has_invite_friend_timestamp()) nextStart += days(Tuning(scope.player).invite_friend_days_hidden());
    *player.mutable_invite_friend_timestamp() = ToTimestamp(nextStart);
    return OkResult();
}

} // namespace game

namespace client {

namespace {

/// Returns whether the match list shows the row "invite a friend" now. If the last period with this row is over,
/// schedules the next one.
bool UpdateShownDays() {
    const game::LivePlayer& player = *GameState::Player;
    if (player.record.has_invite_friend_timestamp() && GameTime::Now() < game::EndOfInviteFriendDays(player))
        return GameTime::Now() >= game::ToTime(player.record.invite_friend_timestamp());
    WrapErrors(Enqueue(game::CreateSetNextInviteFriendTimestampCommand()));
    return false;
}

bool HasLittleToPlay() {
    const auto practice = PracticeStarter::FindAll();
    if (std::ranges::any_of(practice, [](const Match& match) { return !match.IsComplete(); })) return false;
    return !OnlineMatches() || (OnlineMatches()->CountMyTurns() == 0 && OnlineMatches()->CountUnfinishedMatches() < 3);
}

} // namespace

bool InviteFriendRow::UpdateVisibility() {
    if (!GameState::Player || !Feature::IsUnlocked(game::KnownETs::InviteFriendFeature)) return false;
    if (!PersonalInviteLinkManager::HasShareableLink()) return false;
    return GameState::Player->record.has_clicked_invite_friend() ? HasLittleToPlay() : UpdateShownDays();
}

void InviteFriendRow::Describe(platform::Description& d) {
    d.Bind<&InviteFriendRow::OnClicked>();
    d.Optional<&InviteFriendRow::RewardText>();
}

void InviteFriendRow::OnEnabled() {
    if (!GameState::Player) return;
    const bool hasReward = !GameState::Player->record.has_clicked_invite_friend();
    SafeSetActive(RewardText, hasReward);
    SafeSetText(RewardText, game::General, "invite_friend_reward",
                {{"amount", std::to_string(game::Tuning(*GameState::Player).invite_friend_coins_rewarded())}});
}

platform::DetachedTask<void> InviteFriendRow::Invite() {
    const bool isFirst = !GameState::Player->record.has_clicked_invite_friend();
    const bool isSent = co_await InviteFriends("match_list");
    if (!isSent || !isFirst || GameState::Player->record.has_clicked_invite_friend()) co_return;
    co_await Enqueue(game::CreateClickedInviteFriendItemCommand());
    co_await FlyUpText::Play(game::KnownETs::Coins, game::Tuning(*GameState::Player).invite_friend_coins_rewarded());
}

void RegisterInviteFriend(Features& features) {
    features.commands->Add<game::ClickedInviteFriendItemCommand>();
    features.commands->Add<game::SetNextInviteFriendTimestampCommand>(game::SavePolicy::Deferred);
    HomeEntries::Get().AddEntry<InviteFriendRow>(MatchListRow::InviteFriend, "UI/Lobby/InviteFriendRow",
                                                 &InviteFriendRow::UpdateVisibility);
}

} // namespace client
