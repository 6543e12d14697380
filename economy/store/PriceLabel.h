#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Label with the store's price of a product. Updates itself when the price becomes known.
class PriceLabel : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Shows the price of a product, followed by `unit`, such as "/week".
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
