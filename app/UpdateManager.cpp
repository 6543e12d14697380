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
    if (Registration* registration = manager.Find(toBeUpdated))
        registration->lastUpdate = now;
    else
        manager.registrations.push_back({toBeUpdated, now});
}

void UpdateManager::Deregister(IUpdateable& toBeUpdated) {
    if (instance)
        std::erase_if(instance->registrations,
                      [&](const Registration& registration) { return registration.object == &toBeUpdated; });
}

UpdateManager::Registration* UpdateManager::Find(const IUpdateable& object) {
    const auto found = std::ranges::find_if(
        registrations, [&](const Registration& registration) { return registration.object == &object; });
    return found == registrations.end() ? nullptr : &*found;
}

void UpdateManager::OnFrame() {
    if (GameState::IsRestarting) return; // the old game's objects must not start new work
    std::erase_if(registrations, [](const Registration& registration) { return !registration.object; });
    due.clear();
    for (const Registration& registration : registrations)
        if ((MainLoop::Get().RealTime() - registration.lastUpdate).count() >
            registration.object->UpdateFrequencySeconds())
            due.push_back(registration.object);

    // An update may deregister any object, even the one that is being updated. If an update throws, `lastUpdate` does
    // not change, so the same object is updated again in the next frame.
    for (const auto& object : due) {
        MainLoop::Get().RunGuarded("a periodic update", [&] {
            if (!object || !Find(*object)) return;
            object->Update();
            if (Registration* registration = object ? Find(*object) : nullptr)
                registration->lastUpdate = MainLoop::Get().RealTime();
        });
    }
}

} // namespace client
