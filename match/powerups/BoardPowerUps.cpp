#include "match/powerups/BoardPowerUps.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/BoardZoom.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/ScoringSpotlight.h"
#include "match/board/TurnLetters.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/powerups/LetterPickerDialog.h"
#include "match/powerups/PowerUpLessons.h"
#include "match/powerups/PowerUps.h"
#include "match/rules/MatchHooks.h"
#include "match/turn/MatchStore.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/widgets/FlyUpText.h"
#include "ui/widgets/ResourceWidget.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using namespace std::chrono_literals;
using namespace game::KnownETs;
using platform::DetachedTask;
using platform::Task;

namespace {

const platform::Log superSwapLog("client.SuperSwapPowerUpSequence"), purchaseLog("client.ConfirmPurchasePowerupDialog");
constexpr int bonusSecondsPerUse = 10, extendSeconds = 60;

Task<bool> ShowExplanation(std::string_view title, std::string_view body) {
    return AlertDialog::Display(Loc::alize(game::General, title), Loc::alize(game::General, body));
}

} // namespace

/// Pauses the match timer while the player uses a power-up. Raises a view event when the use begins, and another when
/// it ends.
class BoardPowerUps::PowerUpInUse {
public:
    PowerUpInUse(BoardPowerUps& board, const std::string& event)
        : board(board), hold(board.Part<MatchTimer>().PauseClock()) {
        board.powerUpInUseEvent = event;
        game::PowerUpSequenceBeginViewEvent begin;
        begin.set_power_up(event);
        RaiseViewEvent(std::move(begin));
    }
    ~PowerUpInUse() {
        if (!board) return;
        game::PowerUpSequenceCompleteViewEvent complete;
        complete.set_power_up(std::exchange(board->powerUpInUseEvent, {}));
        RaiseViewEvent(std::move(complete));
        board->useEnded.Resolve();
    }
    PowerUpInUse(const PowerUpInUse&) = delete;

private:
    platform::Ref<BoardPowerUps> board;
    Holds::Hold hold;
};

void BoardPowerUps::Describe(platform::Description& d) {
    d.Bind<&BoardPowerUps::PowerupBar, &BoardPowerUps::TimeLeftSpacer, &BoardPowerUps::PlacementEffect,
           &BoardPowerUps::CoinWidget, &BoardPowerUps::OnCoinsClicked>();
}

void BoardPowerUps::OnCreated() { Model().changed.Add(*this, &BoardPowerUps::UpdateFromMatch); }

void BoardPowerUps::UpdateFromMatch() {
    if (std::exchange(phase, Model().Phase()) == phase) return;
    auto& bar = *PowerupBar;
    if (phase == MatchPhase::Idle) bar.Init(*this);
    CoinWidget->node->SetActive(phase != MatchPhase::Idle && PowerupsEnabled());
    if (CoinWidget->node->IsActive()) CoinWidget->Init(Coins);
    if (phase == MatchPhase::StartingTurn && GameState::Player) BeginPowerUpLessons();
    if (phase == MatchPhase::Scoring) bar.CoinVideo().OnTurnSubmitted();
    const bool isPlaying = phase == MatchPhase::Playing;
    bar.SetUsable(isPlaying);
    bar.SetVisible(isPlaying && PowerupsEnabled());
    // Showing or hiding this spacer moves the board, so it does not change during the turn.
    if (phase < MatchPhase::Playing) TimeLeftSpacer->SetActive(PowerupsEnabled() && bar.ShowsTimeLeft());
    if (!isPlaying) return;
    bar.CoinVideo().TryShowMoreCoinsRv();
    if (PowerupsEnabled()) TeachPowerUp(*this);
}

void BoardPowerUps::OnCoinsClicked() {
    if (Part<BoardButtons>().AcceptsTouches() && !IsPowerUpInUse()) WrapErrors(DisplayShopDialog());
}

Task<void> BoardPowerUps::DisplayShopDialog() {
    const auto hold = Part<MatchTimer>().PauseClock();
    co_await game::FeatureHooks::OpenMiniShop(game::ShoppingContext::Default);
}

