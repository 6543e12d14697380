#include "economy/wheel/PrizeWheelDialog.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/PuzzleDates.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using namespace game::KnownETs;
using platform::DetachedTask, platform::Task;

namespace {

constexpr const char *Source = "prize_wheel", *DailyTimer = "FreePrizeWheelDialogTimer",
                     *JackpotFlag = "inf_prize_jackpot", *ShownCounter = "PrizeWheelShown";
constexpr int JackpotsEnded = 500;

struct Params : AnswerDialogParams<bool> {
    int PrizeWheelEtid = 0;
    WheelOffer Offer;
    bool shouldShowAbandonWarning = false;
};

int Variant(ExperimentName experiment) { return GetExperimentVariant(experiment); }

/// Returns when the next free spin is available; none if one is available now. Ignores a time more than two days ahead,
/// which was stored while the clock was wrong.
std::optional<platform::Time> NextDailySpin() {
    const auto next = game::TryGetTimerDateTime(*GameState::Player, DailyTimer);
    const auto now = GameTime::Now();
    return next && *next > now && *next < now + 48h ? next : std::nullopt;
}

int ProductOf(bool isHighCpm) { return isHighCpm ? IapPrizeWheelHighCpm : IapPrizeWheelNonHighCpm; }

/// Converts a date from the content to a time. Returns none if the date does not exist, such as 29 February in most
/// years.
std::optional<platform::Time> FindStart(const game::Date& date) {
    if (!(std::chrono::year(date.year()) / date.month() / date.day()).ok()) return {};
    const auto start = game::ToDateTime(date);
    return date.type() == game::DateType_Local ? platform::FromLocalTime(start) : start;
}

} // namespace

void PrizeWheelDialog::Describe(platform::Description& d) {
    using Dialog = PrizeWheelDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::prizeWheel, &Dialog::spinStateSwitch, &Dialog::iapPriceLabel, &Dialog::timerLabel,
           &Dialog::spinsLeftLabel, &Dialog::prizeLabel, &Dialog::prizeIcon, &Dialog::closeButton, &Dialog::rvButtons,
           &Dialog::coinButtons, &Dialog::againFree, &Dialog::againPaid, &Dialog::prices, &Dialog::OnSpinClicked,
           &Dialog::OnRvSpinClicked, &Dialog::OnCoinSpinClicked, &Dialog::OnRvClaimClicked, &Dialog::OnCoinClaimClicked,
           &Dialog::OnBuyClicked>();
    d.Optional<&Dialog::collectingLabel>();
}

// --- Choosing the wheel

std::string PrizeWheelDialog::GetAssetName(platform::Time now) {
    const auto* seasons = ET::Find<game::SeasonalPrizeWheelComponent>(FeatureSeasonalPrizeWheel);
    if (seasons && Feature::IsUnlocked(FeatureSeasonalPrizeWheel))
        for (const auto& skin : seasons->skins())
            for (const int offset : {-1, 0, 1}) {
                if (offset != 0 && !skin.repeat_yearly()) continue;
                game::Date start = skin.start_date();
                if (skin.repeat_yearly()) start.set_year(game::FromDateTime(now, game::DateType_Utc).year() + offset);
                const auto begins = FindStart(start);
                if (begins && *begins < now && now < *begins + std::chrono::seconds(skin.duration_seconds()))
                    return skin.prefab().path();
            }
    return "UI/Dialogs/PrizeWheelDialog";
}

Task<bool> PrizeWheelDialog::Display(int wheelEtid, WheelOffer offer, bool shouldShowAbandonWarning) {
    return DisplayAs(GetAssetName(GameTime::Now()), wheelEtid, std::move(offer), shouldShowAbandonWarning);
}

Task<bool> PrizeWheelDialog::DisplayAs(std::string layout, int wheelEtid, WheelOffer offer,
                                       bool shouldShowAbandonWarning) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = std::move(layout);
    parameters->IsSystemDialog = true;
    parameters->PrizeWheelEtid = wheelEtid;
    parameters->Offer = std::move(offer);
    parameters->shouldShowAbandonWarning = shouldShowAbandonWarning;
    return ShowForAnswer(std::move(parameters));
}

Task<bool> PrizeWheelDialog::DisplayOwned() {
    bool hasShownWheel = false;
    while (const int wheel = FindOwnedSpin()) {
        co_await Display(wheel, OwnedWheel{});
        hasShownWheel = true;
        // If spins are left, the player has closed the wheel. The spins are kept for later.
        if (CountOwnedSpins(wheel) > 0) break;
    }
    co_return hasShownWheel;
}

bool PrizeWheelDialog::IsDailySpinReady() { return !NextDailySpin(); }

