#include "modes/survivor/SurvivorRoundEndDialog.h"

#include "ads/ladder/AdLadder.h"
#include "ads/ladder/AdLadderDialog.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Flags.h"
#include "state/Resources.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

/// Returns the price in coins of continuing after the round that the player has just lost.
int BuyBackCost() {
    const auto* tuning = game::SurvivorTuning(*GameState::Player);
    const int round = SurvivorModeManager::State().round_index() - 1;
    return tuning && round >= 0 && round < tuning->round_tuning_size()
               ? tuning->round_tuning(round).buy_back_coin_cost()
               : 0;
}

} // namespace

Task<bool> SurvivorRoundEndDialog::Display(SurvivorRoundResult round) {
    return ShowForAnswer<bool>("UI/SurvivorMode/SurvivorModeRoundEndDialog", round);
}

void SurvivorRoundEndDialog::Describe(platform::Description& d) {
    using Dialog = SurvivorRoundEndDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::VictorySwitch, &Dialog::HeaderLabel, &Dialog::QualifiedRoundLabel, &Dialog::PlayersRemainingLabel,
           &Dialog::PlayersEliminatedAmountLabel, &Dialog::BuyBackInCostLabel, &Dialog::LetterPointsLabel,
           &Dialog::TaskPointsLabel, &Dialog::TotalPointsLabel, &Dialog::PlaceLabel, &Dialog::Prizes,
           &Dialog::CoinWidget, &Dialog::MyProfile, &Dialog::BotProfiles, &Dialog::OnContinueClicked,
           &Dialog::OnBuyBackInClicked, &Dialog::OnCloseClicked>();
}

void SurvivorRoundEndDialog::Show() {
    const auto& round = GetSubject<SurvivorRoundResult>();
    const int roundsPlayed = SurvivorModeManager::State().round_index();
    VictorySwitch->SetState(round.Victory ? "victory" : "defeat");
    HeaderLabel->SetText(Loc::alize("survivor_round", {{"num", std::to_string(roundsPlayed)}}));
    QualifiedRoundLabel->SetText(Loc::alize("survivor_round_qualify", {{"num", std::to_string(roundsPlayed + 1)}}));
    BuyBackInCostLabel->SetText(FormatNumber(BuyBackCost()));
    LetterPointsLabel->SetText(std::to_string(round.LetterPoints));
    TaskPointsLabel->SetText(std::to_string(round.TaskPoints));
    TotalPointsLabel->SetText(std::to_string(round.LetterPoints + round.TaskPoints));
    CoinWidget->Init(game::KnownETs::Coins);
    ShowPlace();
    WrapErrors(MyProfile->InitAsMe());
    ShowSeats();
    if (!round.Victory)
        Stats::Count(StatsAction::survivor_view_buy_back_in,
                     {{StatsProp::round, roundsPlayed - 1},
                      {StatsProp::opponents_left, SurvivorModeManager::State().players_remaining() - 1},
                      {StatsProp::cost, BuyBackCost()}});
}

/// Shows the place and the prize that the player would get by leaving now. If this place wins nothing, shows which
/// places win a prize.
void SurvivorRoundEndDialog::ShowPlace() {
    const int place = SurvivorModeManager::State().players_remaining();
    const auto prize = game::SurvivorPrize(*GameState::Player, place);
    PlaceLabel->SetText(prize.empty()
                            ? Loc::alize("survivor_prizes_from",
                                         {{"place", FormatNumber(game::LastSurvivorPrizePlace(*GameState::Player))}})
                            : Loc::alize("survivor_place_now", {{"place", FormatNumber(place)}}));
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Prizes, prize);
}

void SurvivorRoundEndDialog::ShowSeats() {
    Random random;
    for (int i = 0; i < int(BotProfiles.size()); ++i) {
        const bool isTaken = i < SurvivorModeManager::State().bot_players_order_size();
        BotProfiles[size_t(i)]->node->SetActive(isTaken);
        if (!isTaken) continue;
        const std::int64_t id = SurvivorModeManager::State().bot_players_order(i);
        const bool wasJustEliminated = Contains(SurvivorModeManager::State().players_eliminated_last_round(), id);
        if (!SurvivorModeManager::State().bot_players().at(id) && !wasJustEliminated) {
            BotProfiles[size_t(i)]->ShowEmpty();
            continue;
        }
        BotProfiles[size_t(i)]->ShowOpponent(SurvivorModeManager::State().bot_profiles().at(id));
        const std::chrono::milliseconds delay(500 + random.Next(50, 2000));
        WrapErrors(wasJustEliminated ? PlayElimination(BotProfiles[size_t(i)], delay)
                                     : BotProfiles[size_t(i)]->PlaySurvival(delay));
    }
    RenderPlayerCounts();
}

