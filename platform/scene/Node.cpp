#include "platform/scene/Node.h"

#include "platform/scene/Engine.h"
#include "platform/scene/Layout.h"
#include "platform/scene/Scene.h"

namespace platform {

Node& Node::Create(std::string name, Node* parent) {
    const std::shared_ptr<Node> node(new Node(std::move(name)));
    node->SetParent(parent);
    return *node;
}

Node::~Node() {
    for (const auto& child : children) child->parent = nullptr; // a task may keep a child in memory for longer
}

std::string Node::Path() const {
    const Node* above = Parent();
    return above ? above->Path() + "/" + name : name;
}

// --- Tree

Node* Node::Parent() const { return parent && parent->parent == nullptr && parent->isHiddenRoot ? nullptr : parent; }

Node& Node::Root() {
    Node* at = this;
    while (Node* above = at->Parent()) at = above;
    return *at;
}

std::vector<Node*> Node::Children() const {
    std::vector<Node*> list(children.size());
    std::ranges::transform(children, list.begin(), [](const auto& child) { return child.get(); });
    return list;
}

Node* Node::Find(std::string_view nameOrPath) const {
    const auto slash = nameOrPath.find('/');
    const std::string_view first = nameOrPath.substr(0, slash);
    std::vector<const Node*> level{this};
    while (!level.empty()) {
        std::vector<const Node*> next;
        for (const Node* at : level)
            for (const auto& child : at->children) {
                if (child->name == first) {
                    if (slash == nameOrPath.npos) return child.get();
                    if (Node* found = child->Find(nameOrPath.substr(slash + 1))) return found;
                }
                next.push_back(child.get());
            }
        level = std::move(next);
    }
    return nullptr;
}

bool Node::IsWithin(const Node& ancestor) const {
    for (const Node* at = this; at; at = at->parent)
        if (at == &ancestor) return true;
    return false;
}

void Node::SetParent(Node* newParent, Keep keep) {
    Scene& scene = Scene::Get();
    Node& target = newParent ? *newParent : *scene.root;
    if (parent == &target) return;
    if (isBeingDestroyed || IsDestroyed() || target.IsDestroyed())
        throw DestroyedObjectError("a destroyed node cannot be moved in the tree");
    if (target.IsWithin(*this)) throw std::logic_error("a node cannot become its own descendant: " + Path());
    const Transform oldToWorld = keep == Keep::PlaceOnScreen ? ToWorld() : Transform();
    const Vec2 oldSize = keep == Keep::PlaceOnScreen ? Size() : Vec2();

    std::shared_ptr<Node> self = std::static_pointer_cast<Node>(shared_from_this());
    if (parent) {
        RequestLayout();
        Scene::Detach(*this);
    }
    parent = &target;
    target.children.push_back(std::move(self));
    PlacementChanged();
    if (keep == Keep::PlaceOnScreen) {
        SetSize(oldSize);
        if (const auto inverse = target.ToWorld().Inverse()) {
            const Transform local = *inverse * oldToWorld;
            SetRotation(local.Rotation());
            SetScale(local.Scale());
            SetLocalPosition(local.origin);
        }
    }
    scene.UpdateActivity(*this);
    RequestLayout();
}

void Node::MoveBehind(const Node& other) {
    SetParent(other.Parent());
    const int index = other.SiblingIndex();
    SetSiblingIndex(index - (SiblingIndex() < index));
    CopyPlacement(other);
    PlacementChanged();
}

int Node::SiblingIndex() const {
    if (!parent) return 0;
    return int(std::ranges::find(parent->children, this, [](const auto& child) { return child.get(); }) -
               parent->children.begin());
}

void Node::SetSiblingIndex(int index) {
    if (!parent) return;
    auto& siblings = parent->children;
    const int last = int(siblings.size()) - 1, from = SiblingIndex();
    const int to = index < 0 ? last : std::min(index, last);
    if (from == to) return;
    const auto begin = siblings.begin();
    if (from < to)
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
    RequestLayout();
}

void Node::SetActive(bool value) {
    if (active == value) return;
    if (!value) RequestLayout();
    active = value;
    Scene::Get().UpdateActivity(*this);
    if (value) RequestLayout();
}

// --- Components

Component& Node::Add(const ComponentType& type) {
    if (IsDestroyed()) throw DestroyedObjectError("cannot add a component to a destroyed node");
    Node* const outer = std::exchange(Scene::nodeUnderConstruction, this);
    std::shared_ptr<Component> component;
    try {
        component = type.make();
    } catch (...) {
        Scene::nodeUnderConstruction = outer;
        throw;
    }
    Scene::nodeUnderConstruction = outer;
    if (!component) throw std::logic_error(fmt::format("{} is an abstract component", type.name));
    component->type = &type;
    components.push_back(component);
    Scene::Get().UpdateLive(*component);
    RequestLayout();
    return *component;
}

std::vector<Component*> Node::Components() const {
    std::vector<Component*> list(components.size());
    std::ranges::transform(components, list.begin(), [](const auto& component) { return component.get(); });
    return list;
}

// --- Placement

void Node::CopyPlacement(const Node& other) {
    anchorMin = other.anchorMin;
    anchorMax = other.anchorMax;
    pivot = other.pivot;
    anchoredPosition = other.anchoredPosition;
    sizeDelta = other.sizeDelta;
    rotation = other.rotation;
    scale = other.scale;
    depth = other.depth;
}

void Node::SetAnchors(Vec2 min, Vec2 max) {
    if (anchorMin == min && anchorMax == max) return;
    anchorMin = min;
    anchorMax = max;
    PlacementChanged();
}

void Node::SetPivot(Vec2 value) {
    if (pivot == value) return;
    pivot = value;
    PlacementChanged();
}

void Node::SetAnchoredPosition(Vec2 value) {
    anchoredPosition = value;
    PlacementChanged();
}

void Node::SetSizeDelta(Vec2 value) {
    if (sizeDelta.x == value.x && sizeDelta.y == value.y) return;
    sizeDelta = value;
    PlacementChanged();
}

void Node::SetOffsets(Vec2 min, Vec2 max) {
    sizeDelta = max - min;
    anchoredPosition = min + sizeDelta * pivot;
    PlacementChanged();
}

void Node::Stretch() {
    SetAnchors({0, 0}, {1, 1});
    SetOffsets({0, 0}, {0, 0});
}

Vec2 Node::Size() const {
    UpdatePlacement();
    return size;
}

void Node::SetSize(Vec2 value) {
    const Vec2 parentSize = parent ? parent->Size() : Vec2();
    SetSizeDelta(value - parentSize * (anchorMax - anchorMin));
}

Vec3 Node::LocalPosition() const {
    UpdatePlacement();
    return {anchorPoint.x + anchoredPosition.x, anchorPoint.y + anchoredPosition.y, depth};
}

void Node::SetLocalPosition(Vec3 value) {
    UpdatePlacement();
    depth = value.z;
    SetAnchoredPosition(Vec2(value) - anchorPoint);
}

void Node::SetScale(Vec3 value) {
    scale = value;
    PlacementChanged();
}

namespace {
float NormalisedAngle(float degrees) {
    const float turned = std::fmod(degrees, 360.f);
    return turned < 0 ? turned + 360 : turned;
}
} // namespace

Vec3 Node::Rotation() const {
    return {NormalisedAngle(rotation.x), NormalisedAngle(rotation.y), NormalisedAngle(rotation.z)};
}

void Node::SetRotation(Vec3 degrees) {
    rotation = degrees;
    PlacementChanged();
}

void Node::SetWorldPosition(Vec3 value) {
    const auto inverse = parent ? parent->ToWorld().Inverse() : Transform();
    if (inverse) SetLocalPosition((*inverse)(value));
}

const Transform& Node::ToWorld() const {
    UpdatePlacement();
    return toWorld;
}

Rect Node::LocalRect() const {
    const Vec2 extent = Size();
    return {-extent.x * pivot.x, -extent.y * pivot.y, extent.x, extent.y};
}

Corners Node::LocalCorners() const {
    const Rect rect = LocalRect();
    return {Vec3(rect.x, rect.y), Vec3(rect.x, rect.Top()), Vec3(rect.Right(), rect.Top()), Vec3(rect.Right(), rect.y)};
}

Corners Node::WorldCorners() const {
    Corners corners = LocalCorners();
    for (Vec3& corner : corners) corner = ToWorld()(corner);
    return corners;
}

Rect Node::BoundsOf(const Node& other) const {
    const auto inverse = ToWorld().Inverse();
    if (!inverse) return {};
    Vec2 min{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()}, max = -min;
    for (const Vec3& corner : other.WorldCorners()) {
        const Vec3 local = (*inverse)(corner);
        min = {std::min(min.x, local.x), std::min(min.y, local.y)};
        max = {std::max(max.x, local.x), std::max(max.y, local.y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

void Node::PlacementChanged() {
    if (!isPlacementValid) return; // the placements of all descendants are already invalid too
    isPlacementValid = false;
    if (activeInTree) Scene::Get().movedNodes.push_back(this);
    for (const auto& child : children) child->PlacementChanged();
}

void Node::UpdatePlacement() const {
    if (isPlacementValid) return;
    isPlacementValid = true;
    const Node* above = parent;
    if (above) above->UpdatePlacement();
    const Vec2 parentSize = above ? above->size : Vec2();
    const Vec2 parentPivot = above ? above->pivot : Vec2{.5f, .5f};
    size = parentSize * (anchorMax - anchorMin) + sizeDelta;
    anchorPoint = parentSize * (anchorMin + (anchorMax - anchorMin) * pivot - parentPivot);
    const Transform local =
        Transform::Of({anchorPoint.x + anchoredPosition.x, anchorPoint.y + anchoredPosition.y, depth}, rotation, scale);
    toWorld = above ? above->toWorld * local : local;
}

// --- Layout

void Node::RequestLayout() {
    Node* top = Layout::FindLayoutRoot(*this);
    if (top && activeInTree)
        Scene::Get().layoutRequests.push_back(*top);
    else if (top)
        top->arrangedSize = {-1, -1}; // forces a new layout when the node is shown again
}

void Node::LayoutNow() { Layout::Arrange(*this); }

} // namespace platform
