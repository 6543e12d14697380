#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Quiet invitations: the game of a frequent player invites other players by itself. Long-time players receive them as
/// new matches in their list, without a dialog.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Registers the player to receive an invitation, if one is due. Returns whether the player was registered.
    platform::DetachedTask<bool> EnqueueForQuietInvitesIfNecessary();
    platform::DetachedTask<bool> SendQuietInvitesIfNecessary();
    /// `delay` is in seconds; negative for the default. `force` ignores the minimum time between two registrations.
    /// Returns whether the player was registered.
    platform::DetachedTask<bool> RegisterForInvitations(int delay, bool force);
    platform::DetachedTask<bool> SendInvites(int batchSize);
    /// Begins a match for each pending invitation. Returns the number of attempts.
    platform::DetachedTask<int> ActivatePendingInvitations();

private:
    bool HasNoInvitedMatch() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< when to retry invitations that failed, by id
    bool isActivatingPendingInvitations = false;
};

} // namespace client
