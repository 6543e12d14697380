#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

/// A badge that marks something as new until the player has seen it.
class NewBadgeWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Setup();
    void SetSeen() { WrapErrors(SetFlag(1)); }
    void ClearFlag() { WrapErrors(SetFlag(0)); }

private:
    void OnFirstFrame() override { Setup(); }
    platform::Task<void> SetFlag(int value);

    platform::Ref<platform::Node> newBadgeObject;
    std::string flag; // name of the player's flag that is set once the player has seen what is new
};

} // namespace client
