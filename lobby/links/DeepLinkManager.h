#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/social/PlayerProfile.h"

namespace platform {
struct OpenedLink;
}

namespace client {

struct Features;

/// Handles links that open the game: invitations from other players, and password resets.
class DeepLinkManager : public platform::Object {
public:
    /// Starts to listen for links.
    void Init();
    /// Handles the links that were queued during the start, and the invitations that earlier sessions have not
    /// finished. From then on, new links are handled at once. Call this when the player's data is loaded. Returns
    /// whether any link was queued.
    platform::Task<bool> Activate();
    /// Queues invitations until the next call of Activate.
    void OnRestart() { isActivated = false, shownInviter = 0; }

    /// Returns the player who sent the next invitation, and removes it from the queue; none if the queue is empty. Call
    /// EndInvitation after the player has answered. Otherwise the next session shows the invitation again.
    std::optional<PlayerProfile> TakeInvitation();
    void EndInvitation();

private:
    void OnLinkOpened(const platform::OpenedLink& link);
    platform::Task<void> ProcessQueue();
    platform::Task<void> Process(platform::OpenedLink link);
    static void ProcessResetPassword(const platform::OpenedLink& link);
    platform::Task<void> ProcessDeepLinkInvite(std::string uniqueId);
    platform::Task<void> AddInvitation(std::int64_t inviterId);

    std::deque<platform::OpenedLink> queue;
    std::deque<PlayerProfile> pendingInviters;
    std::int64_t shownInviter = 0;
    bool isActivated = false, isProcessing = false;
};

void RegisterDeepLinks(Features& features);

} // namespace client
