#include "rewarded/offers/RewardedCelebrations.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "platform/motion/Move.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ease;
using platform::Task;

// --- The dialog for a completed offer

Task<bool> RewardedAppOfferCelebrateDialog::Display(RewardedOffer offer) {
    return ShowForAnswer<bool>("UI/Dialogs/RewardedApp/RewardedAppOfferCelebrateDialog", std::move(offer));
}

void RewardedAppOfferCelebrateDialog::Describe(platform::Description& d) {
    using Dialog = RewardedAppOfferCelebrateDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::OfferTitle, &Dialog::OfferValueUsd, &Dialog::NextOffers, &Dialog::OtherOfferObjects>();
}

void RewardedAppOfferCelebrateDialog::Show() {
    const auto& manager = *ServiceLocator::RewardedPlay;
    const auto& completedOffer = GetSubject<RewardedOffer>();
    const int pennies = manager.PenniesFor(completedOffer);
    Stats::Count(StatsAction::gp_claim_milestone,
                 {{StatsProp::usd_pennies, pennies}, {StatsProp::level, completedOffer.Description}});
    SafeSetText(OfferTitle, LocaliseOfferName(completedOffer.Description));
    SafeSetText(OfferValueUsd, FormatPennies(pennies));

    std::vector<RewardedOffer> remainingOffers = manager.VisibleOffers();
    std::erase_if(remainingOffers, [&](const RewardedOffer& offer) {
        return offer.AppId != completedOffer.AppId ||
               (manager.Me() && manager.Me()->HasCompleted(offer.AppId, offer.Id));
    });
    remainingOffers.resize(std::min(remainingOffers.size(), NextOffers.size()));
    SafeSetActive(OtherOfferObjects, !remainingOffers.empty());
    for (std::size_t i = 0; i < NextOffers.size(); ++i) {
        SafeSetActive(NextOffers[i], i < remainingOffers.size());
        if (i < remainingOffers.size()) NextOffers[i]->Show(remainingOffers[i], i + 1 == remainingOffers.size());
    }
}

// --- The tutorial

bool RewardedAppTutorialDialog::ShouldDisplay() {
    const auto& manager = ServiceLocator::RewardedPlay;
    return manager && manager->Me() && Feature::IsUnlocked(game::KnownETs::FeatureRewardedApp) &&
           !game::CheckFlag(*GameState::Player, "rewarded_app_tutorial_seen");
}

Task<bool> RewardedAppTutorialDialog::Display() {
    const bool answer = co_await ShowForAnswer<bool>("UI/Dialogs/RewardedApp/RewardedAppTutorialDialog");
    WrapErrors(Enqueue(game::CreateSetFlagCommand("rewarded_app_tutorial_seen", 1)));
    co_return answer;
}

void RewardedAppTutorialDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&RewardedAppTutorialDialog::UsdValue>();
}

void RewardedAppTutorialDialog::Show() {
    Stats::Count(StatsAction::gp_intro_dialog);
    const auto& manager = *ServiceLocator::RewardedPlay;
    // Players in this experiment are paid for their ad revenue instead of completed offers, so their offers are not
    // added up.
    if (manager.Me()->GetExperimentVariant(RewardedExperiments::LtvPayouts)) return SafeSetText(UsdValue, "$50");
    std::int64_t coins = 0;
    for (const RewardedOffer& offer : manager.VisibleOffers())
        if (!manager.Me()->HasCompleted(offer.AppId, offer.Id)) coins += offer.Coins;
    SafeSetText(UsdValue, FormatPennies(manager.Config().PenniesFor(coins)));
}

// --- The notification of progress in the bar

Task<bool>
RewardedProgressiveLtvNotificationDialog::Display(game::RewardedProgressiveLtvIncrementedModelEvent progress) {
    using Params = SubjectDialogParams<bool, game::RewardedProgressiveLtvIncrementedModelEvent>;
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Dialogs/Rewarded/RewardedProgressiveLtvNotificationDialog";
    parameters->IsSystemDialog = true;
    parameters->subject = std::move(progress);
    return ShowForAnswer(std::move(parameters));
}

void RewardedProgressiveLtvNotificationDialog::Describe(platform::Description& d) {
    using Dialog = RewardedProgressiveLtvNotificationDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::notifContainer, &Dialog::finalRewardText, &Dialog::progressFill>();
    d.Optional<&Dialog::notifOffsetY>();
}

void RewardedProgressiveLtvNotificationDialog::Show() {
    answer = true;
    WrapErrors(DisplayNotif());
}

Task<void> RewardedProgressiveLtvNotificationDialog::DisplayNotif() {
    const auto& progress = GetSubject<game::RewardedProgressiveLtvIncrementedModelEvent>();
    SafeSetText(finalRewardText, FormatPennies(progress.reward_usd_pennies()));
    progressFill->fillAmount = progress.progress_fill_before();
    platform::Node& notice = *notifContainer->node;
    const float start = notice.AnchoredPosition().y;
    notifContainer->opacity = 0;
    FadeTo(*notifContainer, 1, {notifAnimDuration, Ease::OutCubic});
    co_await MoveYTo(notice, start + notifOffsetY, {notifAnimDuration, Ease::OutCubic});
    FillTo(*progressFill, progress.progress_fill_now(), {notifStayDuration / 2, Ease::InSine});
    co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(notifStayDuration));
    FadeTo(*notifContainer, 0, {notifAnimDuration, Ease::OutCubic});
    co_await MoveYTo(notice, start, {notifAnimDuration, Ease::OutCubic});
    Close();
}

// --- The dialog for a full bar

namespace {
struct BarRewardParams : AnswerDialogParams<bool> {
    int pennies = 0, nextPennies = 0;
};
} // namespace

Task<bool> RewardedProgressiveLtvRewardDialog::Display(int pennies, int nextPennies) {
    auto parameters = std::make_shared<BarRewardParams>();
    parameters->AssetName = "UI/Dialogs/Rewarded/RewardedProgressiveLtvRewardDialog";
    parameters->IsSystemDialog = true;
    parameters->pennies = pennies;
    parameters->nextPennies = nextPennies;
    return ShowForAnswer(std::move(parameters));
}

void RewardedProgressiveLtvRewardDialog::Describe(platform::Description& d) {
    using Dialog = RewardedProgressiveLtvRewardDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::WalletWidget, &Dialog::CurrentRewardText, &Dialog::NextRewardText, &Dialog::RewardState,
           &Dialog::OnClaimClicked>();
}

void RewardedProgressiveLtvRewardDialog::Show() {
    answer = true;
    const auto& parameters = ParametersAs<BarRewardParams>();
    RewardState->SetState("current");
    SafeSetText(CurrentRewardText, FormatPennies(parameters.pennies));
    SafeSetText(NextRewardText, FormatPennies(parameters.nextPennies));
    const RewardedUser* me = ServiceLocator::RewardedPlay ? ServiceLocator::RewardedPlay->Me() : nullptr;
    // Starts with the balance before the payment.
    WalletWidget->SetValueManual((me ? me->Pennies : 0) - parameters.pennies);
}

void RewardedProgressiveLtvRewardDialog::OnClaimClicked() {
    RewardState->SetState("next");
    WalletWidget->TweenToCurrentValue(platform::Seconds(.5));
}

} // namespace client
