#pragma once

namespace client {

enum class HapticsExpression {
    SelectionChange,
    ImpactLight,
    ImpactMedium,
    ImpactHeavy,
    NotificationSuccess,
    NotificationWarning,
    NotificationFailure
};

/// A short movement of the device under the finger, for players who like that.
void PlayExpression(HapticsExpression expression);

} // namespace client
