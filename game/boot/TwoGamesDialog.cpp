#include "game/boot/TwoGamesDialog.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "game/boot/LocalIdentity.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "services/storage/CloudSaves.h"
#include "simulation/LastAction.h"
#include "social/account/AccountCommands.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"
#include "state/TrustedGains.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

std::string FormatBalance(const game::Player& player, int etid) {
    const auto amount = player.wallet().find(etid);
    return FormatNumber(amount == player.wallet().end() ? 0 : amount->second);
}

std::string Version() {
    return game::ToVersionString(Environment::Current->AppVersion.value_or(game::ApplicationVersion()));
}

std::shared_ptr<PlayerSaves> OpenPlayerSaves() {
    return std::make_shared<PlayerSaves>(GetSaveSettings(), GameState::GameAccountId, Version(), nullptr);
}

} // namespace

void TwoGamesDialog::Side::Describe(platform::Description& d) {
    d.Bind<&Side::title, &Side::lastAction, &Side::played, &Side::level, &Side::coins, &Side::gems, &Side::stars>();
}

void TwoGamesDialog::Side::Show(const char* titleKey, const game::Player& player) const {
    const platform::Time lastActionTime = ToLocalTime(game::LastActionTime(player));
    const std::string lastActionKind = game::LastActionKind(player);
    const auto level = player.level_state().find(game::KnownETs::FeaturePlayerLevel);
    title->SetText(Loc::alize(game::System, titleKey));
    lastAction->SetText(lastActionKind.empty() ? "" : Loc::alize(game::System, "two_games_" + lastActionKind));
    played->SetText(fmt::format("{}, {}", FormatShortDate(lastActionTime), FormatShortTime(lastActionTime)));
    this->level->SetText(Loc::alize(
        game::System, "two_games_level",
        {{"level", std::to_string(level == player.level_state().end() ? 1 : level->second.level_index() + 1)}}));
    coins->SetText(FormatBalance(player, game::KnownETs::Coins));
    gems->SetText(FormatBalance(player, game::KnownETs::ResourceGems));
    stars->SetText(FormatNumber(player.solo_game_state().meta_state().current_month_stars()));
}

Task<bool> TwoGamesDialog::Ask(const game::Player& here, const game::Player& elsewhere, const Names& names) {
    auto parameters = std::make_shared<SubjectDialogParams<bool, Games>>();
    parameters->AssetName = "UI/Dialogs/TwoGamesDialog";
    parameters->IsSystemDialog = true; // show the dialog above the loading screen
    parameters->subject = {here, elsewhere, names};
    return ShowForAnswer(std::move(parameters));
}

void TwoGamesDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&TwoGamesDialog::header, &TwoGamesDialog::body, &TwoGamesDialog::sides, &TwoGamesDialog::OnHereTapped,
           &TwoGamesDialog::OnElsewhereTapped>();
}

void TwoGamesDialog::Show() {
    answer = true; // default answer if the dialog is destroyed: continue the save of this device
    const auto& [here, elsewhere, names] = GetGames();
    header->SetText(Loc::alize(game::System, names.header));
    const bool hasBought = game::HasBoughtMore(here, elsewhere) || game::HasBoughtMore(elsewhere, here);
    body->SetText(Loc::alize(game::System, names.body) +
                  (hasBought ? " " + Loc::alize(game::System, "two_games_purchases") : ""));
    sides.at(0).Show(names.here, here);
    sides.at(1).Show(names.elsewhere, elsewhere);
}

Task<void> OfferOtherGames() {
    const std::shared_ptr player = GameState::Player;
    const auto saves = OpenPlayerSaves();
    for (const game::Player& other : saves->LoadOtherSaves()) {
        const bool keepsCurrentGame =
            co_await TwoGamesDialog::Ask(player->record, other, TwoGamesDialog::OfNowAndBefore);
        if (GameState::Player != player) co_return; // the game has restarted while the dialog was open
        if (keepsCurrentGame) continue;             // the player has declined this save, so offer the next one
        ServiceLocator::SimulationManager->ForceSave();
        // Stops saving. Otherwise the current game would overwrite the save that the player has chosen.
        ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
        if (const auto changed = saves->SwitchTo(other); !changed)
            logger.Error("Keeping the current save, since the chosen one could not be written: {}", changed.error());
        co_return RestartGame();
    }
}

