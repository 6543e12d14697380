#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"

#include <vector>

namespace client {

/// Something that wants to be called now and then, such as a manager that looks for news.
class IUpdateable : public platform::Object {
public:
    virtual void Update() = 0;
    /// Read again in every frame, so that it may change at any time.
    virtual float UpdateFrequencySeconds() const = 0;
};

/// Calls each registered object once its period has passed since the last call, or since it was registered.
class UpdateManager : public platform::Component {
public:
    /// Registering again starts the period anew. Lasts until the game restarts or the object is gone; where no engine
    /// runs, nobody is ever called.
    static void Register(IUpdateable& toBeUpdated);
    static void Deregister(IUpdateable& toBeUpdated);

private:
    struct Managed {
        platform::Ref<IUpdateable> object;
        platform::Seconds since;
    };

    static UpdateManager& Instance();
    Managed* Find(const IUpdateable& object);
    void OnFrame() override;

    std::vector<Managed> managed; // in the order of their registration
    std::vector<platform::Ref<IUpdateable>> due;
};

} // namespace client
