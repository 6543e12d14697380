#include "ui/Icons.h"

#include "platform/core/Log.h"
#include "platform/draw/Pictures.h"
#include "platform/scene/Assets.h"
#include "state/ET.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Image;
using platform::Node;

namespace {

const game::EntityTemplate* FindRecord(int etid) {
    const auto* record = ET::Get(etid);
    if (!record) logger.Error("Couldn't find an et by id {}", etid);
    return record;
}

} // namespace

Node* SetImage(const IconSlot& slot, const game::AssetRef& reference) {
    if (!slot.node) return nullptr;
    if (reference.path().empty()) {
        logger.Error("Can't set icon, asset ref was null");
        return nullptr;
    }
    DestroyAllChildren(*slot.node);
    Node* icon = platform::Assets::Get().Create(reference.path(), slot.node.Get());
    if (icon)
        SetParent(*icon, *slot.node, true);
    else
        logger.Error("Failed to load asset at path {}", reference.path());
    if (auto* image = slot.node->Get<Image>()) image->SetEnabled(false);
    return icon;
}

Node* SetTileIcon(const IconSlot& slot, const game::AssetRef& reference) {
    Node* tile = SetImage(slot, reference);
    if (tile) platform::Assets::Get().Create("UI/Widgets/TileLetter", tile);
    return tile;
}

static const game::AssetRef& IconOf(const game::CosmeticComponent& cosmetic) {
    switch (cosmetic.type()) {
    case game::CosmeticType_Avatar: return cosmetic.avatar_icon();
    case game::CosmeticType_Emoji: return cosmetic.emoji_icon();
    case game::CosmeticType_Frame: return cosmetic.frame_icon();
    default: return cosmetic.tile_icon();
    }
}

Node* SetIcon(const IconSlot& slot, int etid) {
    const auto* record = slot.node ? FindRecord(etid) : nullptr;
    if (!record) return nullptr;
    const auto hasTag = [&](game::EntityTag tag) { return std::ranges::count(record->tags(), tag) > 0; };
    if (auto* image = hasTag(game::Collectible) ? slot.node->Get<Image>() : nullptr) {
        // An earlier call of SetImage may have disabled the image and added an icon as a child node. Removes that icon.
        if (!image->IsEnabled()) DestroyAllChildren(*slot.node);
        if (SetSprite(*image, record->components().asset().icon())) image->SetEnabled(true);
        return nullptr;
    }
    if (record->components().has_task()) return SetImage(slot, record->components().task().presentation().icon_asset());
    if (!hasTag(game::Cosmetic)) return SetImage(slot, record->components().asset().icon());
    const auto& cosmetic = record->components().cosmetic();
    return cosmetic.type() == game::CosmeticType_Tile ? SetTileIcon(slot, cosmetic.tile_icon())
                                                      : SetImage(slot, IconOf(cosmetic));
}

Node* SetHeroIcon(const IconSlot& slot, const game::AssetComponent& asset) {
    return SetImage(slot, asset.has_hero_icon() ? asset.hero_icon() : asset.icon());
}

Node* SetHeroIcon(const IconSlot& slot, int etid) {
    const auto* record = slot.node ? FindRecord(etid) : nullptr;
    return record ? SetHeroIcon(slot, record->components().asset()) : nullptr;
}

bool SetSprite(Image& image, const std::string& path) {
    const auto picture = platform::FindPicture(path);
    if (picture)
        image.sprite = platform::Sprite(*picture);
    else
        logger.Error("{}", picture.error());
    return picture.has_value();
}

bool SetSprite(Image& image, const game::AssetRef& reference) {
    if (!reference.path().empty()) return SetSprite(image, reference.path());
    logger.Error("Can't set icon, asset ref was null");
    return false;
}

} // namespace client
