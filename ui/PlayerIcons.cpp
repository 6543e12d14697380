#include "ui/PlayerIcons.h"

#include "content/ET.h"
#include "platform/scene/Assets.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Node;

namespace {

Node* CreateIcon(const std::string& path, Node& parent) {
    Node* icon = platform::Assets::Get().Create(path, &parent);
    if (icon) SetParent(*icon, parent, true);
    return icon;
}

Node* CreateNamedIcon(const std::string& folder, const std::string& name, Node& parent) {
    Node* icon = name.empty() ? nullptr : CreateIcon(folder + name, parent);
    return icon ? icon : LoadAnonIcon(parent);
}

} // namespace

Node* LoadCannedAvatarIcon(const std::string& iconName, Node& parent) {
    return CreateNamedIcon("AvatarIcons/Avatar_", iconName, parent);
}

Node* LoadEmblem(const std::string& iconName, Node& parent) {
    return CreateNamedIcon("UI/TeamEmblems/", iconName, parent);
}

Node* LoadAnonIcon(Node& parent) { return CreateIcon("AvatarIcons/Avatar_Anon", parent); }

Node* LoadCosmeticAvatarIcon(int cosmeticEtid, Node& parent) {
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(cosmeticEtid);
    return cosmetic && cosmetic->has_avatar_icon() ? CreateIcon(cosmetic->avatar_icon().path(), parent) : nullptr;
}

} // namespace client
