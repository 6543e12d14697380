#include "rewarded/offers/RewardedCashout.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/net/ImageCache.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "platform/core/ReentrancyGuard.h"
#include "rewarded/offers/RewardedOfferCell.h"
#include "rewarded/play/RewardedCommands.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

// --- A payout option

void RewardedAppCashOutProductView::Describe(platform::Description& d) {
    using View = RewardedAppCashOutProductView;
    d.Bind<&View::ProductName, &View::MinUsdLabel, &View::OnProductClicked>();
    d.Optional<&View::ProductIcon, &View::ProductIconSwitch>();
}

void RewardedAppCashOutProductView::Init(Payout newPayout) {
    payout = std::move(newPayout);
    SafeSetText(ProductName, LocaliseOfferName(payout.Name));
    SafeSetText(MinUsdLabel, game::General, "rewarded_payout_min", {{"amount", FormatPennies(payout.MinPennies)}});
    const bool hasOwnPicture = ProductIconSwitch && ServiceLocator::RewardedPlay->Config().UseCustomProductIcons &&
                               ProductIconSwitch->HasState(payout.ProductId);
    if (ProductIconSwitch) ProductIconSwitch->SetState(hasOwnPicture ? payout.ProductId : "loaded");
    if (!hasOwnPicture && !payout.LogoUrl.empty()) WrapErrors(LoadProductIcon());
}

Task<void> RewardedAppCashOutProductView::LoadProductIcon() {
    const auto logo = co_await ServiceLocator::ImageCache->LoadImage(payout.LogoUrl);
    if (logo && ProductIcon) ProductIcon->texture = logo;
    SafeSetActive(ProductIcon, logo != nullptr);
}

void RewardedAppCashOutProductView::OnProductClicked() {
    const RewardedUser* me = ServiceLocator::RewardedPlay->Me();
    if (!me || me->Pennies < std::max(1, payout.MinPennies))
        WrapErrors(AlertDialog::DisplayFailure(
            Loc::alize(game::Embedded, "oops"),
            Loc::alize("rewarded_payout_too_little", {{"amount", FormatPennies(payout.MinPennies)}})));
    else
        WrapErrors(RewardedAppCashoutDialog::Display(payout));
}

// --- The form

Task<bool> RewardedAppCashoutDialog::Display(Payout payout) {
    return ShowForAnswer<bool>("UI/Dialogs/RewardedApp/RewardedAppCashoutDialog", std::move(payout));
}

void RewardedAppCashoutDialog::Describe(platform::Description& d) {
    using Dialog = RewardedAppCashoutDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::ProductName, &Dialog::UsdBalance, &Dialog::ErrorText, &Dialog::NameInput, &Dialog::EmailInput01,
           &Dialog::EmailInput02, &Dialog::OnCashoutClicked>();
}

namespace {
/// Returns the name of the payout option for analytics.
std::string AnalyticsNameOf(const Payout& payout) { return payout.ProductId.empty() ? "multi-product" : payout.Name; }
} // namespace

void RewardedAppCashoutDialog::Show() {
    const RewardedUser* me = ServiceLocator::RewardedPlay->Me();
    if (!me) return Close();
    SafeSetText(ProductName, LocaliseOfferName(GetSubject<Payout>().Name));
    SafeSetText(UsdBalance, FormatPennies(me->Pennies));
    SafeSetText(ErrorText, "");
    EmailInput01->SetText(GameState::Player->record.rewarded_app_email());
    NameInput->SetText(GameState::Player->record.rewarded_app_name());
    Stats::Count(StatsAction::cashout_request, {{StatsProp::type, AnalyticsNameOf(GetSubject<Payout>())}});
}

std::string RewardedAppCashoutDialog::FindFormError(const std::string& name, const std::string& email) const {
    if (name.empty()) return "rewarded_form_name";
    if (email != Trim(EmailInput02->GetText())) return "rewarded_form_email_differs";
    if (email.empty()) return "rewarded_form_email_missing";
    return IsValidEmail(email) ? "" : "rewarded_form_email_invalid";
}