void BoardPowerUps::ShowReminderIfNeeded() {
    if (!GameState::Player || !PowerupsEnabled()) return;
    const auto& player = GameState::Player->record;
    const char* counters[] = {"NoPowerupTurns", "ZeroPointNoPowerupTurns"};
    const bool isStuck = game::GetCounterValue(player, counters[1]) > 1;
    if (!isStuck && game::GetCounterValue(player, counters[0]) <= 9) return;
    PowerupBar->SetVisible(true);
    TimeLeftSpacer->SetActive(true); // the reminder appears where power-ups show their time left
    PowerupBar->ShowUseReminder(Loc::alize(isStuck ? "power_up_reminder" : "power_up_reminder_unused"));
    for (const auto* counter : counters) WrapErrors(Enqueue(game::CreateSetCounterCommand(counter, 0)));
}

// --- State for the bar

bool BoardPowerUps::PowerupsEnabled() const {
    if (!GameState::Player) return false;
    const auto& match = Model().Match();
    const int newcomerMatches = Model().FTUEMatchCount();
    if (GetExperimentVariant(ExperimentNames::ForcedPowerupFtue01) > 0 && IsPowerUpBarTaught(*this)) return true;
    if (newcomerMatches == 0 || newcomerMatches == 1 || match.Difficulty == "Tutorial" || match.IsMiniMatch())
        return false;
    return game::CheckFlag(*GameState::Player, game::Flag_PowerupBarVisible) ||
           game::CountStartedMatches(*GameState::Player) > game::Newcomer::MatchesWithoutAdsOrPowerUps;
}

std::vector<int> BoardPowerUps::PowerUps() const {
    const bool hasDirectReveal = FTUEExperiments::DirectRevealPowerup() == 2;
    const bool hasSuperSwap = GetExperimentVariant(ExperimentNames::SuperSwap) != 0;
    return {hasDirectReveal ? DirectRevealPowerup
            : hasSuperSwap  ? PowerUpSuperSwap
                            : PowerUpTimeExtend,
            PowerUpHint, PowerUpSwap};
}

bool BoardPowerUps::AcceptsInput() const {
    return Model().Phase() == MatchPhase::Playing && Part<BoardButtons>().AcceptsTouches() && !IsPowerUpInUse();
}

std::optional<PowerUpOwner::MatchProgress> BoardPowerUps::CurrentMatch() const {
    return MatchProgress{Model().FTUEMatchCount(), Model().Match().TurnCount};
}

std::shared_ptr<void> BoardPowerUps::PauseClock() {
    return std::make_shared<Holds::Hold>(Part<MatchTimer>().PauseClock());
}

std::vector<BoardPowerUps::Tile*> BoardPowerUps::FindCellsFor(const std::string& letter,
                                                              const std::vector<Tile*>& excludedCells) const {
    std::vector<Tile*> free, covered; // `covered`: cells on which a wrong letter lies
    for (auto* tile : Part<BoardLayout>().Tiles()) {
        if (!tile->IsLetterCell() || tile->IsSolved() || tile->IsRevealed() || !tile->IsAnswer(letter) ||
            Contains(excludedCells, tile))
            continue;
        if (const auto* coveringLetter = tile->AttachedLetter(); !coveringLetter)
            free.push_back(tile);
        else if (!tile->IsAnswer(coveringLetter->Letter()))
            covered.push_back(tile);
    }
    return free.empty() ? covered : free;
}

int BoardPowerUps::SwapLimit() const {
    const auto& tuning = game::Tuning(*GameState::Player);
    const std::string& size = Model().State().difficulty();
    if (size == "Easy") return tuning.swap_limit_easy();
    if (size == "Medium") return tuning.swap_limit_medium();
    return size == "Hard" ? tuning.swap_limit_hard() : 0; // on other boards, swaps end when the bag is empty
}

bool BoardPowerUps::IsBagTooSmall() const { return Model().State().remaining_letters_size() <= SwapLimit(); }

std::set<std::string> BoardPowerUps::GetPossibleSuperSwapLetters() const {
    std::set<std::string> letters;
    for (const auto& letter : Model().State().remaining_letters()) letters.insert(boost::to_lower_copy(letter));
    return letters;
}

