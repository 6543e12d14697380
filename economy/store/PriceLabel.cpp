#include "economy/store/PriceLabel.h"

#include "app/ServiceLocator.h"
#include "economy/store/IapManager.h"

namespace client {

void PriceLabel::Describe(platform::Description& d) { d.Bind<&PriceLabel::Label>(); }

void PriceLabel::Show(int etid, std::string unitOfPrice) {
    productEtid = etid;
    unit = std::move(unitOfPrice);
    isFinal = false;
    if (ServiceLocator::IapManager) Render();
    OnFrame();
}

void PriceLabel::Render() { Label->SetText(ServiceLocator::IapManager->PriceText(productEtid) + unit); }

void PriceLabel::OnFrame() {
    const auto& store = ServiceLocator::IapManager;
    if (isFinal || !store || !store->IsLoaded()) return;
    isFinal = true;
    Render();
}

} // namespace client
