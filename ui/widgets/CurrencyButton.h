#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// A button that shows a price and its currency.
class CurrencyButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetCurrency(const game::Requirement& req);
    void SetCurrency(int currencyEtid, int required);
    /// Changes the colours of the button, to show whether the player can pay the price. Works only in the layout
    /// `PricePill`, which defines the colours.
    void ShowAsUnaffordable(bool isUnaffordable);
    int AmountRequired() const { return amountRequired; }
    int CurrencyEtid() const { return currencyEtid; }

private:
    platform::Ref<platform::Text> CurrencyLabel;
    platform::Ref<platform::Node> IconContainer;
    platform::Colour pill, pillWhenUnaffordable;
    int amountRequired = 0, currencyEtid = 0;
};

} // namespace client
