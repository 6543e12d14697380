#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Sends and accepts invitations to matches without asking the player.
class MatchInvitations : public platform::Object {
public:
    MatchInvitations(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter)
        : service(std::move(service)), starter(std::move(starter)) {}

    /// Registers the player to receive an invitation to a match. Does nothing if the player is not eligible, or is
    /// already playing a match that began with an invitation. Returns whether the player was registered.
    platform::DetachedTask<bool> EnqueueForQuietInvitesIfNecessary();
    platform::DetachedTask<bool> SendQuietInvitesIfNecessary();
    /// Registers the player to receive an invitation after `delay` seconds. A negative `delay` stands for the default.
    /// With `force`, registers the player even if the last registration was recent.
    platform::DetachedTask<bool> RegisterForInvitations(int delay, bool force);
    platform::DetachedTask<bool> SendInvites(int batchSize);
    /// Tries to begin a match for each pending invitation. Returns the number of attempts.
    platform::DetachedTask<int> ActivatePendingInvitations();

private:
    bool HasNoInvitedMatch() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::map<std::string, std::int64_t> retryTimes; ///< when to retry invitations that failed, by id
    bool isActivatingPendingInvitations = false;
};

} // namespace client
