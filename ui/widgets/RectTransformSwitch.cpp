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
    for (const TransformTargets& transform : transforms) {
        platform::Node* parent = transform.defaultParent.Get();
        for (const StateParent& stateParent : transform.parents)
            if (stateParent.stateName == name)
                parent = stateParent.reparent.Get(); // no break: the last entry for the state is used
        if (transform.target && parent && transform.target->Parent() != parent)
            SetParent(*transform.target, *parent, true);
    }
}

void RectTransformSwitch::OnFirstFrame() {
    if (const auto variant = StateOfExperiment(experimentName)) SetState(*variant);
}

} // namespace client
