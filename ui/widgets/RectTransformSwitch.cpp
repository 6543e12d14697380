#include "ui/widgets/RectTransformSwitch.h"

#include "ui/UIUtils.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

void RectTransformSwitch::Describe(platform::Description& d) {
    d.Bind<&RectTransformSwitch::transforms>();
    d.Optional<&RectTransformSwitch::experimentName>();
}

void RectTransformSwitch::SetState(const std::string& name) {
    state = name;
    for (const TransformTargets& one : transforms) {
        platform::Node* parent = one.defaultParent.Get();
        for (const StateParent& other : one.parents)
            if (other.stateName == name) parent = other.reparent.Get(); // the last entry for the state counts
        if (one.target && parent && one.target->Parent() != parent) SetParent(*one.target, *parent, true);
    }
}

void RectTransformSwitch::OnFirstFrame() {
    if (const auto variant = StateOfExperiment(experimentName)) SetState(*variant);
}

} // namespace client
