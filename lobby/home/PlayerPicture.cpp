#include "lobby/home/PlayerPicture.h"

#include "cosmetics/CosmeticsManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/PlayerIcons.h"

namespace client {

platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> container) {
    const platform::Ref<platform::Node> picture = CreatePictureNode(*container);
    co_await LoadPlayerProfileIcon(GetMyPicture(), picture);
    if (!picture) co_return; // a later call has replaced this picture, or the screen was closed
    if (const int etid = CosmeticsManager::UsingCosmeticFrameEtid()) {
        platform::Node& frame = CreatePictureNode(*picture);
        frame.SetAnchors({-.1f, -.1f}, {1.1f, 1.1f});
        LoadCosmeticFrame(etid, frame);
    }
    for (platform::Node* child : container->Children()) {
        if (child == picture.Get()) break;
        Destroy(child);
    }
}

} // namespace client
