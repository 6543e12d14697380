#include "lobby/home/PlayerPicture.h"

#include "social/profile/PlayerProfilePic.h"

namespace client {

platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> place) {
    std::vector<platform::Ref<platform::Node>> old;
    for (platform::Node* child : place->Children()) old.emplace_back(child);
    co_await LoadPlayerProfileIcon(GetMyPicture(), place);
    for (const auto& picture : old)
        if (picture) Destroy(picture.Get());
}

} // namespace client
