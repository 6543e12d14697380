#include "ui/widgets/NewBadgeWidget.h"

#include "app/GameState.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

void NewBadgeWidget::Describe(platform::Description& d) {
    d.Bind<&NewBadgeWidget::newBadgeObject, &NewBadgeWidget::flag>();
    d.Optional<&NewBadgeWidget::SetSeen, &NewBadgeWidget::ClearFlag>();
}

void NewBadgeWidget::Setup() {
    if (newBadgeObject && GameState::Player) newBadgeObject->SetActive(!game::CheckFlag(*GameState::Player, flag));
}

platform::Task<void> NewBadgeWidget::SetFlag(int value) {
    co_await Enqueue(game::CreateSetFlagCommand(flag, value));
    Setup();
}

} // namespace client
