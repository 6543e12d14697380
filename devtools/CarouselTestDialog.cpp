#include "devtools/CarouselTestDialog.h"

#include "devtools/DeveloperTools.h"

namespace client {

void TestCarouselItem::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    d.Bind<&TestCarouselItem::testText>();
}

void CarouselTestDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Bind<&CarouselTestDialog::scroller, &CarouselTestDialog::itemTemplate>();
}

void CarouselTestDialog::Display() {
    auto parameters = std::make_shared<BaseDialogParams>();
    parameters->AssetName = "Developer/CarouselTestDialog";
    ShowDialog(std::move(parameters));
}

void CarouselTestDialog::Show() {
    itemTemplate->node->SetActive(false);
    scroller->SetDelegate(*this, *this);
    scroller->Reload();
}

CarouselScrollerItem& CarouselTestDialog::GetItem(CarouselScroller& strip, int index) {
    CarouselScrollerItem& card = strip.RecycleOrCreateItem(*itemTemplate);
    card.dataIndex = index;
    card.node->SetActive(true);
    return card;
}

static const DeveloperTools carouselTools([](DeveloperTools& tools) {
    tools.Button("Test Carousel", &CarouselTestDialog::Display, DeveloperTools::ButtonGroup::Rare);
});

} // namespace client