bool BoardPowerUps::IsBagLowFor(int etid) const {
    return etid == PowerUpSuperSwap ? GetPossibleSuperSwapLetters().size() < 2 : etid == PowerUpSwap && IsBagTooSmall();
}

bool BoardPowerUps::CanUsePowerUp(int etid) const {
    if (IsUsedUp(etid) || Model().Phase() != MatchPhase::Playing) return false;
    const auto tray = Part<TurnLetters>().LettersIn(LetterPlace::Tray);
    const auto hasPlace = [this](const auto& letter) { return !FindCellsFor(letter->Letter()).empty(); };
    switch (etid) {
    case PowerUpTimeExtend: return true;
    case PowerUpHint:
        return FTUEExperiments::DirectRevealPowerup() == 1 ? std::ranges::any_of(tray, hasPlace) : !tray.empty();
    case PowerUpSwap:
    case PowerUpSuperSwap: return !IsBagLowFor(etid);
    default: return std::ranges::any_of(tray, hasPlace);
    }
}

bool BoardPowerUps::IsUsedUp(int etid) const {
    const auto& turn = Model().Turn();
    switch (etid) {
    case PowerUpTimeExtend:
        return turn.HasUsedTimeExtend && (Model().Match().IsFastMatch() || Model().Match().IsFastBotsMatch());
    case PowerUpHint: return turn.HasUsedReveal && FTUEExperiments::DirectRevealPowerup() != 1;
    case PowerUpSwap: return turn.HasUsedSwap;
    case PowerUpSuperSwap: return turn.HasUsedSuperSwap;
    default: return false;
    }
}

Task<void> BoardPowerUps::OpenDisabledPopup(int etid) {
    const auto hold = Part<MatchTimer>().PauseClock();
    if (IsUsedUp(etid)) {
        co_await AlertDialog::Display(Loc::alize(game::General, "powerup_name_" + GetPowerUp(etid).Event),
                                      Loc::alize("power_up_once_a_turn"));
    } else if (!IsBagLowFor(etid)) {
        const bool isTrayEmpty = Part<TurnLetters>().LettersIn(LetterPlace::Tray).empty();
        co_await ShowExplanation("reveal_error_title",
                                 isTrayEmpty ? "direct_reveal_error_body_tray" : "reveal_error_body");
    } else if (etid == PowerUpSwap) {
        const std::string& board = Model().State().difficulty();
        const std::string size = board == "Medium" || board == "Hard" ? boost::to_lower_copy(board) : "easy";
        const auto rule = Loc::alize(
            game::General, "swap_disabled_rule_" + size,
            {{"min", FormatNumber(SwapLimit())}, {"current", FormatNumber(Model().State().remaining_letters_size())}});
        co_await AlertDialog::Display(Loc::alize(game::General, "swap_disabled_title"),
                                      Loc::alize(game::General, "swap_disabled_cant_swap") + "\n" + rule);
    } else {
        co_await ShowExplanation("super_swap_disabled_title", "super_swap_disabled_body");
    }
}

// --- Using power-ups

Task<void> BoardPowerUps::AwaitEndOfUse() {
    while (IsPowerUpInUse()) {
        useEnded = {};
        co_await useEnded;
    }
}

Task<void> BoardPowerUps::RunPowerUp(int etid, bool isFree) {
    if (IsPowerUpInUse()) co_return;
    const PowerUpInUse powerUpInUse(*this, GetPowerUp(etid).Event);
    Part<TurnLetters>().ReturnDraggedLetters();
    switch (etid) {
    case PowerUpHint:
        co_await (FTUEExperiments::DirectRevealPowerup() == 1 ? DirectReveal(etid, isFree) : Reveal(isFree));
        break;
    case DirectRevealPowerup: co_await DirectReveal(etid, isFree); break;
    case PowerUpSwap: co_await Swap(isFree); break;
    case PowerUpSuperSwap: co_await SuperSwap(); break;
    case PowerUpTimeExtend: co_await ExtendTime(isFree); break;
    }
}

