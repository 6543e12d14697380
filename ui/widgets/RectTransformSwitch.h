#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Moves nodes to another parent when its state changes. The layout defines the parents for each state.
class RectTransformSwitch : public platform::Component {
public:
    struct StateParent {
        std::string stateName;
        platform::Ref<platform::Node> reparent;
        static void Describe(platform::Description& d) { d.Bind<&StateParent::stateName, &StateParent::reparent>(); }
    };
    struct TransformTargets {
        platform::Ref<platform::Node> target, defaultParent;
        std::vector<StateParent> parents;
        static void Describe(platform::Description& d) {
            d.Bind<&TransformTargets::target, &TransformTargets::defaultParent, &TransformTargets::parents>();
        }
    };

    static void Describe(platform::Description& d);

    const std::string& State() const { return state; }
    void SetState(const std::string& name);

private:
    void OnFirstFrame() override;

    std::vector<TransformTargets> transforms;
    std::string experimentName; // the player's variant of this experiment is the initial state
    std::string state;
};

} // namespace client
