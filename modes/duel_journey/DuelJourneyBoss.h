#pragma once

#include "modes/duel_journey/DuelJourneyManager.h"
#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A boss's picture, wherever he is shown.
class DuelJourneyBoss : public platform::Component {
public:
    static void Describe(platform::Description& d);

    using Character = DuelJourneyManager::Boss;
    void Setup(const Character& boss, bool isHard);
    /// In the collection, with how often he was beaten; who never was stays in the dark.
    void SetupStats(const Character& boss, bool isHard, int defeats);

private:
    void Show(const Character& boss, const std::string& state);

    platform::Ref<StateSwitch> stateSwitch; // "normal", "hard", "unknown"
    platform::Ref<platform::Node> picture, defeatsBadge;
    platform::Ref<platform::Text> defeats;
    std::string shownPath;
};

/// A mark on whatever leads to the collection, while a boss in it is new.
class DuelJourneyBossBadge : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&DuelJourneyBossBadge::badgeObj>(); }

private:
    void OnCreated() override;
    void UpdateBadge();

    platform::Ref<platform::Node> badgeObj;
};

} // namespace client
