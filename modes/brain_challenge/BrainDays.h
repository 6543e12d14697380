#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows a row with one mark for each day of the challenge: complete, today or incomplete.
class BrainDays : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct DayItem {
        platform::Ref<StateSwitch> stateSwitch;
        std::vector<platform::Ref<platform::Text>> numberLabels;
        static void Describe(platform::Description& d) { d.Bind<&DayItem::stateSwitch, &DayItem::numberLabels>(); }
    };
    /// Marks the first `completed` days as complete and highlights the day with the index `today`; -1 highlights none.
    void Show(int completed, int today);

private:
    std::vector<DayItem> dayItems;
};

} // namespace client
