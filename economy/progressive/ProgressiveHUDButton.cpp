#include "economy/progressive/ProgressiveHUDButton.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void ProgressiveHUDButton::Describe(platform::Description& d) {
    d.Bind<&ProgressiveHUDButton::label, &ProgressiveHUDButton::OnClicked>();
}

void ProgressiveHUDButton::OnFirstFrame() {
    if (!GameState::Player) return;
    GameState::Player->events.On(*this, &ProgressiveHUDButton::OnClaimed);
    Render();
}

void ProgressiveHUDButton::Render() {
    const auto next = game::GetNextProgressiveItems(*GameState::Player, GameTime::Now());
    const bool isFree = !next.empty() && !next[0]->iap_etid();
    SafeSetText(label, game::General, isFree ? "progressivehudbutton_freelabel" : "progressivehudbutton_label");
}

void ProgressiveHUDButton::OnClicked() {
    if (ProgressiveIapManager::IsOpen()) WrapErrors(ProgressiveIAPDialog::Display(false));
}

} // namespace client