Task<bool> BoardPowerUps::PayFor(int etid, std::string source, bool isFree) {
    if (isFree) co_return true;
    // Opens a dialog with an offer only if the player has none of these power-ups, and the buttons show no prices.
    // Otherwise, a tap uses or buys one at once.
    const bool showsOffer = !AreCoinPricesShown() && !CanPay({1, etid}) && source != "use_hint_direct";
    if (!showsOffer) co_return bool(co_await Pay(OfferUse(etid, source)));
    auto coins = OfferResource(etid, 1, "ConfirmPurchasePowerupDialog");
    if (!coins.Price()) {
        purchaseLog.Error("Failed to get a resource conversion offer for powerup {}", GetPowerUp(etid).Name);
        co_return false;
    }
    coins.OpenShop = [] { return game::FeatureHooks::OpenShop(game::ShoppingContext::OOR); };
    coins.Buy = [buy = std::move(coins.Buy), etid, source](ResourcePrice price) {
        auto commands = buy(price);
        // The power-up is bought and used at once.
        commands.push_back(game::CreateDeductPowerupCommand(etid, 1, source));
        return commands;
    };
    const std::string event = GetPowerUp(etid).Event, name = Loc::alize(game::General, "powerup_name_" + event);
    HelpOffer offer{.Header = name,
                    .Body = Loc::alize(game::General, "oor_powerup_body", {{"powerupName", name}}),
                    .Description = Loc::alize(game::General, "powerup_desc_" + event),
                    .Source = source,
                    .Coins = std::move(coins),
                    .SoldEtid = etid};
    offer.Video = {.Reason = "powerup-purchase",
                   .Placement = "powerup-purchase",
                   .RewardedCurrency = GetPowerUp(etid).Name,
                   .RewardedAmount = 1};
    offer.BeforeVideo = [match = Model().Match(), secondsLeft = int(Model().Turn().TimeRemaining)] {
        MatchHooks::MoreTimeRequested(match, secondsLeft + 90, "W2EPowerup");
    };
    co_return co_await HelpOfferDialog::Display(std::move(offer)) != HelpPayment::Declined;
}

Task<bool> BoardPowerUps::Reveal(bool isFree) {
    std::vector<Tile*> toReveal; // at most one cell for each letter of the tray
    for (const auto& letter : Part<TurnLetters>().LettersIn(LetterPlace::Tray)) {
        const auto cells = FindCellsFor(letter->Letter(), toReveal);
        if (!cells.empty()) toReveal.push_back(cells[Random::Shared().Next(int(cells.size()))]);
    }
    if (toReveal.empty()) {
        co_await ShowExplanation("reveal_error_title", "reveal_error_body");
        co_return false;
    }
    if (!co_await PayFor(PowerUpHint, "use_hint", isFree)) co_return false;
    auto& turn = Model().Turn();
    turn.HasUsedReveal = true;
    for (const auto* tile : toReveal)
        turn.RevealedLetters.push_back({tile->Letter(), tile->Cell().row, tile->Cell().col});
    Part<MatchTimer>().AddTime(bonusSecondsPerUse);
    Model().SaveLocalTurnState();
    co_await node->GetBelow<BoardZoom>()->ResetZoom();
    // Removes other highlights, which look like revealed cells.
    for (auto* tile : Part<BoardLayout>().Tiles()) tile->ClearRecentHighlight();
    for (auto* tile : toReveal) {
        tile->Reveal(false);
        PunchScale(*tile->node, {.15f, .15f, 0}, 300ms, {3, .5f});
        PlayExpression(HapticsExpression::ImpactLight);
        PlayClip("StarAppear");
        co_await platform::Wait(100ms);
    }
    co_return true;
}

