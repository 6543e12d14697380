#include "modes/race/RaceModeMatchWidget.h"

#include "app/GameState.h"
#include "match/QuibbletsGameboard.h"
#include "modes/race/RaceModeDialog.h"
#include "state/Flags.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void RaceModeMatchWidget::Describe(platform::Description& d) {
    using Badge = RaceModeMatchWidget;
    d.Bind<&Badge::container, &Badge::scoreLabel, &Badge::OnClicked>();
    d.Optional<&Badge::nameText, &Badge::icon>();
}

bool RaceModeMatchWidget::ShouldShow(const Match& match) {
    if (!match.IsClassicMatch() || !RaceModeManager::IsActive()) return false;
    const auto standing = RaceModeManager::Standing();
    return standing.Round == game::RacePhase::Active ||
           (standing.Round != game::RacePhase::NotStarted &&
            standing.Score != game::GetCounterValue(GameState::Player->record, RaceModeDialog::SeenScoreCounter));
}

void RaceModeMatchWidget::OnFirstFrame() {
    if (GameState::Player)
        GameState::Player->events.On<game::AchievementScoredModelEvent>(*this, [this](const auto&) { OnEnabled(); });
}

void RaceModeMatchWidget::OnEnabled() {
    const auto* board = node->GetUpwards<QuibbletsGameboard>();
    const bool isShown = board && GameState::Player && ShouldShow(board->Model().Match());
    container->SetActive(isShown);
    if (!isShown) return;
    const auto standing = RaceModeManager::Standing();
    const auto& presentation = RaceModeManager::PresentationOf(*standing.Config);
    scoreLabel->SetText(fmt::format("{}/{}", standing.Score, standing.Goal));
    SafeSetText(nameText, Loc::alize(presentation.name()));
    SafeSetSprite(icon, presentation.icon().path());
}

void RaceModeMatchWidget::OnClicked() { WrapErrors(RaceModeDialog::Display("end_turn", true)); }

} // namespace client
