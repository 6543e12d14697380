#include "ui/widgets/ExperimentStateSwitch.h"

#include "state/experiments/ExperimentManager.h"

namespace client {

void ExperimentStateSwitch::SetState() {
    const auto show = [](const Entry& entry, bool visible) {
        for (const auto& object : entry.Objects)
            if (object) object->SetActive(visible);
    };
    for (const Entry& entry : Objects) show(entry, false);
    const auto live = std::ranges::find_if(Objects, [](const Entry& entry) {
        return GetExperimentVariant(ExperimentName(entry.experimentName)) == entry.variant;
    });
    if (live != Objects.end()) show(*live, true);
}

} // namespace client
