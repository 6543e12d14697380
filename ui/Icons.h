#pragma once

#include "platform/draw/Image.h"

namespace client {

/// The node that an icon goes into. A component, such as a placeholder image, stands for its node.
struct IconSlot {
    platform::Ref<platform::Node> node;

    IconSlot(platform::Node& slot) : node(slot) {}
    IconSlot(platform::Component& slot) : node(slot.node) {}
    template <class T> IconSlot(const platform::Ref<T>& slot) {
        if (slot) node = IconSlot(*slot).node;
    }
};

// Each function replaces the slot's children and returns the new one. It returns null if the slot is missing, or if
// there is nothing to show, which is logged. An image on the slot itself is disabled.

/// Shows a layout or a picture.
platform::Node* SetImage(const IconSlot& slot, const game::AssetRef& reference);
inline platform::Node* SetIcon(const IconSlot& slot, const game::AssetRef& reference) {
    return SetImage(slot, reference);
}
inline platform::Node* SetIcon(const IconSlot& slot, const game::AssetComponent& asset) {
    return SetImage(slot, asset.icon());
}
/// Shows the design of a letter tile, with a letter on it.
platform::Node* SetTileIcon(const IconSlot& slot, const game::AssetRef& reference);
/// Shows the icon of a content record; for cosmetics, the cosmetic itself. For a collectible, an image on the slot
/// itself shows the icon if there is one; the result is then null.
platform::Node* SetIcon(const IconSlot& slot, int etid);

/// Shows the large picture of a record, or its icon if it has none.
platform::Node* SetHeroIcon(const IconSlot& slot, const game::AssetComponent& asset);
platform::Node* SetHeroIcon(const IconSlot& slot, int etid);

/// Sets the picture. If it does not exist, logs an error, keeps the old one and returns false.
bool SetSprite(platform::Image& image, const std::string& path);
bool SetSprite(platform::Image& image, const game::AssetRef& reference);

} // namespace client
