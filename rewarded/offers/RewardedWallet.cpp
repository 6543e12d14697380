#include "rewarded/offers/RewardedWallet.h"

#include "app/ServiceLocator.h"
#include "platform/scene/Description.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {
int Balance() {
    const auto& manager = ServiceLocator::RewardedPlay;
    return manager && manager->Me() ? manager->Me()->Pennies : 0;
}
} // namespace

void RewardedAppWalletWidget::Describe(platform::Description& d) {
    d.Bind<&RewardedAppWalletWidget::WalletLabel>();
    d.Optional<&RewardedAppWalletWidget::Badge>();
}

void RewardedAppWalletWidget::OnFirstFrame() {
    if (!isAmountSet) SetToCurrentValue();
}

void RewardedAppWalletWidget::SetToCurrentValue() { SetValueManual(Balance()); }

void RewardedAppWalletWidget::SetValueManual(int pennies) {
    isAmountSet = true;
    balanceTween.Stop();
    SetAmount(pennies);
}

void RewardedAppWalletWidget::TweenToCurrentValue(platform::Seconds duration) {
    balanceTween.Stop();
    balanceTween = TweenValue(
        *this, [this] { return currentRenderedAmount; }, [this](int amount) { SetAmount(amount); }, Balance(),
        {duration, platform::Ease::OutSine});
}

void RewardedAppWalletWidget::SetAmount(int pennies) {
    currentRenderedAmount = std::max(0, pennies);
    SafeSetText(WalletLabel, FormatPennies(currentRenderedAmount));
    SafeSetActive(Badge, currentRenderedAmount > 0 && currentRenderedAmount >= RewardedPlayManager::MinCashout());
}

} // namespace client
