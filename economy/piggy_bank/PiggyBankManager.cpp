#include "economy/piggy_bank/PiggyBankManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/piggy_bank/PiggyBankCelebration.h"
#include "economy/piggy_bank/PiggyBankDialog.h"
#include "economy/piggy_bank/PiggyBankWidget.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "match/rules/TurnProgress.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"

namespace client {

using platform::Task;

namespace {

std::optional<TurnProgress> DescribeTurn(const TurnSummary& turn) {
    const auto bank = PiggyBankManager::Bank();
    if (!bank || turn.Match.IsWackyMode()) return {};
    const int capacity = bank->Content->fill_amount();
    return TurnProgress{.Icon = "Art/Icons/PiggyBank",
                        .Text = Loc::alize("piggy_bank_title"),
                        .Before = std::min(bank->Amount - bank->Content->amount_per_fill(), capacity),
                        .Now = bank->ShownAmount(),
                        .Goal = capacity,
                        .Open = [] { WrapErrors(PiggyBankDialog::Display("turn")); }};
}

} // namespace

void PiggyBankManager::Init() { GameState::Player->events.On(*this, &PiggyBankManager::OnPurchased); }

std::optional<game::PiggyBankContents> PiggyBankManager::Bank() {
    if (!GameState::Player || !Feature::IsUnlocked(game::KnownETs::FeaturePiggyBank)) return {};
    return game::GetPiggyBank(*GameState::Player, GameTime::Now());
}

bool PiggyBankManager::IsCheaperElsewhere() {
    // Compares BasicCoinBundle instead of the piggy bank. The two have the same price and a similar number of coins.
    const int pack = game::KnownETs::BasicCoinBundle;
    return game::FindBestDeal(*GameState::Player, pack, GameTime::Now()) != pack;
}

Task<bool> PiggyBankManager::Fill() {
    const auto bankBefore = Bank();
    if (!bankBefore) co_return false;
    co_await Enqueue(game::CreateFillPiggyBankCommand(bankBefore->Content->amount_per_fill()));
    const auto bankAfter = Bank();
    co_return bankAfter && bankAfter->IsFull() && !bankBefore->IsFull();
}

platform::DetachedTask<bool> PiggyBankManager::Buy() {
    const auto bank = Bank();
    if (!bank || !bank->CanPurchase()) co_return false;
    const PurchaseResult purchase = co_await PurchaseProduct(bank->Content->iap_etid(), "piggy_bank");
    if (!purchase) co_return false;
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
    co_return true;
}

void PiggyBankManager::OnPurchased(const game::ConsumablePurchasedModelEvent& event) {
    // If the player paid in another saved game, the purchase was for that game's piggy bank. This one keeps its coins.
    if (!event.was_paid_in_this_game()) return;
    const auto bank = game::GetPiggyBank(*GameState::Player, GameTime::Now());
    if (!bank || event.entity_template_id() != bank->Content->iap_etid() || event.grants().empty()) return;
    // Keeps the coins that were added after the payment, since the player has not bought them.
    std::vector commands{game::CreateResetPiggyBankCommand()};
    const int addedSincePayment = bank->ShownAmount() - event.grants(0).grant_amount();
    if (addedSincePayment > 0) commands.push_back(game::CreateFillPiggyBankCommand(addedSincePayment));
    WrapErrors(EnqueueTogether(std::move(commands)));
}

Task<bool> PiggyBankManager::Remind() {
    const auto bank = Bank();
    if (!bank || !bank->CanPurchase() || !bank->IsReminderDue(GameTime::Now()) || !IsStoreLoaded()) co_return false;
    co_await PiggyBankDialog::Display("pop_up");
    co_return true;
}

void RegisterPiggyBank(Features& features) {
    game::AddPiggyBankCommands(*features.commands);
    features.Manager(ServiceLocator::PiggyBank);
    features.Layout<PiggyBankDialog>("UI/Dialogs/PiggyBankDialog");
    features.Layout<HowToPlayDialog>("UI/Dialogs/PiggyBankTutorialDialog");
    features.Layout<PiggyBankCelebration>("UI/PiggyBankCelebration");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<PiggyBankWidget>(HomeReminder::PiggyBank, "UI/Lobby/PiggyBankHUDButton",
                                   &PiggyBankManager::IsUnlocked);
    home.AddEntry<PiggyBankWidget>(HomeCard::PiggyBank, "UI/Carousel/PiggyBankCarouselItem",
                                   &PiggyBankManager::IsUnlocked);
    HomeCards::Get().SetRank(HomeCard::PiggyBank, [] { return HomeCards::Offer; });
    home.AddPrompt(HomePrompt::PiggyBank, [](HomeArrival) { return PiggyBankManager::Remind(); });
    home.AddDestination(game::KnownETs::FeaturePiggyBank,
                        [](const std::string& source) { WrapErrors(PiggyBankDialog::Display(source)); });
    MatchHooks::FillPiggyBank = []() -> Task<bool> {
        if (!ServiceLocator::PiggyBank) co_return false;
        co_return co_await ServiceLocator::PiggyBank->Fill();
    };
    TurnProgressBars::Add(TurnProgressBars::PiggyBank, &DescribeTurn);
    MatchHooks::CelebratePerfectTurn = &PiggyBankCelebration::Play;
    game::FindPlayerFilledContents = [](const game::LivePlayer& player, int productEtid,
                                        game::Time now) -> std::optional<game::Grant> {
        const auto bank = game::GetPiggyBank(player, now);
        if (!bank || bank->Content->iap_etid() != productEtid) return {};
        return bank->PurchasedGrant();
    };
}

} // namespace client
