#pragma once

#include "platform/draw/Image.h"

namespace client {

/// Where an icon goes: a node, or the node of a picture that only keeps its place in the layout.
struct IconSlot {
    platform::Ref<platform::Node> node;

    IconSlot(platform::Node& slot) : node(slot) {}
    IconSlot(platform::Component& slot) : node(slot.node) {}
    template <class T> IconSlot(const platform::Ref<T>& slot) {
        if (slot) node = IconSlot(*slot).node;
    }
};

// Each of these replaces the slot's children and returns the new one: null when there is nothing to show, which is
// logged, or when the slot is missing. A picture on the slot itself is switched off.

/// A layout, or a picture in its place.
platform::Node* SetImage(const IconSlot& slot, const game::AssetRef& reference);
inline platform::Node* SetIcon(const IconSlot& slot, const game::AssetRef& reference) {
    return SetImage(slot, reference);
}
inline platform::Node* SetIcon(const IconSlot& slot, const game::AssetComponent& asset) {
    return SetImage(slot, asset.icon());
}
/// A look for letters, with one on it: without any it is only a coloured square.
platform::Node* SetTileIcon(const IconSlot& slot, const game::AssetRef& reference);
/// What stands for a content record: the picture of what is worn, else its icon. A collectible's is shown by the slot's
/// own picture if there is one: then its children stay and nothing is returned.
platform::Node* SetIcon(const IconSlot& slot, int etid);

/// The large picture of a record; its icon if it has none.
platform::Node* SetHeroIcon(const IconSlot& slot, const game::AssetComponent& asset);
platform::Node* SetHeroIcon(const IconSlot& slot, int etid);

/// Whether there is such a picture; if not, that is logged and the image keeps its own.
bool SetSprite(platform::Image& image, const std::string& path);
bool SetSprite(platform::Image& image, const game::AssetRef& reference);

} // namespace client
