#pragma once

#include "platform/draw/Image.h"

namespace client {

/// The node to which an icon is added. A component, such as a placeholder image, can be passed instead: the icon is
/// then added to the component's node.
struct IconSlot {
    platform::Ref<platform::Node> node;

    IconSlot(platform::Node& slot) : node(slot) {}
    IconSlot(platform::Component& slot) : node(slot.node) {}
    template <class T> IconSlot(const platform::Ref<T>& slot) {
        if (slot) node = IconSlot(*slot).node;
    }
};

// Functions with a slot replace its children with a new node and return it; null if there is nothing to show.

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
/// Shows the icon of a content record. Returns the node that was added; null if the slot's own image shows the icon, or
/// if there is no icon.
platform::Node* SetIcon(const IconSlot& slot, int etid);

/// Shows the large picture of a record, or its icon if it has none.
platform::Node* SetHeroIcon(const IconSlot& slot, const game::AssetComponent& asset);
platform::Node* SetHeroIcon(const IconSlot& slot, int etid);

/// Sets the picture of the image. If the picture does not exist, logs an error, keeps the previous picture and returns
/// false.
bool SetSprite(platform::Image& image, const std::string& path);
bool SetSprite(platform::Image& image, const game::AssetRef& reference);

} // namespace client
