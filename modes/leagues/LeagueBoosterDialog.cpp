#include "modes/leagues/LeagueBoosterDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/leagues/LeagueBooster.h"
#include "state/Feature.h"

namespace client {

void LeagueBoosterDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&LeagueBoosterDialog::Tiers>();
}

void LeagueBoosterDialog::Show() {
    for (const auto& tier : Tiers) tier->OnActivated = [this] { Render(); };
    Render();
}

void LeagueBoosterDialog::Render() {
    for (size_t i = 0; i < Tiers.size(); ++i) Tiers[i]->Render(int(i));
}

platform::Task<bool> ShowLeagueBoosters(std::string source) {
    if (!Feature::IsUnlocked(game::KnownETs::FeatureLeaguesBooster)) co_return false;
    Stats::Count(StatsAction::leagues_booster_view_screen, {{StatsProp::source, source}});
    co_await ShowForAnswer<bool>("UI/Leagues/LeagueBoosterDialog");
    co_return game::FindRunningLeagueBooster(GameState::Player->record, GameTime::Now()) != nullptr;
}

} // namespace client
