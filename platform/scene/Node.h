#pragma once

#include "platform/core/Object.h"
#include "platform/scene/Transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace platform {

class Component;
struct ComponentType;
template <class T> const ComponentType& TypeOf();

/// What a node keeps when it moves to another parent.
enum class Keep {
    Placement,     ///< anchors, position, size and scale: the node takes the same place in the new parent
    PlaceOnScreen, ///< position, rotation and size on the screen
};

/// A rectangle in the scene; y grows upwards. To keep a node for longer than the frame, use a Ref.
class Node final : public Object {
public:
    /// Creates a node as the last child of `parent`, or at the root of the scene if `parent` is null.
    static Node& Create(std::string name, Node* parent = nullptr);
    ~Node() override;

    // --- Name and state
    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    /// Returns the names of all nodes from the root down to this one, joined by "/".
    std::string Path() const;
    /// Whether the node itself is active. IsActiveInTree returns true only if all nodes above it are active too.
    bool IsActive() const { return active; }
    bool IsActiveInTree() const { return activeInTree; }
    void SetActive(bool value);

    // --- Tree
    Node* Parent() const;
    Node& Root();
    /// Returns a copy of the list, so that children can be added and removed in a loop.
    std::vector<Node*> Children() const;
    int ChildCount() const { return int(children.size()); }
    Node& Child(int index) const { return *children.at(index); }
    /// Finds the first descendant with this name or path, breadth-first.
    Node* Find(std::string_view nameOrPath) const;
    bool IsWithin(const Node& ancestor) const;
    void SetParent(Node* parent, Keep keep = Keep::Placement);
    /// Makes this node a sibling of `other` that is drawn directly beneath it. Also copies the placement of `other`.
    void MoveBehind(const Node& other);
    /// Returns the node's position among its siblings. Later siblings are drawn above earlier ones.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(-1); }

    // --- Components, by class or base class; null if there is none.
    template <class T> T& Add() { return static_cast<T&>(Add(TypeOf<T>())); }
    template <class T> T* Get() const;
    template <class T> T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    /// Finds a component on this node or on its nearest ancestor that has one.
    template <class T> T* GetUpwards() const;
    /// Finds the first component of this class in the whole subtree, which includes this node. Also finds inactive
    /// ones.
    template <class T> T* GetBelow() const;
    template <class T> std::vector<T*> GetAllBelow() const;
    Component& Add(const ComponentType& type);
    std::vector<Component*> Components() const;

    // --- Placement
    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return pivot; }
    void SetPivot(Vec2 value);
    /// Offset of the pivot from the place that it would have if the node filled the space between its anchors.
    Vec2 AnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(Vec2 value);
    /// The size of the node minus the distance between its anchors.
    Vec2 SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vec2 value);
    /// Offsets of the lower left corner from the lower left anchor, and of the upper right corner from the upper right
    /// anchor.
    Vec2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    Vec2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vec2{1, 1} - pivot); }
    void SetOffsets(Vec2 min, Vec2 max);
    /// Fills the parent.
    void Stretch();
    Vec2 Size() const;
    /// Sets the size and keeps the anchors.
    void SetSize(Vec2 value);

    /// Offset of this node's pivot from the parent's pivot.
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 value);
    Vec3 Scale() const { return scale; }
    void SetScale(Vec3 value);
    void SetScale(float value) { SetScale({value, value, value}); }
    /// Rotation about the three axes, in degrees. Each is returned as 0 to 360.
    Vec3 Rotation() const;
    void SetRotation(Vec3 degrees);
    /// Counter-clockwise, in degrees.
    float Angle() const { return Rotation().z; }
    void SetAngle(float degrees) { SetRotation({rotation.x, rotation.y, degrees}); }

    // --- In the world, whose visible height is 10
    Vec3 WorldPosition() const { return ToWorld().origin; }
    void SetWorldPosition(Vec3 value);
    const Transform& ToWorld() const;
    /// The node's rectangle, relative to its pivot.
    Rect LocalRect() const;
    Corners LocalCorners() const;
    Corners WorldCorners() const;
    /// Returns the bounds of another node in this node's coordinates.
    Rect BoundsOf(const Node& other) const;

    // --- Layout
    /// Call after a change that affects the layout. Arrangers run before the frame is drawn.
    void RequestLayout();
    /// Arranges this subtree at once, so that its sizes can be read.
    void LayoutNow();

private:
    friend class Engine;
    friend class Scene;
    friend class Component;
    friend class Arranger;
    friend class Layout;
    friend class Painter;
    friend class LayoutReader;
    friend Node& Copy(const Node& original, Node* parent);
    friend Node& CopyLook(const Node& original, Node* parent);

    explicit Node(std::string name) : name(std::move(name)) {}
    // Creates a node that is not part of a scene yet, so that its components do not run before the node is complete.
    static std::shared_ptr<Node> Make(std::string name) { return std::shared_ptr<Node>(new Node(std::move(name))); }
    static std::shared_ptr<Node> CopyOf(const Node& original, bool onlyLook = false);
    void CopyPlacement(const Node& other);
    void PlacementChanged();
    void UpdatePlacement() const;

    std::string name;
    bool active = true, activeInTree = false, isBeingDestroyed = false;
    bool isHiddenRoot = false, hasArranger = false;
    // Whether the stored `size`, `anchorPoint` and `toWorld` are up to date. If they are, those of the parent are too.
    mutable bool isPlacementValid = false;
    Node* parent = nullptr;
    std::vector<std::shared_ptr<Node>> children;
    std::vector<std::shared_ptr<Component>> components;

    Vec2 anchorMin{.5f, .5f}, anchorMax{.5f, .5f}, pivot{.5f, .5f}, anchoredPosition, sizeDelta{100, 100};
    Vec3 rotation, scale{1, 1, 1};
    float depth = 0;
    mutable Vec2 size, anchorPoint;
    mutable Transform toWorld;
    // The node's size at the last call of OnResized, and at the last layout.
    Vec2 reportedSize{-1, -1}, arrangedSize{-1, -1};
};

} // namespace platform

#include "platform/scene/Component.h" // the templates above need the complete type