Task<void> SurvivorRoundEndDialog::PlayElimination(platform::Ref<SurvivorSeat> seat, std::chrono::milliseconds delay) {
    const auto elimination = seat->PlayElimination(delay);
    co_await platform::Wait(delay + 100ms);
    ++eliminatedShown;
    RenderPlayerCounts();
    co_await elimination;
}

void SurvivorRoundEndDialog::RenderPlayerCounts() {
    const int playersLeft = SurvivorModeManager::State().players_remaining() +
                            SurvivorModeManager::State().players_eliminated_last_round_size() - eliminatedShown;
    PlayersRemainingLabel->SetText(FormatNumber(playersLeft));
    PlayersEliminatedAmountLabel->SetText(FormatNumber(eliminatedShown));
}

void SurvivorRoundEndDialog::ReportAndClose(const char* result) {
    Stats::Count(StatsAction::survivor_end_round,
                 {{StatsProp::round, SurvivorModeManager::State().round_index() - 1}, {StatsProp::result, result}});
    Close();
}

Task<void> SurvivorRoundEndDialog::StartNextRound() {
    const ReentrancyGuard guard(isLocked);
    if (!guard) co_return;
    answer = co_await ServiceLocator::SurvivorModeManager->StartNewRound();
    if (answer)
        ReportAndClose("win");
    else
        co_await ShowMatchStartFailure();
}

/// Starts the next round for coins. The payment is saved together with the start of the round, so that neither can
/// happen without the other.
Task<void> SurvivorRoundEndDialog::BuyBackIn() {
    const ReentrancyGuard guard(isLocked);
    if (!guard) co_return;
    const int cost = BuyBackCost();
    if (!CanPay({cost})) co_return co_await OfferCoins();
    answer = co_await ServiceLocator::SurvivorModeManager->StartNewRound(
        {game::CreateGrantResourceCommand(game::KnownETs::Coins, -cost, "survivor_buy_back"),
         game::CreateSetFlagCommand(game::SurvivorBuyBackCostFlag, cost)});
    if (answer)
        ReportAndClose("buy_back_in");
    else
        co_await ShowMatchStartFailure();
}

/// Offers free coins for watching ads. If the player gets no coins this way, opens the shop.
Task<void> SurvivorRoundEndDialog::OfferCoins() {
    const auto coinBalance = [] {
        return game::GetResourceValue(*GameState::Player, game::KnownETs::Coins, GameTime::Now());
    };
    const int balanceBefore = coinBalance();
    const auto& ladders = ServiceLocator::AdLadders;
    if (ladders && ladders->CanClaimStep(game::KnownETs::FeatureW2ELadder))
        co_await AdLadderDialog::Display(game::KnownETs::FeatureW2ELadder, AdLadderDialog::GiftLayout);
    if (coinBalance() == balanceBefore) co_await game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
}

/// Leaves the tournament. Asks for confirmation if the player has qualified for the next round.
Task<void> SurvivorRoundEndDialog::GiveUp() {
    const ReentrancyGuard guard(isLocked);
    if (!guard) co_return;
    const bool hasQualified = GetSubject<SurvivorRoundResult>().Victory;
    const int place = SurvivorModeManager::State().players_remaining();
    if (hasQualified &&
        !co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, Loc::alize("survivor_leave_header"),
                                         Loc::alize(game::SurvivorPrize(*GameState::Player, place).empty()
                                                        ? "survivor_leave_body_none"
                                                        : "survivor_leave_body",
                                                    {{"place", FormatNumber(place)}}),
                                         Loc::alize("survivor_quit"), Loc::alize("keep_playing")))
        co_return;
    ReportAndClose(hasQualified ? "win" : "lose");
}

} // namespace client
