#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The store's price of a product, as soon as it is known.
class PriceLabel : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Appends `unit` to the price, such as "/week".
    void Show(int productEtid, std::string unit = {});

private:
    void OnFrame() override;
    void Render();

    platform::Ref<platform::Text> Label;
    int productEtid = 0;
    std::string unit;
    bool isFinal = true;
};

} // namespace client
