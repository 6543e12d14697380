#include "ui/UIUtils.h"

#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "platform/input/Hits.h"
#include "platform/scene/Engine.h"
#include "ui/Loc.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/replace.hpp>

namespace client {

using platform::Node;
using platform::Vec2;

void SetParent(Node& node, Node& parent, bool setOffsets) {
    node.SetParent(&parent, platform::Keep::PlaceOnScreen);
    node.SetScale(1);
    node.SetPivot({.5f, .5f});
    if (setOffsets)
        node.Stretch();
    else
        node.SetLocalPosition({});
}

void SetParentScaleToFit(Node& node, Node& parent) {
    node.SetParent(&parent);
    node.SetAnchoredPosition({});
    const Vec2 parentSize = parent.Size(), size = node.Size();
    const float scale = std::min(parentSize.x / size.x, parentSize.y / size.y);
    node.SetScale({scale, scale, 1});
}

void SetPosX(Node& node, float x) { node.SetAnchoredPosition({x, node.AnchoredPosition().y}); }
void SetPosY(Node& node, float y) { node.SetAnchoredPosition({node.AnchoredPosition().x, y}); }

Vec2 SizeToParent(platform::TextureImage& image, float padding) {
    Node& node = *image.node;
    Vec2 size{0, 0};
    if (image.texture) {
        if (!node.Parent()) return node.SizeDelta();
        Vec2 parentSize = node.Parent()->Size();
        if (std::lround(node.Angle()) % 180 == 90) std::swap(parentSize.x, parentSize.y);
        if (padding > 0) parentSize = parentSize * (1 - padding);
        const float aspectRatio = image.texture->Size().x / image.texture->Size().y;
        size = {parentSize.y * aspectRatio, parentSize.y};
        if (parentSize.x < size.x) size = {parentSize.x, parentSize.x / aspectRatio};
    }
    node.SetSize(size);
    return node.SizeDelta();
}

void DestroyAllChildren(Node& parent) {
    for (Node* child : parent.Children()) platform::Destroy(child);
}

void DestroyImmediateAllChildren(const platform::Ref<Node>& parent) {
    if (!parent) return;
    for (Node* child : parent->Children()) platform::DestroyNow(child);
}

Node& GetPenultimateRootSceneObject(Node& node) {
    Node* ancestor = &node;
    while (ancestor->Parent() && ancestor->Parent()->Parent()) ancestor = ancestor->Parent();
    return *ancestor;
}

bool IsSceneObjectOnTop(const platform::Ref<Node>& target) {
    if (!target) return false;
    for (const Node* node : platform::NodesAt(platform::Engine::Get().WorldToScreen(target->WorldPosition())))
        if (!node->Get<platform::BlurPanel>()) return target == node;
    return false;
}

std::string PrepareHint(std::string text) {
    boost::replace_all(text, "___", "——"); // underscores would touch the line of text below them
    return ToUpper(ReplaceSoftHyphens(std::move(text)));
}

std::string FormatRank(int place) {
    return place > 0 ? Loc::alize("place_number", {{"place", FormatNumber(place)}}) : "–";
}

std::string BossName(const std::string& name) {
    std::string key = "boss_" + boost::to_lower_copy(name);
    std::ranges::replace(key, ' ', '_');
    return Loc::HasKey(game::General, key) ? Loc::alize(key) : name;
}

} // namespace client
