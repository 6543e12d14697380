#include "lobby/home/PlayerPicture.h"

#include "cosmetics/CosmeticsManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/PlayerIcons.h"

namespace client {

platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> place) {
    const platform::Ref<platform::Node> picture = MakePicturePlace(*place);
    co_await LoadPlayerProfileIcon(GetMyPicture(), picture);
    if (!picture) co_return; // a newer picture was loaded first
    if (const int etid = CosmeticsManager::UsingCosmeticFrameEtid()) {
        platform::Node& frame = MakePicturePlace(*picture);
        frame.SetAnchors({-.1f, -.1f}, {1.1f, 1.1f});
        LoadCosmeticFrame(etid, frame);
    }
    for (platform::Node* child : place->Children()) {
        if (child == picture.Get()) break;
        Destroy(child);
    }
}

} // namespace client