Task<bool> BoardPowerUps::DirectReveal(int etid, bool isFree) {
    auto& letters = Part<TurnLetters>();
    auto tray = letters.LettersIn(LetterPlace::Tray);
    std::erase_if(tray, [this](const auto& letter) { return FindCellsFor(letter->Letter()).empty(); });
    if (tray.empty()) {
        const bool hasLetters = !letters.LettersIn(LetterPlace::Tray).empty();
        co_await ShowExplanation("direct_reveal_error_title",
                                 hasLetters ? "direct_reveal_error_body_board" : "direct_reveal_error_body_tray");
        co_return false;
    }
    const Letter letter = tray[Random::Shared().Next(int(tray.size()))];
    const auto cells = FindCellsFor(letter->Letter());
    auto& tile = *cells[Random::Shared().Next(int(cells.size()))];
    if (!co_await PayFor(etid, "use_hint_direct", isFree)) co_return false;

    auto& turn = Model().Turn();
    turn.HasUsedReveal = true;
    turn.RevealedLetters.push_back({tile.Letter(), tile.Cell().row, tile.Cell().col, true});
    Part<MatchTimer>().AddTime(bonusSecondsPerUse);
    Model().SaveLocalTurnState();
    co_await node->GetBelow<BoardZoom>()->ResetZoom();
    {
        const auto touches = Part<BoardButtons>().BlockTouches();
        const auto restoreStage = Part<ScoringSpotlight>().RestoreOnExit();
        Part<ScoringSpotlight>().HighlightCells({&tile});
        co_await letters.AnimateAttach(*letter, tile.Cell());
    }
    tile.Reveal(true);
    PlacementEffect->SetActive(false); // deactivated first, since the effect starts only when it is activated
    PlacementEffect->SetWorldPosition(tile.node->WorldPosition());
    PlacementEffect->SetActive(true);
    PlayExpression(HapticsExpression::ImpactLight);
    PlayClip("StarAppear");
    co_await platform::Wait(300ms);
    co_return true;
}

Task<bool> BoardPowerUps::Swap(bool isFree) {
    auto tray = Part<TurnLetters>().LettersIn(LetterPlace::Tray);
    if (tray.empty()) {
        co_await ShowExplanation("swap_error_title", "swap_error_body");
        co_return false;
    }
    // If the buttons show prices and the player has no swap, the tap buys one now. PayFor() below then uses it.
    if (!isFree && !CanPay({1, PowerUpSwap}) && AreCoinPricesShown()) {
        auto offer = OfferResource(PowerUpSwap, 1, "use_swap");
        offer.OpenShop = [] { return game::FeatureHooks::OpenMiniShop(game::ShoppingContext::OOR); };
        if (!co_await Pay(std::move(offer))) co_return false;
    }
    if (GetExperimentVariant(ExperimentNames::InstantSwap) < 1) {
        LetterPickerDialog::Options options{.CanClose = !isFree};
        for (const auto& letter : tray) options.Letters.push_back(letter->Letter());
        const auto chosen = co_await LetterPickerDialog::Display(std::move(options));
        if (chosen.empty()) co_return false;
        std::vector<Letter> swapped;
        for (const int index : chosen) swapped.push_back(tray[index]);
        tray = std::move(swapped);
    }
    if (!co_await PayFor(PowerUpSwap, "use_swap", isFree)) co_return false;
    Model().Turn().HasUsedSwap = true;
    Part<MatchTimer>().AddTime(bonusSecondsPerUse);
    co_await SwapLetters(std::move(tray));
    co_return true;
}

DetachedTask<void> BoardPowerUps::SwapLetters(std::vector<Letter> swapped, std::string chosenLetter) {
    auto& letters = Part<TurnLetters>();
    auto state = Model().State();
    auto* me = game::FindPlayer(state, Model().MyPlayerId());
    if (!me) co_return;
    std::vector<std::string> returned;
    for (const auto& letter : swapped) {
        returned.push_back(letter->Letter());
        letters.Remove(letter);
    }
    // Rebuilds the tray in the match state. There, the tray also includes the letters that lie on the board.
    game::ClearTray(*me);
    for (const auto& letter : letters.LettersIn(LetterPlace::Tray))
        game::AddLetter(*me, letter->Letter(), letter->place.slot);
    for (const auto& letter : letters.AllLetters())
        if (letter->place.kind != LetterPlace::Tray) game::AddLetter(*me, letter->Letter());
    for (const auto& letter : returned) state.add_remaining_letters(letter);

    std::vector<std::string> newLetters;
    if (chosenLetter.empty())
        newLetters = game::FillTray(state, me->player_id(),
                                    {.seed = game::GetFillTraySeed(Model().Match().UniqueId, Model().Match().TurnCount),
                                     .allowsStealing = Model().IsStealingAllowed(),
                                     .avoided = returned});
    else if (game::TakeLetter(state, chosenLetter) && game::AddLetter(*me, chosenLetter))
        newLetters = {chosenLetter};
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    if (!node) co_return;
    letters.Save();
    const bool isInstant = chosenLetter.empty() && GetExperimentVariant(ExperimentNames::InstantSwap) > 0;
    co_await letters.AnimateNewLetters(std::move(newLetters), isInstant);
    if (!node) co_return;
    letters.EnableLetterTray();
    letters.Save();
}

