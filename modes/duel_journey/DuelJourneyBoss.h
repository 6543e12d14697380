#pragma once

#include "modes/duel_journey/DuelJourneyManager.h"
#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows a boss's picture.
class DuelJourneyBoss : public platform::Component {
public:
    static void Describe(platform::Description& d);

    using Character = DuelJourneyManager::Boss;
    void Setup(const Character& boss, bool isHard);
    /// Shows the boss in the collection, with the number of times that the player has beaten it. A boss that the player
    /// has not beaten is shown as unknown.
    void SetupStats(const Character& boss, bool isHard, int defeats);

private:
    void Show(const Character& boss, const std::string& state);

    platform::Ref<StateSwitch> stateSwitch; // states: "normal", "hard", "unknown"
    platform::Ref<platform::Node> picture, defeatsBadge;
    platform::Ref<platform::Text> defeats;
    std::string shownPath;
};

/// A badge for buttons that open the collection of beaten bosses. Visible while the collection holds a new boss.
class DuelJourneyBossBadge : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&DuelJourneyBossBadge::badgeObj>(); }

private:
    void OnCreated() override;
    void UpdateBadge();

    platform::Ref<platform::Node> badgeObj;
};

} // namespace client
