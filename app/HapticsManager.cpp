#include "app/HapticsManager.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemSheets.h"

namespace client {

namespace {

const platform::Log log("client.HapticsManager");

using platform::Haptics;
constexpr Haptics feedbacks[] = {
    Haptics::Selection,           Haptics::LightImpact,         Haptics::MediumImpact,       Haptics::HeavyImpact,
    Haptics::SuccessNotification, Haptics::WarningNotification, Haptics::FailureNotification};

} // namespace

void HapticsManager::Init() { log.Info("Initializing haptics manager in a log only context"); }

void HapticsManager::PlayExpression(HapticsExpression expression) {
    const auto kind = std::size_t(expression);
    if (ServiceLocator::Preferences->HapticsEnabled() && kind < std::size(feedbacks))
        platform::Devices::Get().sheets.Play(feedbacks[kind]);
}

void PlayExpression(HapticsExpression expression) {
    if (ServiceLocator::Haptics) ServiceLocator::Haptics->PlayExpression(expression);
}

} // namespace client
