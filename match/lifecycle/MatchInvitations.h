#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Quiet invitations: the game of a very active player invites other players automatically. Less active players receive
/// such an invitation as a new match in their list, without a dialog.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Registers the player to receive a quiet invitation. Does nothing if the player is very active, has received an
    /// invitation recently, or has let several invitations expire. Returns whether the player was registered.
    platform::DetachedTask<bool> EnqueueForQuietInvitesIfNecessary();
    platform::DetachedTask<bool> SendQuietInvitesIfNecessary();
    /// Registers the player to receive an invitation after `delay` seconds; a negative number stands for the default
    /// delay. Does nothing if an invitation is already pending. `force` ignores the minimum time between two
    /// registrations. Returns whether the player was registered.
    platform::DetachedTask<bool> RegisterForInvitations(int delay, bool force);
    platform::DetachedTask<bool> SendInvites(int batchSize);
    /// Begins a match for each invitation that the player has received, up to 25 in one call. Returns how many matches
    /// it has tried to begin, including failed attempts.
    platform::DetachedTask<int> ActivatePendingInvitations();

private:
    bool HasNoInvitedMatch() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< when to retry invitations that failed, by id
    bool isActivatingPendingInvitations = false;
};

} // namespace client
