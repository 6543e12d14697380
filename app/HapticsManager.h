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

/// Plays haptic feedback, unless the player has turned it off.
void PlayExpression(HapticsExpression expression);

} // namespace client