Task<bool> PrizeWheelDialog::DisplayForHighCpm() {
    co_await Enqueue(game::CreateIncrementCounterCommand(*GameState::Player, ShownCounter));
    const game::LivePlayer& player = *GameState::Player;
    const int saleVariant = Variant(ExperimentNames::IapPrizeWheel);
    if (saleVariant == 1 && IsDailySpinReady()) co_await Display(PrizeWheelFree, DailyWheel{});
    if (saleVariant == 2 && game::GetCounterValue(player, ShownCounter) % 3 == 0) {
        const bool isPayer = game::IsPayer(player);
        co_return co_await Display(isPayer ? PrizeWheelIapPayer : PrizeWheelIapNonPayer,
                                   OwnedWheel{isPayer ? IapPrizeWheelPayer : IapPrizeWheelNonPayer});
    }
    const bool isNonWatcher = Variant(ExperimentNames::HighCpmNonWatchers) >= 1 &&
                              player.record.turns_completed() >= 50 && player.record.player_history().rvs_seen() < 2;
    const bool isHighCpm = isNonWatcher || game::FeatureHooks::IsHighCpmVideoAvailable();
    const bool isInfinite = isHighCpm ? Variant(ExperimentNames::HighCpmInfiniteRoulette) >= 1
                                      : Variant(ExperimentNames::NonHighCpmRoulette) == 2 && saleVariant == 0;
    const int wheel = isHighCpm ? FeaturePrizeWheel : PrizeWheelNonHighCpm;
    WheelOffer offer = VideoWheel{};
    if (isInfinite)
        offer = InfiniteWheel{};
    else if (saleVariant == 1)
        offer = OwnedWheel{ProductOf(isHighCpm)};
    co_return co_await Display(wheel, std::move(offer), isHighCpm);
}

// --- The dialog

int PrizeWheelDialog::WheelEtid() const { return ParametersAs<Params>().PrizeWheelEtid; }
template <class Kind> const Kind* PrizeWheelDialog::OfferAs() const {
    return std::get_if<Kind>(&ParametersAs<Params>().Offer);
}

void PrizeWheelDialog::Show() {
    for (const auto& price : prices) price->SetCurrency(Coins, WheelPrice);
    const auto* owned = OfferAs<OwnedWheel>();
    if (!prizeWheel->Setup(WheelEtid(), owned && owned->ProductEtid)) return AnswerDialog::Close();
    if (const auto* infinite = OfferAs<InfiniteWheel>(); infinite && infinite->FreeSpins)
        Stats::Count(StatsAction::infinite_roulette_view_ui, {{StatsProp::trigger, infinite->Source}});
    Setup();
    if (owned && CountOwnedSpins(WheelEtid()) > 0) WrapErrors(AutoSpin());
}

std::optional<game::Grant> PrizeWheelDialog::StoredPrize() const {
    return OfferAs<InfiniteWheel>() ? FindStoredPrize(WheelEtid()) : std::nullopt;
}

bool PrizeWheelDialog::HasFreeSpin() const {
    const auto& infinite = *OfferAs<InfiniteWheel>();
    return spinsThisVisit == 0 && (!infinite.FreeSpins || infinite.FreeSpins() > 0);
}

bool PrizeWheelDialog::CanSpin(WheelPayment payment) const {
    const bool isFree = payment == WheelPayment::Free;
    return StoredPrize() ? isFree == HasFreeSpin() : CurrentState() == (isFree ? "free" : "spin");
}

std::string PrizeWheelDialog::CurrentState() const {
    if (StoredPrize()) return "claim";
    if (OfferAs<VideoWheel>()) return "spin";
    if (OfferAs<DailyWheel>()) return NextDailySpin() ? "cooldown" : "free";
    if (const auto* owned = OfferAs<OwnedWheel>())
        return CountOwnedSpins(WheelEtid()) > 0 ? "free" : owned->ProductEtid ? "spin_iap" : "spinning";
    return HasFreeSpin() ? "free" : "spinning";
}

