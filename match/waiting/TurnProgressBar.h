#pragma once

#include "match/rules/TurnProgress.h"
#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// One of the things that a turn has moved on: it slides in and grows.
class TurnProgressBar : public platform::Component {
public:
    platform::Task<void> Play(TurnProgress progress);

    static void Describe(platform::Description& d);

private:
    platform::Ref<platform::OpacityGroup> content;
    platform::Ref<platform::Image> Icon;
    platform::Ref<platform::Text> Title;
    platform::Ref<ProgressBar> Bar;
};

} // namespace client
