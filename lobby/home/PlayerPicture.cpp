#include "lobby/home/PlayerPicture.h"

#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"
#include "ui/PlayerIcons.h"

namespace client {

platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> place) {
    const auto& social = ServiceLocator::Social;
    const PlayerProfile me = social && !social->IsOffline() ? social->Me() : PlayerProfile();
    const bool hasChosen = !me.AvatarUrl.empty() && me.AvatarUrl != "Avatar:Anon";
    std::vector<platform::Ref<platform::Node>> old;
    for (platform::Node* child : place->Children()) old.emplace_back(child);
    co_await LoadPlayerProfileIcon({.PlayerId = me.PlayerId,
                                    .AvatarUrl = hasChosen ? me.AvatarUrl : "Avatar:Fox",
                                    .CosmeticAvatarId = me.CosmeticAvatarId,
                                    .CanUseUploadedProfilePicture = me.CanUseUploadedProfilePicture(),
                                    .ProfilePictureTimestamp = me.ProfilePictureTimestamp},
                                   place);
    for (const auto& picture : old)
        if (picture) Destroy(picture.Get());
}

} // namespace client
