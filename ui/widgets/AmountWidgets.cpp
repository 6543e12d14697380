#include "ui/widgets/AmountWidgets.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "state/Resources.h"

namespace client {

void AmountWidget::OnFirstFrame() {
    if (!GameState::Player) return;
    UpdateAmount();
    GameState::Player->events.On<game::CommandProcessedModelEvent>(*this, [this](const auto&) { UpdateAmount(); });
}

void AmountWidget::UpdateAmount() {
    if (label) label->SetText(std::to_string(Amount()));
}

int CoinAmountWidget::Amount() const { return game::GetCoins(*GameState::Player, GameTime::Now()); }
int GemAmountWidget::Amount() const { return game::GetGems(*GameState::Player, GameTime::Now()); }

} // namespace client
