#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"

#include <vector>

namespace client {

/// An object that is updated periodically, such as a manager that polls the service.
class IUpdateable : public platform::Object {
public:
    virtual void Update() = 0;
    /// Returns the seconds between two updates. Read in every frame, so the value may change at any time.
    virtual float UpdateFrequencySeconds() const = 0;
};

/// Calls `Update` of each registered object periodically. The first call comes one period after the registration.
class UpdateManager : public platform::Component {
public:
    /// Adds an object. If it is already registered, only restarts its period.
    static void Register(IUpdateable& toBeUpdated);
    static void Deregister(IUpdateable& toBeUpdated);

private:
    struct Registration {
        platform::Ref<IUpdateable> object;
        platform::Seconds lastUpdate;
    };

    static UpdateManager& Instance();
    Registration* Find(const IUpdateable& object);
    void OnFrame() override;

    std::vector<Registration> registrations; // in the order of their registration
    std::vector<platform::Ref<IUpdateable>> due;
};

} // namespace client
