#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Quiet invitations: frequent players send them, and long-time players receive them as matches that simply appear.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Queues the player for an invitation if one is due. Returns whether it did.
    platform::Errand<bool> EnqueueForQuietInvitesIfNecessary();
    platform::Errand<bool> SendQuietInvitesIfNecessary();
    /// `delay` in seconds; negative for the default.
    platform::Errand<bool> RegisterForInvitations(int delay, bool force);
    platform::Errand<bool> SendInvites(int batchSize);
    /// Begins a match for each pending invitation. Returns the number of attempts.
    platform::Errand<int> ActivatePendingInvitations();

private:
    bool IsFree() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< when to retry invitations that failed, by id
    bool isActivatingPendingInvitations = false;
};

} // namespace client
