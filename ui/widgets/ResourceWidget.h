#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"

namespace client {

/// Shows the player's current amount of a resource. A tap opens the shop that sells it.
class ResourceWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Init(int resourceEtid);
    void SetToCurrentValue();
    /// Returns the amount on the label. It can differ from the player's amount while the label is counting up or down.
    int GetCurrentRenderedAmount() const { return currentRenderedAmount; }

    /// Functions that open the shop for a resource, by the id of the resource. Set by the shops.
    static inline std::map<int, std::function<void()>> Shops;

private:
    void OnEnabled() override;
    void OnDisabled() override;

    void SetIcon();
    void Subscribe();
    void UnSubscribe();
    void OnResourceChanged(const game::ResourceChangedModelEvent& event);
    void TweenToCurrentValue();
    void SetAmount(int amount);
    void OnCurrencyClicked();

    platform::Ref<platform::Text> CurrencyLabel;
    platform::Ref<platform::Image> Icon;
    int resourceEtid = 0; // set by the layout or by Init; 0 before that
    int currentRenderedAmount = 0;
    platform::Tween counting;
};

} // namespace client
