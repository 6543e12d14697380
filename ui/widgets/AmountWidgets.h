#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// A label that shows how much the player has of a resource. Updated after every command.
class AmountWidget : public platform::Component {
protected:
    virtual int Amount() const = 0;
    platform::Ref<platform::Text> label;

private:
    void OnFirstFrame() override;
    void UpdateAmount();
};

class CoinAmountWidget : public AmountWidget {
public:
    static void Describe(platform::Description& d) { d.OptionalAs<&CoinAmountWidget::label>("coinAmountLabel"); }

private:
    int Amount() const override;
};

class GemAmountWidget : public AmountWidget {
public:
    static void Describe(platform::Description& d) { d.OptionalAs<&GemAmountWidget::label>("gemAmountLabel"); }

private:
    int Amount() const override;
};

} // namespace client
