#include "match/lifecycle/MatchInvitations.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "match/lifecycle/MatchTimes.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Tuning.h"
#include "ui/Loc.h"

namespace client {

using platform::DetachedTask;

namespace {

const platform::Log invitationsLog("client.GameMatchManager");

constexpr int invitationRetryDelay = 60, refusalRetryDelay = 86'400; // seconds
constexpr int maxAttemptsPerCall = 25;

/// Whether the player is active enough for the game to invite other players automatically.
bool IsPowerUser(const game::LivePlayer& player) {
    const int days = player.record.dau_count();
    const int turnsPerDay = days > 0 ? player.record.turns_completed() / days : 0;
    return game::FeatureHooks::IsHighlyActive() && turnsPerDay >= Tuning(player).invitation_power_user_threshold();
}

/// Whether the game may send invitations automatically for this player, or register the player to receive them.
/// `featureEtid` selects which of the two.
bool IsEligible(int featureEtid) {
    return GameState::Player && Feature::IsUnlocked(featureEtid) && ServiceLocator::Preferences->Locale() == "en-US" &&
           GameState::Player->record.dau_count() >= Tuning(*GameState::Player).invitation_queue_retention_days();
}

} // namespace

/// Whether none of the running matches began with a quiet invitation. The game accepts such invitations automatically.
bool MatchInvitations::HasNoInvitedMatch() const {
    return std::ranges::none_of(service->AllMatches(), [](const auto& entry) {
        return entry.second.IsInProgress() && entry.second.WasSilentInvite;
    });
}

DetachedTask<bool> MatchInvitations::EnqueueForQuietInvitesIfNecessary() {
    if (!service->Me() || !IsEligible(KnownETs::QuietInvitesQueue) || IsPowerUser(*GameState::Player) ||
        !HasNoInvitedMatch())
        co_return false;
    const MatchParticipant& me = *service->Me();
    const auto& tuning = Tuning(*GameState::Player);
    const std::int64_t cooldown = std::int64_t(tuning.invitation_receive_cooldown_rate()) * (1 + me.InviteStrikes);
    if (me.InviteStrikes >= tuning.invitation_strike_limit() || !me.PendingInvitations.empty() ||
        (me.LastInviteReceived > 0 && UnixNow() < me.LastInviteReceived + cooldown))
        co_return false;
    co_return co_await RegisterForInvitations(-1, false);
}

DetachedTask<bool> MatchInvitations::RegisterForInvitations(int delay, bool force) {
    if (!service->Me()) co_return false;
    const auto& tuning = Tuning(*GameState::Player);
    if (!service->Me()->PendingInvitations.empty()) {
        invitationsLog.Info("Player already had a pending invitation");
        co_return false;
    }
    const std::int64_t secondsSinceQueued = UnixNow() - service->Me()->LastQueuedForInvites;
    if (!force && secondsSinceQueued < tuning.invitation_queue_retry_seconds()) {
        invitationsLog.Info("Not re-registering for invites since its only been {} since we last reqeueud",
                            secondsSinceQueued);
        co_return false;
    }
    co_await service->RegisterForInvitations(delay < 0 ? tuning.invitation_default_delay_seconds() : delay);
    co_return true;
}

DetachedTask<bool> MatchInvitations::SendQuietInvitesIfNecessary() {
    if (!service->Me() || !IsEligible(KnownETs::QuietInvitesSend) || !IsPowerUser(*GameState::Player) ||
        !HasNoInvitedMatch())
        co_return false;
    const MatchParticipant& me = *service->Me();
    const auto& tuning = Tuning(*GameState::Player);
    const std::int64_t cooldown = std::int64_t(tuning.invitation_send_cooldown_rate()) * (1 + me.InviteAcceptStrikes);
    if (me.InviteAcceptStrikes >= tuning.invitation_accept_strike_limit() ||
        (me.LastInviteSent > 0 && UnixNow() < me.LastInviteSent + cooldown))
        co_return false;
    co_return co_await SendInvites(tuning.invitation_batch_size());
}

DetachedTask<bool> MatchInvitations::SendInvites(int batchSize) {
    invitationsLog.Info("Sending invitations");
    const int count = batchSize < 1 ? Tuning(*GameState::Player).invitation_batch_size() : batchSize;
    const std::string myName = ServiceLocator::Social->Me().ScreenNameWithoutSuffix();
    const MatchResponse response = co_await service->SendInvites(
        count, Loc::alize("quiet_invite_title", {{"screenName", myName}}), Loc::alize("quiet_invite_body"));
    co_return response.Successful;
}

DetachedTask<int> MatchInvitations::ActivatePendingInvitations() {
    const ReentrancyGuard guard(isActivatingPendingInvitations);
    if (!guard || !service->Me()) co_return 0;
    int attempts = 0;
    const auto invitations = service->Me()->PendingInvitations; // a copy, because each response replaces the list
    for (const PendingInvitation& invite : invitations) {
        if (attempts >= maxAttemptsPerCall) break;
        const auto retry = retryTimes.find(invite.UniqueId);
        if (retry != retryTimes.end() && UnixNow() < retry->second) continue;
        ++attempts;
        const auto match = co_await starter->CreateCustomMatch(
            invite.FromPlayer, "invitation", {.difficulty = GameState::CurrentGameDifficulty()}, invite.UniqueId);
        if (match) continue;
        const bool isRefused = match.error() == int(game::Refusal::CannotBeChallenged); // e.g. one blocked the other
        retryTimes[invite.UniqueId] = UnixNow() + (isRefused ? refusalRetryDelay : invitationRetryDelay);
    }
    co_return attempts;
}

} // namespace client
