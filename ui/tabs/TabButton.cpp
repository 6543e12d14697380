#include "ui/tabs/TabButton.h"

#include "state/Feature.h"
#include "ui/SafeSetExtensions.h"
#include "ui/tabs/TabContainer.h"
#include "ui/widgets/BadgeNumber.h"

namespace client {

void TabButton::Describe(platform::Description& d) {
    d.Bind<&TabButton::ActiveState, &TabButton::InactiveState, &TabButton::OnClicked>();
    d.Optional<&TabButton::TabName, &TabButton::Labels, &TabButton::Contents, &TabButton::NewBadgeContainer,
               &TabButton::NumberBadgeContainer, &TabButton::NumberBadgeText, &TabButton::Divider,
               &TabButton::tooltip>();
    d.Event<&TabButton::OnToggled>("toggled");
}

void TabButton::Init(TabContainer& owner) {
    if (std::exchange(isInitialized, true)) return;
    container = owner;
    if (Contents) {
        Contents->Init(*this);
        Contents->node->SetActive(false);
    }
    if (tooltip) tooltip->Hide();
    node->SetActive(IsVisible());
}

bool TabButton::IsVisible() const { return featureEtid > 0 ? Feature::IsUnlocked(featureEtid) : isVisible; }

void TabButton::OnClicked() {
    if (ClickOverrideHandler)
        ClickOverrideHandler(*this);
    else if (!IsActive())
        container->SetTabActive(TabName);
}

void TabButton::SetActive(bool isActive) {
    node->SetActive(IsVisible());
    SafeSetActive(ActiveState, isActive);
    SafeSetActive(InactiveState, !isActive);
    if (IsVisible()) OnToggled(isActive);
}

void TabButton::SetLabel(const std::string& label) { SafeSetText(Labels, label); }

void TabButton::SetBadge(bool showNew, int badgeNumber) {
    SafeSetActive(NewBadgeContainer, showNew);
    SafeSetActive(NumberBadgeContainer, !showNew && badgeNumber > 0);
    SafeSetText(NumberBadgeText, BadgeNumber(badgeNumber));
}

platform::Task<void> TabButton::PopTooltip(std::string text) {
    if (tooltip) co_await tooltip->ShowAsync(std::move(text));
}

void TabButton::SetDivider(bool isShown) { SafeSetActive(Divider, isShown); }

} // namespace client