/// Whether this save contains any progress. The tutorial does not count, because it is repeated on each new device.
static bool HasPlayed(const game::Player& player) {
    return player.turns_completed() > 0 || !game::LastActionKind(player).empty();
}

/// Whether the guest's save is worth keeping and contains actions that are missing in the account's save.
static bool HasUniqueGuestActions(const game::LivePlayer& guest, const game::Player& accountPlayer) {
    return game::HasProgressToKeep(guest) && !game::ContainsActionsOf(accountPlayer, guest.record);
}

static FileResult AdoptGuestSave(PlayerSaves& saves, game::Player& guest,
                                 const std::optional<game::Player>& accountPlayer, bool isGuestGameChosen,
                                 bool movesFriends) {
    if (auto adopted = saves.AdoptGuestSave(guest, accountPlayer, isGuestGameChosen); !adopted) {
        logger.Error("The guest's save could not be moved to the account: {}", adopted.error());
        return adopted;
    }
    // The invite link moves to the account together with the friends, so remove it from the guest's save.
    if (movesFriends) guest.clear_invite_link();
    ServiceLocator::SimulationManager->ForceSave(); // keep the guest's save, because the player may return to it
    return {};
}

Task<UserAccountManager::GuestTransfer> PrepareGuestTransfer(ServiceCaller accountCaller, std::int64_t playerId) {
    using GuestTransfer = UserAccountManager::GuestTransfer;
    if (!GameState::Player || !HasPlayed(GameState::Player->record))
        co_return GuestTransfer{[] { return FileResult(); }};
    const auto storage = std::make_shared<StorageManager>();
    if (!co_await storage->Init(accountCaller)) co_return GuestTransfer();
    const auto cloud = std::make_shared<CloudSaves>(storage, Version(), &GameTime::Now);
    if (!co_await cloud->Init(Environment::SaveStateBlobNames())) co_return GuestTransfer();
    const auto saves = std::make_shared<PlayerSaves>(GetSaveSettings(), playerId, Version(), cloud);
    const LoadedPlayer accountPlayer = co_await saves->Load();
    if (!accountPlayer.error.empty()) co_return GuestTransfer();
    const std::shared_ptr guest = GameState::Player;
    const bool hasOnlyGuestGame =
        !accountPlayer.upgradeRequired && (!accountPlayer.player || !HasPlayed(*accountPlayer.player));
    const bool needsChoice =
        accountPlayer.player && !hasOnlyGuestGame && HasUniqueGuestActions(*guest, *accountPlayer.player);
    const bool isGuestGameChosen =
        hasOnlyGuestGame || (needsChoice && co_await TwoGamesDialog::Ask(guest->record, *accountPlayer.player,
                                                                         TwoGamesDialog::OfGuestAndAccount));
    // If the player rejects the guest's save, the guest may be another person, whose friends must not be moved.
    const bool movesFriends = isGuestGameChosen || !needsChoice;
    co_return GuestTransfer{[=, accountPlayer = accountPlayer.player] {
                                return AdoptGuestSave(*saves, guest->record, accountPlayer, isGuestGameChosen,
                                                      movesFriends);
                            },
                            movesFriends};
}

void RegisterGameChoice(Features& features) {
    features.Layout<TwoGamesDialog>("UI/Dialogs/TwoGamesDialog");
    HomeEntries::Get().AddButton(SettingsRow::OtherGame,
                                 {.icon = "Art/Icons/Swap",
                                  .textKey = "settings_other_game",
                                  .open = [] { WrapErrors(OfferOtherGames()); },
                                  .isVisible = [] { return GameState::Player && OpenPlayerSaves()->HasOtherSaves(); }});
}

} // namespace client
