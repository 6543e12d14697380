#include "app/HapticsManager.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"

namespace client {

namespace {

using platform::Haptics;
constexpr Haptics feedbacks[] = {
    Haptics::Selection,           Haptics::LightImpact,         Haptics::MediumImpact,       Haptics::HeavyImpact,
    Haptics::SuccessNotification, Haptics::WarningNotification, Haptics::FailureNotification};

} // namespace

void PlayExpression(HapticsExpression expression) {
    const auto kind = std::size_t(expression);
    const auto& preferences = ServiceLocator::Preferences;
    if ((!preferences || preferences->HapticsEnabled()) && kind < std::size(feedbacks))
        platform::Devices::Get().systemServices.Play(feedbacks[kind]);
}

} // namespace client
