#include "modes/duel_journey/DuelJourneyBoss.h"

#include "app/GameState.h"
#include "state/Flags.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void DuelJourneyBoss::Describe(platform::Description& d) {
    d.Bind<&DuelJourneyBoss::stateSwitch, &DuelJourneyBoss::picture, &DuelJourneyBoss::defeatsBadge,
           &DuelJourneyBoss::defeats>();
}

void DuelJourneyBoss::Show(const Character& boss, const std::string& state) {
    stateSwitch->SetState(state);
    if (std::exchange(shownPath, boss.view_icon()) == boss.view_icon()) return;
    game::AssetRef icon;
    icon.set_path(boss.view_icon());
    SafeAddChildSprite(picture, icon);
}

void DuelJourneyBoss::Setup(const Character& boss, bool isHard) {
    defeatsBadge->SetActive(false);
    Show(boss, isHard ? "hard" : "normal");
}

void DuelJourneyBoss::SetupStats(const Character& boss, bool isHard, int times) {
    defeatsBadge->SetActive(times > 0);
    defeats->SetText(std::to_string(times));
    Show(boss, times < 1 ? "unknown" : isHard ? "hard" : "normal");
}

void DuelJourneyBossBadge::OnCreated() {
    HomeEntries::Get().changed.Add(*this, &DuelJourneyBossBadge::UpdateBadge);
    UpdateBadge();
}

void DuelJourneyBossBadge::UpdateBadge() {
    badgeObj->SetActive(GameState::Player && game::CheckFlag(*GameState::Player, game::DuelJourneyBossBadge));
}

} // namespace client
