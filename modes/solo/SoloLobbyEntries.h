#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// The lobby's card of the day's solo puzzle.
class SoloCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { UpdateUI(); }
    void OnFrame() override;
    void UpdateUI();
    void OnPlayClicked();

    std::vector<platform::Ref<platform::Text>> DateLabel, StreakLabel;
    int shownDay = -2;
};

} // namespace client