void RewardedAppCashoutDialog::OnCashoutClicked() {
    if (isBusy) return;
    const std::string name(Trim(NameInput->GetText())), email(Trim(EmailInput01->GetText()));
    const std::string formError = FindFormError(name, email);
    SafeSetText(ErrorText, formError.empty() ? "" : Loc::alize(formError));
    if (!formError.empty()) return;
    const game::Player& player = GameState::Player->record;
    if (name != player.rewarded_app_name() || email != player.rewarded_app_email())
        WrapErrors(Enqueue(game::CreateRewardedAppDetailsCommand(email, name)));
    WrapErrors(Withdraw(email, name));
}

platform::DetachedTask<void> RewardedAppCashoutDialog::Withdraw(std::string email, std::string fullName) {
    const ReentrancyGuard guard(isBusy);
    const Payout payout = GetSubject<Payout>();
    const auto manager = ServiceLocator::RewardedPlay;
    const int pennies = manager->Me() ? manager->Me()->Pennies : 0;
    const std::string type = AnalyticsNameOf(payout);
    std::optional<RewardedPlayManager::Withdrawal> withdrawal;
    {
        const LoadingCover cover(Loc::alize("refreshing_title"), Loc::alize("refreshing_body"));
        withdrawal =
            co_await manager->Withdraw(std::move(email), std::move(fullName), payout.CampaignId, payout.ProductId);
        // The service may have accepted the payout although its answer was lost. Requests the balance to find out.
        if (!withdrawal) co_await manager->RefreshData();
    }
    StatsProps properties{
        {StatsProp::type, type}, {StatsProp::usd_pennies, pennies}, {StatsProp::success, withdrawal.has_value()}};
    if (withdrawal) {
        properties[StatsProp::order_id] = withdrawal->OrderId;
        Stats::Count(StatsAction::gp_cashout_select, properties);
        properties.erase(StatsProp::success);
        Stats::Count(StatsAction::cashout_completed, properties);
        co_await RewardedAppCashoutSuccessDialog::Display(pennies, withdrawal->RequiresApproval);
    } else {
        Stats::Count(StatsAction::gp_cashout_select, properties);
        Stats::Count(StatsAction::cashout_failed, {{StatsProp::type, type}});
        co_await AlertDialog::DisplayFailure(Loc::alize("rewarded_payout_error"), Loc::alize("rewarded_payout_failed"),
                                             {}, true);
    }
    answer = withdrawal.has_value();
    if (node) AnswerDialog::Close();
}

void RewardedAppCashoutDialog::Close() {
    if (!isBusy) AnswerDialog::Close(); // must not close while the payout is being ordered
}

// --- The confirmation

namespace {
struct CashoutSuccessParams : AnswerDialogParams<bool> {
    int pennies = 0;
    bool requiresApproval = false;
};
} // namespace

Task<bool> RewardedAppCashoutSuccessDialog::Display(int pennies, bool requiresApproval) {
    auto parameters = std::make_shared<CashoutSuccessParams>();
    parameters->AssetName = "UI/Dialogs/RewardedApp/RewardedAppCashoutSuccessDialog";
    parameters->IsSystemDialog = true; // a system dialog, so that it opens above the form
    parameters->pennies = pennies;
    parameters->requiresApproval = requiresApproval;
    return ShowForAnswer(std::move(parameters));
}

void RewardedAppCashoutSuccessDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&RewardedAppCashoutSuccessDialog::UsdText, &RewardedAppCashoutSuccessDialog::RequiresApproval>();
}

void RewardedAppCashoutSuccessDialog::Show() {
    const auto& parameters = ParametersAs<CashoutSuccessParams>();
    SafeSetText(UsdText, FormatPennies(parameters.pennies));
    SafeSetActive(RequiresApproval, parameters.requiresApproval);
}

} // namespace client
