#include "economy/store/PriceLabel.h"

#include "app/ServiceLocator.h"
#include "economy/store/IapManager.h"

namespace client {

void PriceLabel::Describe(platform::Description& d) { d.Bind<&PriceLabel::Label>(); }

void PriceLabel::Show(int etid) {
    productEtid = etid;
    isFinal = false;
    if (const auto& store = ServiceLocator::IapManager) Label->SetText(store->PriceText(productEtid));
    OnFrame();
}

void PriceLabel::OnFrame() {
    const auto& store = ServiceLocator::IapManager;
    if (isFinal || !store || !store->IsLoaded()) return;
    isFinal = true;
    Label->SetText(store->PriceText(productEtid));
}

} // namespace client
