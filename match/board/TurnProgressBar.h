#pragma once

#include "match/rules/TurnProgress.h"
#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Shows the progress that a turn made in one feature.
class TurnProgressBar : public platform::Component {
public:
    /// Slides the bar in. The bar shows the value from before the turn.
    platform::Task<void> SlideIn(TurnProgress progress, platform::Seconds length);
    platform::Task<void> GrowTo(int value, platform::Seconds length) { return Bar->AnimateProgressBar(value, length); }
    /// Slides the bar in, and then grows it to the value after the turn.
    platform::Task<void> Play(TurnProgress progress);

    static void Describe(platform::Description& d);

private:
    void OnTapped() {
        if (onTapped) onTapped();
    }
    std::function<void()> onTapped;
    platform::Ref<platform::OpacityGroup> content;
    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Text> Title;
    platform::Ref<ShopBundleSingleItem> Prize;
    platform::Ref<ProgressBar> Bar;
};

} // namespace client
