#include "lobby/promotions/XPromoDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/net/ImageCache.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "lobby/promotions/XPromoCommands.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Rewards.h"
#include "ui/loading/LoadingCover.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using namespace std::chrono_literals;
using platform::DetachedTask, platform::Task;

namespace {

struct XPromoDialogParams : AnswerDialogParams<bool> {
    XPromo promotion;
    std::shared_ptr<const platform::Texture> splash;
};

void ReportPromotion(StatsAction action, const XPromo& promotion) {
    Stats::Count(action, {{StatsProp::id, promotion.Id}, {StatsProp::for_app_id, promotion.ToAppId}});
}

/// Shows the reward with an animation. Waits a second, because the player first has to return from the web page.
DetachedTask<void> BeginFlyup(game::GrantList grants) {
    co_await platform::Wait(1s);
    PlayClip("CashRegister");
    co_await FlyUpText::Play({grants.begin(), grants.end()}, 500ms);
}

} // namespace

DetachedTask<bool> XPromoDialog::Display(XPromo promotion) {
    WrapErrors(Enqueue(game::CreateRecordXPromoImpressionCommand(promotion.Id)));
    ReportPromotion(StatsAction::xpromo_viewed, promotion);
    const auto splash = co_await WithLoadingScreen(ServiceLocator::ImageCache->LoadImage(promotion.SplashImage));
    if (!splash) {
        logger.Error("Failed to load splash image for xpromo, auto closing");
        ReportPromotion(StatsAction::xpromo_dismissed, promotion);
        co_return false;
    }
    auto parameters = std::make_shared<XPromoDialogParams>();
    parameters->AssetName = promotion.DialogAsset;
    parameters->promotion = std::move(promotion);
    parameters->splash = splash;
    co_return co_await ShowForAnswer(std::move(parameters));
}

void XPromoDialog::Describe(platform::Description& d) {
    using Dialog = XPromoDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Image, &Dialog::ButtonText, &Dialog::OnOkClicked>();
    d.Optional<&Dialog::TitleText, &Dialog::HeaderText1, &Dialog::HeaderText2, &Dialog::RewardPrefix,
               &Dialog::RewardSuffix, &Dialog::RewardCTA, &Dialog::InlineRewardAmount, &Dialog::InlineIconContainer,
               &Dialog::RewardSection>();
}

void XPromoDialog::Show() {
    const auto& parameters = ParametersAs<XPromoDialogParams>();
    const XPromo& promotion = parameters.promotion;
    Image->sprite = platform::Sprite(parameters.splash);
    const std::pair<const platform::Ref<platform::Text>&, const std::string&> texts[] = {
        {TitleText, promotion.TitleText},       {HeaderText1, promotion.HeaderText1},
        {HeaderText2, promotion.HeaderText2},   {RewardPrefix, promotion.RewardPrefix},
        {RewardSuffix, promotion.RewardSuffix}, {RewardCTA, promotion.RewardCTA},
        {ButtonText, promotion.ButtonText}};
    for (const auto& [label, text] : texts) {
        SafeSetText(label, EscapeUntrustedText(text));
        SafeSetActive(label, !text.empty());
    }
    SafeSetActive(RewardSection, !promotion.Grants.empty());
    if (promotion.Grants.empty()) return;
    const game::Grant& reward = promotion.Grants[0];
    SafeSetText(InlineRewardAmount, AmountText(reward.grant_amount()));
    SetIcon(InlineIconContainer, reward.grant_subject_id());
}

void XPromoDialog::OnOkClicked() {
    const XPromo& promotion = ParametersAs<XPromoDialogParams>().promotion;
    WrapErrors(Enqueue(game::CreateClaimXPromoRewardCommand(promotion.Id, promotion.Grants)));
    if (!promotion.Grants.empty()) WrapErrors(BeginFlyup(promotion.Grants));
    ReportPromotion(StatsAction::xpromo_clicked, promotion);
    isReported = true;
    platform::Devices::Get().systemServices.OpenUrl(promotion.ActionUrl);
    CloseWith(true);
}

void XPromoDialog::Close() {
    if (!std::exchange(isReported, true))
        ReportPromotion(StatsAction::xpromo_dismissed, ParametersAs<XPromoDialogParams>().promotion);
    AnswerDialog::Close();
}

// --- The promotion of the dice game

namespace {
constexpr const char *acceptedFlag = "varav_xpromo_accepted", *declinedFlag = "varav_xpromo_declined";
constexpr const char* trackingLink = "https://play.tarnwick.example/varav";
constexpr int maxRefusals = 4, minTurns = 31;
} // namespace

bool VaravXpromoDialog::ShouldDisplay() {
    const game::LivePlayer& player = *GameState::Player;
    return Feature::IsUnlocked(KnownETs::FeatureVaravPromo) && game::GetFlag(player, acceptedFlag, 0) < 1 &&
           game::GetFlag(player, declinedFlag, 0) <= maxRefusals &&
           game::GetCounterValue(player, "pr_claim_varav_xpromo") < 1 &&
           game::TotalTurnsAndFTUETurns(player) >= minTurns &&
           GameTime::Now() - game::ToTime(player.record.install_date()) >= 72h;
}

Task<bool> VaravXpromoDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = GetExperimentVariant(ExperimentNames::VaravXpromo) == 1
                                ? "UI/Dialogs/VaravXpromo/VaravXpromoDialog"
                                : "UI/Dialogs/VaravXpromo/VaravXpromoDialogIncentivized";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void VaravXpromoDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&VaravXpromoDialog::OnDownloadClicked>();
    d.Optional<&VaravXpromoDialog::IsIncentivized>();
}

void VaravXpromoDialog::ReportResult(const char* result) const {
    Stats::Count(StatsAction::xpromo_varav_view,
                 {{StatsProp::result, std::string(result)},
                  {StatsProp::reward_type, std::string(IsIncentivized ? "with_reward" : "no_reward")}});
}

void VaravXpromoDialog::OnDownloadClicked() {
    if (std::exchange(isReported, true)) return;
    std::vector<game::PlayerCommand> commands{game::CreateSetFlagCommand(acceptedFlag, 1)};
    if (IsIncentivized) {
        const auto* rewards = FindComponent<game::GrantListComponent>(*GameState::Player, KnownETs::FeatureVaravPromo);
        if (rewards && !rewards->grants().empty())
            commands.push_back(
                game::CreateAddPendingRewardCommand(rewards->grants(), "varav_xpromo", KnownETs::FeatureVaravPromo));
        else
            logger.Error("Failed to process grants - none present");
    }
    WrapErrors(EnqueueTogether(std::move(commands)));
    ReportResult("download");
    platform::Devices::Get().systemServices.OpenUrl(trackingLink);
    CloseWith(true);
}

void VaravXpromoDialog::Close() {
    if (!std::exchange(isReported, true)) {
        WrapErrors(Enqueue(game::CreateIncrementFlagCommand(*GameState::Player, declinedFlag)));
        ReportResult("close");
    }
    AnswerDialog::Close();
}

} // namespace client