void PrizeWheelDialog::Setup() {
    const bool hasVideo = HasAdForWheel();
    SafeSetActive(rvButtons, hasVideo);
    SafeSetActive(coinButtons, !hasVideo);
    const std::string state = CurrentState();
    spinStateSwitch->SetState(state);
    const auto* infinite = OfferAs<InfiniteWheel>();
    if (infinite && !infinite->FreeSpins) HideCloseButtonBriefly();
    const int spinsLeft = OfferAs<OwnedWheel>()             ? CountOwnedSpins(WheelEtid())
                          : infinite && infinite->FreeSpins ? infinite->FreeSpins()
                                                            : 0;
    SafeSetActive(spinsLeftLabel, spinsLeft > 1);
    SafeSetText(spinsLeftLabel, game::Shop, "prize_wheel_spins_left", {{"spins", std::to_string(spinsLeft)}});
    SafeSetActive(collectingLabel, infinite); // shows the price of collecting a prize
    if (infinite)
        SafeSetText(collectingLabel, game::Shop, hasVideo ? "prize_wheel_takes_video" : "prize_wheel_takes_coins",
                    {{"coins", std::to_string(WheelPrice)}});
    if (const auto* owned = OfferAs<OwnedWheel>(); owned && owned->ProductEtid) iapPriceLabel->Show(owned->ProductEtid);
    if (state == "cooldown")
        timerLabel->Show({.End = *NextDailySpin(),
                          .TextKey = "shop_prize_wheel_next_in",
                          .Format = &TimeLeftLabel::TwoParts,
                          .OnEnd = [this] { Setup(); }});
    const auto storedPrize = StoredPrize();
    prizeWheel->SetArrowOnGrant(storedPrize);
    if (storedPrize) ShowStoredPrize(*storedPrize);
}

void PrizeWheelDialog::ShowStoredPrize(const game::Grant& prize) {
    againFree->SetActive(HasFreeSpin());
    againPaid->SetActive(!HasFreeSpin());
    const auto look = LookOf(prize);
    prizeLabel->SetText(look ? look->Text : "");
    if (look) look->ShowIcon(prizeIcon);
}

void PrizeWheelDialog::HideCloseButtonBriefly() {
    closeButton->SetActive(false);
    closeButtonTimer.Stop();
    closeButtonTimer =
        platform::CallAfter(platform::Seconds(3), [button = closeButton] { SafeSetActive(button, true); });
}

std::optional<game::WheelPrize> PrizeWheelDialog::NextJackpot() const {
    const int wonJackpots = game::GetFlag(*GameState::Player, JackpotFlag, 0);
    const auto* infinite = OfferAs<InfiniteWheel>();
    if (!infinite || !infinite->FavoursNewPlayers || Variant(ExperimentNames::FtueDetails) < 1 ||
        wonJackpots >= JackpotsEnded)
        return {};
    std::vector<int> coins;
    const auto& wheel = *ET::Find<game::PrizeWheelComponent>(WheelEtid());
    for (const auto& item : game::GetPrizeWheelItems(wheel, *GameState::Player, GameTime::Now(),
                                                     game::GetPrizeWheelMultiplier(*GameState::Player))
                                .Items)
        if (item.grant().grant_subject_id() == Coins) coins.push_back(item.grant().grant_amount());
    if (coins.empty()) return {};
    std::ranges::sort(coins, std::greater());
    return game::WheelPrize{Coins, coins[std::size_t(wonJackpots) % coins.size()]};
}

DetachedTask<std::optional<WheelSpin>> PrizeWheelDialog::Spin(WheelPayment payment) {
    if (OfferAs<InfiniteWheel>()) return SpinInfinite(payment);
    std::vector<game::PlayerCommand> extraCommands;
    if (const auto* video = OfferAs<VideoWheel>()) extraCommands = video->ExtraCommands;
    if (OfferAs<OwnedWheel>()) extraCommands.push_back(CreateUseOwnedSpinCommand(WheelEtid()));
    if (OfferAs<DailyWheel>())
        extraCommands.push_back(game::CreateSetTimerCommand(DailyTimer, game::NextLocalMidnight(GameTime::Now())));
    return SpinWheel(WheelEtid(), payment, Source, std::move(extraCommands));
}

DetachedTask<std::optional<WheelSpin>> PrizeWheelDialog::SpinInfinite(WheelPayment payment) {
    const InfiniteWheel wheel = *OfferAs<InfiniteWheel>();
    const bool isFree = payment == WheelPayment::Free;
    if (wheel.FreeSpins && isFree)
        Stats::Count(StatsAction::infinite_roulette_spin, {{StatsProp::trigger, wheel.Source}});
    else if (wheel.FreeSpins)
        Stats::Count(
            StatsAction::infinite_roulette_respin,
            {{StatsProp::trigger, wheel.Source}, {StatsProp::reward, prizeWheel->GetItemIdWithGrant(StoredPrize())}});
    game::WheelPrize forced;
    if (wheel.ForcedPrize)
        forced = wheel.ForcedPrize(isFree);
    else if (spinsThisVisit % 10 == 9)
        forced = {ResourceGems, 50};
    std::vector<game::PlayerCommand> extraCommands;
    if (const auto jackpot = NextJackpot()) {
        forced = *jackpot;
        extraCommands.push_back(
            game::CreateSetFlagCommand(JackpotFlag, game::GetFlag(*GameState::Player, JackpotFlag, 0) + 1));
    }
    if (isFree && wheel.UseFreeSpin) std::ranges::move(wheel.UseFreeSpin(), std::back_inserter(extraCommands));
    co_return co_await SpinForStoredPrize(WheelEtid(), payment, wheel.Source, forced, std::move(extraCommands));
}

