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

/// Short movements of the device under the finger, for players who like them.
class HapticsManager {
public:
    void Init();
    void PlayExpression(HapticsExpression expression);
};

/// On the game's haptics manager; nothing before there is one.
void PlayExpression(HapticsExpression expression);

} // namespace client
