#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// A card that shows its index in the carousel.
class TestCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override { testText->SetText(std::to_string(dataIndex)); }
    platform::Ref<platform::Text> testText;
};

/// A dialog for testing how a carousel scrolls and snaps to a card.
class CarouselTestDialog : public BaseDialog, public ICarouselScrollerDelegate {
public:
    static void Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    int GetItemCount() override { return 7; }
    CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) override;

    platform::Ref<CarouselScroller> scroller;
    platform::Ref<TestCarouselItem> itemTemplate;
};

} // namespace client
