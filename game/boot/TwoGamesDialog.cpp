#include "game/boot/TwoGamesDialog.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "game/boot/LocalIdentity.h"
#include "platform/core/Dates.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

using Games = std::pair<game::Player, game::Player>; // here, elsewhere

std::string Held(const game::Player& player, int etid) {
    const auto amount = player.wallet().find(etid);
    return FormatNumber(amount == player.wallet().end() ? 0 : amount->second);
}

std::shared_ptr<PlayerSaves> Saves() {
    return std::make_shared<PlayerSaves>(
        GetSaveSettings(), GameState::GameAccountId,
        game::ToVersionString(Environment::Current->AppVersion.value_or(game::ApplicationVersion())), nullptr);
}

Task<void> ChangeGame() {
    const auto saves = Saves();
    const auto other = saves->FindOther();
    if (!other || co_await TwoGamesDialog::Ask(GameState::Player->record, *other)) co_return;
    ServiceLocator::SimulationManager->ForceSave();
    ServiceLocator::SimulationManager->SetPersistenceEnabled(false); // nothing may take its place any more
    if (const auto changed = saves->ChangeToOther(); !changed) throw std::runtime_error(changed.error());
    RestartGame();
}

} // namespace

void TwoGamesDialog::Side::Describe(platform::Description& d) {
    d.Bind<&Side::title, &Side::played, &Side::level, &Side::coins, &Side::gems>();
}

void TwoGamesDialog::Side::Show(const char* titleKey, const game::Player& player) const {
    const platform::Time saved = LocalTimeOf(game::ToTime(player.last_save_date()));
    const auto level = player.level_state().find(game::KnownETs::FeaturePlayerLevel);
    title->SetText(Loc::alize(game::System, titleKey));
    played->SetText(fmt::format("{}, {}", FormatShortDate(saved), FormatShortTime(saved)));
    this->level->SetText(Loc::alize(
        game::System, "two_games_level",
        {{"level", std::to_string(level == player.level_state().end() ? 1 : level->second.level_index() + 1)}}));
    coins->SetText(Held(player, game::KnownETs::Coins));
    gems->SetText(Held(player, game::KnownETs::ResourceGems));
}

Task<bool> TwoGamesDialog::Ask(const game::Player& here, const game::Player& elsewhere) {
    auto parameters = std::make_shared<SubjectDialogParams<bool, Games>>();
    parameters->AssetName = "UI/Dialogs/TwoGamesDialog";
    parameters->IsSystemDialog = true; // the loading screen goes on below it
    parameters->subject = {here, elsewhere};
    return ShowForAnswer(std::move(parameters));
}

void TwoGamesDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&TwoGamesDialog::header, &TwoGamesDialog::body, &TwoGamesDialog::sides, &TwoGamesDialog::OnHereTapped,
           &TwoGamesDialog::OnElsewhereTapped>();
}

void TwoGamesDialog::Show() {
    answer = true; // whatever takes it away: nothing changes on this device
    const auto& [here, elsewhere] = About<Games>();
    header->SetText(Loc::alize(game::System, "two_games_header"));
    body->SetText(Loc::alize(game::System, "two_games_body"));
    sides.at(0).Show("two_games_here", here);
    sides.at(1).Show("two_games_elsewhere", elsewhere);
}

void RegisterTwoGames(Features& features) {
    features.Layout<TwoGamesDialog>("UI/Dialogs/TwoGamesDialog");
    HomeEntries::Get().Button(SettingsRow::OtherGame,
                              {.icon = "Art/Icons/Swap",
                               .textKey = "settings_other_game",
                               .open = [] { WrapErrors(ChangeGame()); },
                               .isWanted = [] { return GameState::Player && Saves()->HasOther(); }});
}

} // namespace client
