#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The store's price of a product, as soon as it is known.
class PriceLabel : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(int productEtid);

private:
    void OnFrame() override;

    platform::Ref<platform::Text> Label;
    int productEtid = 0;
    bool isFinal = true;
};

} // namespace client
