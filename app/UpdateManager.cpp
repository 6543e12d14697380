#include "app/UpdateManager.h"

#include "app/GameState.h"
#include "platform/scene/Engine.h"

namespace client {

using platform::MainLoop;
using platform::Ref;

namespace {
Ref<UpdateManager> instance;
}

UpdateManager& UpdateManager::Instance() {
    if (!instance) instance = platform::Node::Create("_UpdateManager").Add<UpdateManager>();
    return *instance;
}

void UpdateManager::Register(IUpdateable& toBeUpdated) {
    if (!platform::Engine::IsRunning()) return;
    UpdateManager& manager = Instance();
    const auto now = MainLoop::Get().RealTime();
    if (Managed* known = manager.Find(toBeUpdated))
        known->since = now;
    else
        manager.managed.push_back({toBeUpdated, now});
}

void UpdateManager::Deregister(IUpdateable& toBeUpdated) {
    if (instance) std::erase_if(instance->managed, [&](const Managed& one) { return one.object == &toBeUpdated; });
}

UpdateManager::Managed* UpdateManager::Find(const IUpdateable& object) {
    const auto found = std::ranges::find_if(managed, [&](const Managed& one) { return one.object == &object; });
    return found == managed.end() ? nullptr : &*found;
}

void UpdateManager::OnFrame() {
    if (GameState::IsRestarting) return; // the old game's objects must not start new work
    std::erase_if(managed, [](const Managed& one) { return !one.object; });
    due.clear();
    for (const Managed& one : managed)
        if ((MainLoop::Get().RealTime() - one.since).count() > one.object->UpdateFrequencySeconds())
            due.push_back(one.object);

    // An update may deregister any object, even itself. After an exception the object is called again in the next
    // frame.
    for (const auto& object : due) {
        MainLoop::Get().Guard("a periodic update", [&] {
            if (!object || !Find(*object)) return;
            object->Update();
            if (Managed* still = object ? Find(*object) : nullptr) still->since = MainLoop::Get().RealTime();
        });
    }
}

} // namespace client
