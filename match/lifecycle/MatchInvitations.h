#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Sends and accepts invitations to matches without asking the player.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Returns whether the player was registered to receive an invitation.
    platform::DetachedTask<bool> EnqueueForQuietInvitesIfNecessary();
    platform::DetachedTask<bool> SendQuietInvitesIfNecessary();
    /// `delay` is in seconds; a negative number stands for the default.
    platform::DetachedTask<bool> RegisterForInvitations(int delay, bool force);
    platform::DetachedTask<bool> SendInvites(int batchSize);
    /// Returns how many matches it has tried to begin, including failed attempts.
    platform::DetachedTask<int> ActivatePendingInvitations();

private:
    bool HasNoInvitedMatch() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< when to retry invitations that failed, by id
    bool isActivatingPendingInvitations = false;
};

} // namespace client