Task<bool> BoardPowerUps::SuperSwap() {
    const auto tray = Part<TurnLetters>().LettersIn(LetterPlace::Tray);
    if (tray.empty()) {
        co_await ShowExplanation("swap_error_title", "swap_error_body");
        co_return false;
    }
    const bool paysCoins = !CanPay({1, PowerUpSuperSwap});
    LetterPickerDialog::Options options{.IsSingle = true, .Payment = OfferUse(PowerUpSuperSwap, "super_swap")};
    options.Payment->OpenShop = [] { return game::FeatureHooks::OpenShop(game::ShoppingContext::Coins); };
    for (const auto& letter : tray) options.Letters.push_back(letter->Letter());
    const auto chosen = co_await LetterPickerDialog::Display(std::move(options));
    if (chosen.empty()) co_return false;
    const Letter letter = tray[chosen.front()];
    auto& turn = Model().Turn();
    turn.HasUsedSuperSwap = turn.SuperSwapInProgress = true;
    turn.SuperSwapChosenLetter = letter->Letter();
    Model().SaveLocalTurnState();
    co_await PickSuperSwapLetter(letter, paysCoins);
    co_return true;
}

Task<void> BoardPowerUps::PickSuperSwapLetter(Letter letter, bool paidWithCoins) {
    auto selectableLetters = GetPossibleSuperSwapLetters();
    selectableLetters.erase(boost::to_lower_copy(letter->Letter()));
    const auto chosenLetter =
        co_await SuperSwapPickLetterDialog::Display(letter->Letter(), std::move(selectableLetters), paidWithCoins);
    auto& turn = Model().Turn();
    turn.SuperSwapInProgress = false;
    turn.SuperSwapChosenLetter.clear();
    Model().SaveLocalTurnState();
    const auto& bag = Model().State().remaining_letters();
    const auto foundLetter =
        std::ranges::find_if(bag, [&](const auto& each) { return game::IsSameLetter(each, chosenLetter); });
    if (letter && !chosenLetter.empty() && foundLetter != bag.end()) co_await SwapLetters({letter}, *foundLetter);
}

Task<void> BoardPowerUps::FinishSuperSwap() {
    auto& turn = Model().Turn();
    if (!turn.SuperSwapInProgress) co_return;
    const PowerUpInUse powerUpInUse(*this, "super_swap");
    std::string activeLetters;
    for (const auto& letter : Part<TurnLetters>().AllLetters()) {
        const bool isInTray = letter->place.kind == LetterPlace::Tray;
        if (isInTray && letter->Letter() == turn.SuperSwapChosenLetter)
            co_return co_await PickSuperSwapLetter(letter, !CanPay({1, PowerUpSuperSwap}));
        activeLetters += fmt::format(" {}:{}", letter->Letter(), isInTray ? "True" : "False");
    }
    superSwapLog.Error("Super swap power up was in progress but we could not find a placeable tray letter with the "
                       "letter \"{}\", active letters:{}",
                       turn.SuperSwapChosenLetter, activeLetters);
    turn.SuperSwapInProgress = false;
    Model().SaveLocalTurnState();
}

Task<bool> BoardPowerUps::ExtendTime(bool isFree) {
    if (!co_await PayFor(PowerUpTimeExtend, "use_time_extend", isFree)) co_return false;
    auto& turn = Model().Turn();
    ++turn.PowerUpTurnExtendCount;
    turn.HasUsedTimeExtend = true;
    Part<MatchTimer>().AddTime(extendSeconds, "Powerup Time Extended");
    Model().SaveLocalTurnState();
    PlayClip("TimeExtend");
    co_await FlyUpText::PlayGeneric(
        Loc::alize(game::General, "time_extend", {{"seconds", std::to_string(extendSeconds)}}));
    co_return true;
}

} // namespace client