Task<void> PrizeWheelDialog::BeginSpin(WheelPayment payment) {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !CanSpin(payment)) co_return;
    const auto spin = co_await Spin(payment);
    if (!spin) {
        Setup();
        co_return;
    }
    ++spinsThisVisit;
    answer |= payment != WheelPayment::Free;
    spinStateSwitch->SetState("spinning");
    co_await prizeWheel->SpinToPrize(*spin);
    if (!OfferAs<InfiniteWheel>()) co_await ShowPrize(PrizeOf(*spin));
    if (OfferAs<VideoWheel>() || (OfferAs<OwnedWheel>() && CurrentState() == "spinning"))
        CloseAndReport();
    else
        Setup();
}

Task<void> PrizeWheelDialog::ShowPrize(game::Grant prize) {
    if (OfferAs<DailyWheel>()) {
        co_await SingleRewardCelebrationDialog::Display(std::move(prize), {}, true);
        co_return;
    }
    co_await platform::Wait(500ms);
    co_await ChestOpenedDialog::DisplayAsOverlay({std::move(prize)}, true);
}

Task<void> PrizeWheelDialog::AutoSpin() {
    co_await platform::Wait(1000ms);
    co_await BeginSpin(WheelPayment::Free);
}

Task<void> PrizeWheelDialog::BeginClaim(WheelPayment payment) {
    const ReentrancyGuard guard(isBusy);
    const auto* infinite = OfferAs<InfiniteWheel>();
    if (!guard || !infinite) co_return;
    std::vector<game::PlayerCommand> extraCommands;
    if (infinite->FavoursNewPlayers) extraCommands.push_back(game::CreateSetFlagCommand(JackpotFlag, JackpotsEnded));
    const auto prize =
        co_await CollectStoredPrize(WheelEtid(), payment, infinite->Source, infinite->Reason, std::move(extraCommands));
    if (!prize) co_return;
    answer = true;
    co_await SingleRewardCelebrationDialog::Display(*prize, {}, true);
    if (infinite->FreeSpins)
        Stats::Count(
            StatsAction::infinite_roulette_collect,
            {{StatsProp::source, infinite->Source}, {StatsProp::reward, prizeWheel->GetItemIdWithGrant(prize)}});
    CloseAndReport();
}

Task<void> PrizeWheelDialog::BeginPurchase() {
    {
        const ReentrancyGuard guard(isBusy);
        const auto* owned = OfferAs<OwnedWheel>();
        if (!guard || !owned || !co_await PurchaseProduct(owned->ProductEtid, Source)) co_return;
        answer = true;
    }
    co_await BeginSpin(WheelPayment::Free);
}

void PrizeWheelDialog::OnEscapePressed() {
    const auto* owned = OfferAs<OwnedWheel>();
    // If the wheel sells no spins, the player has to use an owned spin before closing it.
    if (!owned || owned->ProductEtid || spinsThisVisit > 0) Close();
}

void PrizeWheelDialog::Close() {
    if (prizeWheel->IsSpinning() || isBusy) return;
    WrapErrors(ConfirmAndClose());
}

void PrizeWheelDialog::CloseAndReport() {
    if (ParametersAs<Params>().shouldShowAbandonWarning)
        Stats::Count(StatsAction::view_high_cpm_rv, {{StatsProp::type, "roulette"},
                                                     {StatsProp::accepted, answer},
                                                     {StatsProp::could_show_reminder, true},
                                                     {StatsProp::saw_reminder, sawReminder}});
    AnswerDialog::Close();
}

Task<void> PrizeWheelDialog::ConfirmAndClose() {
    const bool hasWarning = ParametersAs<Params>().shouldShowAbandonWarning;
    if (hasWarning && !answer) {
        const ReentrancyGuard guard(isBusy);
        sawReminder = true;
        const auto text = [](const char* key) { return Loc::alize(game::General, key); };
        if (!co_await ConfirmDialog::Display(ConfirmDisposition::Warning, text("prize_wheel_abandon_header"),
                                             text("prize_wheel_abandon_body"), text("prize_wheel_abandon_close"),
                                             text("prize_wheel_abandon_cancel"), true))
            co_return;
    }
    CloseAndReport();
}

} // namespace client
