#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/social/PlayerProfile.h"

namespace platform {
struct OpenedLink;
}

namespace client {

struct Features;

/// Follows links that open the game: another player's invitation, or the way to a new password. Those that arrive while
/// the game starts wait until the player is known; then one comes after the other, and each once.
class DeepLinkManager : public platform::Object {
public:
    /// Listens from now on.
    void Init();
    /// The player is here. Ends when what had waited is followed; whether there was any.
    platform::Task<bool> Activate();
    /// The game begins anew.
    void Rest() { isActivated = false, askedAbout = 0; }

    /// Who has invited the player, each once: the next session asks again until he has answered.
    std::optional<PlayerProfile> TakeInvitation();
    void EndInvitation();

private:
    void OnLinkOpened(const platform::OpenedLink& link);
    platform::Task<void> FollowAll();
    platform::Task<void> Process(platform::OpenedLink link);
    static void ProcessResetPassword(const platform::OpenedLink& link);
    platform::Task<void> ProcessDeepLinkInvite(std::string uniqueId);
    platform::Task<void> KeepInvitation(std::int64_t inviterId);

    std::deque<platform::OpenedLink> queue;
    std::deque<PlayerProfile> invitedBy;
    std::int64_t askedAbout = 0;
    bool isActivated = false, isFollowing = false;
};

void RegisterDeepLinks(Features& features);

} // namespace client
