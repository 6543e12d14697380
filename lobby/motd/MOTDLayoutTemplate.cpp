#include "lobby/motd/MOTDLayoutTemplate.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/net/ImageCache.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "lobby/motd/MOTDManager.h"
#include "lobby/motd/MOTDStats.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "state/ISimulationManager.h"
#include "ui/Icons.h"
#include "ui/SafeSetExtensions.h"
#include "ui/SupportEmail.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

void MOTDLayoutTemplate::Describe(platform::Description& d) {
    using T = MOTDLayoutTemplate;
    d.Bind<&T::ForTemplate, &T::ActionButton, &T::ActionLabel, &T::OnActionButtonClicked>();
    d.Optional<&T::RewardCheckMark, &T::RewardsSection, &T::ResourceGrantContainer, &T::IconContainer,
               &T::ExpiringResourceGrantContainer, &T::ExpiringIconContainer, &T::LoadingState, &T::TimerContainer,
               &T::CurrencyRewardLabel, &T::CurrencyAmount, &T::ExpiringCurrencyAmount, &T::ExpiringTimeAmountText,
               &T::BodyText, &T::TimerLabel, &T::bodyTexts, &T::Image>();
}

void MOTDLayoutTemplate::Layout(const MOTD& motd) {
    shown = motd;
    if (!motd.HasBeenSeen()) WrapErrors(Enqueue(game::CreateMarkMOTDSeenCommand(motd.Id)));
    SafeSetActive(ActionButton, motd.ActionType != MOTDActionType::None);
    if (!motd.ActionText.empty()) SafeSetText(ActionLabel, motd.ActionText);
    if (motd.RewardOnOpen) PayRewards();
    ShowBody();
    ShowRewards();
    WrapErrors(ShowImage());
    RenderTimer();
    RenderClaimed();
}

void MOTDLayoutTemplate::PayRewards() {
    if (!shown->Grants.empty() && !shown->WasRewarded())
        WrapErrors(Enqueue(game::CreateMarkMOTDRewardedCommand(shown->Id, shown->Grants)));
}

void MOTDLayoutTemplate::ShowBody() {
    SafeSetText(BodyText, shown->Body);
    std::string_view rest = shown->Body;
    for (const auto& label : bodyTexts) {
        constexpr std::string_view lineBreak = "<br>";
        const auto end = std::min(rest.find(lineBreak), rest.size());
        label->SetText(std::string(rest.substr(0, end)));
        rest.remove_prefix(std::min(end + lineBreak.size(), rest.size()));
    }
}

void MOTDLayoutTemplate::ShowRewards() {
    const bool isShown = !shown->Grants.empty() && shown->ShowRewardsSection;
    SafeSetActive(RewardsSection, isShown);
    if (!isShown) return;
    SafeSetText(CurrencyRewardLabel, shown->RewardsLabel);
    const game::Grant& grant = shown->Grants.front();
    const bool isExpiring = grant.grant_type() == game::ExpiringResourceGrant;
    SafeSetActive(ResourceGrantContainer, !isExpiring);
    SafeSetActive(ExpiringResourceGrantContainer, isExpiring);
    SafeSetText(isExpiring ? ExpiringCurrencyAmount : CurrencyAmount, FormatNumber(grant.grant_amount()));
    SafeSetText(ExpiringTimeAmountText, game::General, "timer_unit_minutes_short",
                {{"numMinutes", FormatNumber(grant.expiring_seconds() / 60)}});
    if (const auto& icon = isExpiring ? ExpiringIconContainer : IconContainer) SetIcon(icon, grant.grant_subject_id());
}

platform::Task<void> MOTDLayoutTemplate::ShowImage() {
    if (!Image) co_return;
    Image->node->SetActive(false);
    if (shown->ImageUrl.empty()) {
        SafeSetActive(LoadingState, false);
        co_return;
    }
    SafeSetActive(LoadingState, true);
    const auto texture = co_await ServiceLocator::ImageCache->LoadImage(shown->ImageUrl);
    if (!texture) {
        logger.Error("Failed to fetch texture from {}", shown->ImageUrl);
        co_return; // the placeholder stays
    }
    SafeSetActive(LoadingState, false);
    Image->sprite = platform::Sprite(texture);
    Image->node->SetActive(true);
}

void MOTDLayoutTemplate::RenderTimer() {
    if (!TimerContainer) return;
    const bool isRunning = shown->ExpiresDate && *shown->ExpiresDate > GameTime::Now();
    TimerContainer->SetActive(isRunning);
    if (isRunning) SafeSetText(TimerLabel, FormatTimeLeft(*shown->ExpiresDate - GameTime::Now(), 2));
}

void MOTDLayoutTemplate::RenderClaimed() {
    if (!RewardCheckMark) return;
    const bool isClaimed = shown->WasRewarded();
    RewardCheckMark->SetActive(isClaimed);
    if (shown->ActionType == MOTDActionType::Claim) SafeSetActive(ActionButton, !isClaimed);
}

void MOTDLayoutTemplate::OnFrame() {
    if (!shown) return;
    RenderClaimed();
    const auto now = platform::MainLoop::Get().RealTime();
    if (now - lastTickTime <= platform::Seconds(.5)) return;
    lastTickTime = now;
    RenderTimer();
}

void MOTDLayoutTemplate::OnActionButtonClicked() {
    const MOTD motd = *shown; // a copy, because the page may be destroyed meanwhile
    if (!motd.RewardOnOpen && !motd.Grants.empty() && !motd.WasRewarded()) {
        PayRewards();
        if (motd.ActionType == MOTDActionType::Claim) {
            PlayClip("CashRegister");
            WrapErrors(FlyUpText::Play(motd.Grants, std::chrono::milliseconds(500)));
        }
    }
    Stats::Count(StatsAction::motd_click, DescribeForStats(motd));
    switch (motd.ActionType) {
    case MOTDActionType::Support:
        WrapErrors(SupportEmail::Prompt(fmt::format("{} Feedback", GameConstants::AppDisplayName)));
        break;
    case MOTDActionType::URL: platform::Devices::Get().systemServices.OpenUrl(motd.ActionUrl); break;
    default:
        if (OnInGameAction) OnInGameAction(motd);
    }
}

} // namespace client
