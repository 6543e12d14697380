#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/social/PlayerProfile.h"

namespace platform {
struct OpenedLink;
}

namespace client {

struct Features;

/// Follows links that open the game: another player's invitation, or a password reset. Invitations that arrive while
/// the game starts are queued until the player is known, and each is followed once.
class DeepLinkManager : public platform::Object {
public:
    /// Starts to listen for links.
    void Init();
    /// Called once the player is known. Follows the queued links, and returns whether there were any.
    platform::Task<bool> Activate();
    /// Queues invitations until the next Activate. Called when the game restarts.
    void OnRestart() { isActivated = false, shownInviter = 0; }

    /// Returns the next player who has sent an invitation. The next session returns the same player again unless
    /// EndInvitation was called.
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
