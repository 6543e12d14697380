#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The days of the brain challenge in a row: full, today's, still to come.
class BrainDays : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct DayItem {
        platform::Ref<StateSwitch> stateSwitch;
        std::vector<platform::Ref<platform::Text>> numberLabels;
        static void Describe(platform::Description& d) { d.Bind<&DayItem::stateSwitch, &DayItem::numberLabels>(); }
    };
    /// So many days are full; the one with the place `today` is lifted out, -1 for none.
    void Show(int completed, int today);

private:
    std::vector<DayItem> dayItems;
};

} // namespace client
