#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Sends and accepts invitations to matches without asking the player.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Registers the player to receive an invitation to a match. Does nothing if the player is not eligible, already
    /// has an invitation, is playing a match that began with one, or was registered or invited recently. Returns
    /// whether the player was registered.
    platform::DetachedTask<bool> EnqueueForQuietInvitesIfNecessary();
    platform::DetachedTask<bool> SendQuietInvitesIfNecessary();
    /// Registers the player to receive an invitation after `delay` seconds. A negative `delay` stands for the default.
    /// Returns false without registering if an invitation is pending, or if the last registration was recent. With
    /// `force`, a recent registration does not matter.
    platform::DetachedTask<bool> RegisterForInvitations(int delay, bool force);
    platform::DetachedTask<bool> SendInvites(int batchSize);
    /// Tries to begin a match for each pending invitation, up to a maximum per call. Skips invitations whose last
    /// attempt failed recently. Returns the number of attempts.
    platform::DetachedTask<int> ActivatePendingInvitations();

private:
    bool HasNoInvitedMatch() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< when to retry invitations that failed, by id
    bool isActivatingPendingInvitations = false;
};

} // namespace client
