// The tree of all nodes, and the calls of their components' functions in each frame. Only the files of this folder
// include this header.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

class Scene {
public:
    Scene();
    static Scene& Get();

    // --- Frames
    void RunFrameHooks();
    void RunFirstFrames();
    void RunLateFrames();
    void DestroyMarked();
    /// Runs requested layouts, and OnResized for nodes that have a new size.
    void RunLayout();
    void FreeDestroyed();
    void Clear();
    void NotifyPaused(bool paused);
    void NotifyQuitting();

    // --- Called by nodes and components
    void UpdateActivity(Node& node);
    void UpdateLive(Component& component);
    void DestroyWithHooks(Node& node);
    void RunEndHooks(Component& component);
    void Remove(Component& component);
    /// Removes a node from its parent. Does not call OnDisabled or OnDestroyed.
    static std::shared_ptr<Node> Detach(Node& node);

    const std::shared_ptr<Node> root; // hidden parent of all nodes at the root
    std::vector<Ref<Node>> nodesToDestroy;
    std::vector<Ref<Component>> componentsToDestroy;
    std::vector<Node*> movedNodes;         // nodes whose rectangle may have changed since the last layout
    std::vector<Ref<Node>> layoutRequests; // the topmost nodes whose subtrees need a new layout

    /// The node whose component is currently being constructed.
    static inline Node* nodeUnderConstruction = nullptr;

private:
    template <class F> void ForAllLive(F call);
    template <class F> void CallHook(Component& component, const char* hook, F call);
    void MarkEnded(Node& node);

    std::vector<std::shared_ptr<Component>> awaitingFirstFrame, receivingFrames;
    /// Destroyed objects. They are kept until the frame ends, since raw pointers may still refer to them.
    std::vector<std::shared_ptr<Object>> destroyed;
};

} // namespace platform
