#include "ui/widgets/ExperimentStateSwitch.h"

#include "state/experiments/ExperimentManager.h"

namespace client {

void ExperimentStateSwitch::SetState() {
    const auto setVisible = [](const Entry& entry, bool visible) {
        for (const auto& object : entry.Objects)
            if (object) object->SetActive(visible);
    };
    for (const Entry& entry : Objects) setVisible(entry, false);
    const auto matchingEntry = std::ranges::find_if(Objects, [](const Entry& entry) {
        return GetExperimentVariant(ExperimentName(entry.experimentName)) == entry.variant;
    });
    if (matchingEntry != Objects.end()) setVisible(*matchingEntry, true);
}

} // namespace client
