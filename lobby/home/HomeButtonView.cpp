#include "lobby/home/HomeButtonView.h"

#include "platform/scene/Description.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/BadgeNumber.h"

namespace client {

void HomeButtonView::Describe(platform::Description& d) {
    d.Bind<&HomeButtonView::Caption, &HomeButtonView::OnClicked>();
    d.Optional<&HomeButtonView::Icon, &HomeButtonView::Badge, &HomeButtonView::BadgeText, &HomeButtonView::Value,
               &HomeButtonView::SwitchOn, &HomeButtonView::SwitchOff, &HomeButtonView::Arrow>();
}

void HomeButtonView::Init(std::shared_ptr<const HomeButton> newButton) {
    button = std::move(newButton);
    node->SetName(button->textKey);
    SafeSetSprite(Icon, button->icon);
    if (button->hasColours) SafeSetColor(Icon, platform::Colour());
    SafeSetText(Caption, game::General, button->textKey);
    SafeSetText(Value, button->value ? button->value() : "");
    Refresh();
}

void HomeButtonView::Refresh() {
    const int badgeNumber = HomeEntries::BadgeNumberOf(*button);
    SafeSetActive(Badge, badgeNumber > 0);
    SafeSetText(BadgeText, BadgeNumber(badgeNumber));
    SafeSetActive(Arrow, !button->isOn);
    SafeSetActive(SwitchOn, button->isOn && button->isOn());
    SafeSetActive(SwitchOff, button->isOn && !button->isOn());
}

void HomeButtonView::OnClicked() {
    if (button->isOn) {
        button->open();
        Refresh();
    } else if (onTapped) {
        onTapped(*button);
    } else {
        button->open();
    }
}

} // namespace client
