#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Quiet invitations: whoever plays much sends some, and who has stayed a while receives them as matches that are just
/// there.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Asks for one, when that is due. Whether it did.
    platform::Errand<bool> EnqueueForQuietInvitesIfNecessary();
    platform::Errand<bool> SendQuietInvitesIfNecessary();
    /// Below 0 the usual delay in seconds.
    platform::Errand<bool> RegisterForInvitations(int delay, bool force);
    platform::Errand<bool> SendInvites(int batchSize);
    /// Begins a match with each who has sent one. How many there were.
    platform::Errand<int> ActivatePendingInvitations();

private:
    bool IsFree() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< by invitation that could not be taken up
    bool isActivatingPendingInvitations = false;
};

} // namespace client
