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
    message = motd;
    if (!motd.HasBeenSeen()) WrapErrors(Enqueue(game::CreateMarkMOTDSeenCommand(motd.Id)));
    SafeSetActive(ActionButton, motd.ActionType != MOTDActionType::None);
    if (!motd.ActionText.empty()) SafeSetText(ActionLabel, motd.ActionText);
    if (motd.RewardOnOpen) GrantRewards();
    ShowBody();
    ShowRewards();
    WrapErrors(ShowImage());
    RenderTimer();
    RenderClaimed();
}

void MOTDLayoutTemplate::GrantRewards() {
    if (!message->Grants.empty() && !message->WasRewarded())
        WrapErrors(Enqueue(game::CreateMarkMOTDRewardedCommand(message->Id, message->Grants)));
}

void MOTDLayoutTemplate::ShowBody() {
    SafeSetText(BodyText, message->Body);
    std::string_view remainingText = message->Body;
    for (const auto& label : bodyTexts) {
        constexpr std::string_view lineBreak = "<br>";
        const auto end = std::min(remainingText.find(lineBreak), remainingText.size());
        label->SetText(std::string(remainingText.substr(0, end)));
        remainingText.remove_prefix(std::min(end + lineBreak.size(), remainingText.size()));
    }
}

void MOTDLayoutTemplate::ShowRewards() {
    const bool isShown = !message->Grants.empty() && message->ShowRewardsSection;
    SafeSetActive(RewardsSection, isShown);
    if (!isShown) return;
    SafeSetText(CurrencyRewardLabel, message->RewardsLabel);
    const game::Grant& grant = message->Grants.front();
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
    if (message->ImageUrl.empty()) {
        SafeSetActive(LoadingState, false);
        co_return;
    }
    SafeSetActive(LoadingState, true);
    const auto texture = co_await ServiceLocator::ImageCache->LoadImage(message->ImageUrl);
    if (!texture) {
        logger.Error("Failed to fetch texture from {}", message->ImageUrl);
        co_return; // keep the placeholder instead of the picture
    }
    SafeSetActive(LoadingState, false);
    Image->sprite = platform::Sprite(texture);
    Image->node->SetActive(true);
}

void MOTDLayoutTemplate::RenderTimer() {
    if (!TimerContainer) return;
    const bool isRunning = message->ExpiresDate && *message->ExpiresDate > GameTime::Now();
    TimerContainer->SetActive(isRunning);
    if (isRunning) SafeSetText(TimerLabel, FormatTimeLeft(*message->ExpiresDate - GameTime::Now(), 2));
}

void MOTDLayoutTemplate::RenderClaimed() {
    if (!RewardCheckMark) return;
    const bool isClaimed = message->WasRewarded();
    RewardCheckMark->SetActive(isClaimed);
    if (message->ActionType == MOTDActionType::Claim) SafeSetActive(ActionButton, !isClaimed);
}

void MOTDLayoutTemplate::OnFrame() {
    if (!message) return;
    RenderClaimed();
    const auto now = platform::MainLoop::Get().RealTime();
    if (now - lastTickTime <= platform::Seconds(.5)) return;
    lastTickTime = now;
    RenderTimer();
}

void MOTDLayoutTemplate::OnActionButtonClicked() {
    const MOTD motd = *message; // copied, because the page may be destroyed during the following calls
    if (!motd.RewardOnOpen && !motd.Grants.empty() && !motd.WasRewarded()) {
        GrantRewards();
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
