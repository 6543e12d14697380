#include "economy/crowns_chest/CrownFlyUp.h"

#include "platform/scene/Description.h"

namespace client {

void CrownFlyUp::Describe(platform::Description& d) { d.Bind<&CrownFlyUp::CurrencyDisplayGroup>(); }

platform::Task<void> CrownFlyUp::Play(Delay delay, bool aboveDialogs) {
    return PlayLayout("UI/Widgets/CrownFlyup", delay, aboveDialogs);
}

} // namespace client
