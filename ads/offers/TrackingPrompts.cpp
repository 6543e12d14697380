#include "ads/offers/TrackingPrompts.h"

#include "ads/offers/AdOfferDialog.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/devices/AdNetwork.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/widgets/FlyUpText.h"

namespace game {

PlayerCommand CreateSetPendingAttRewardCommand() { return Command(SetPendingAttRewardCommand()); }
PlayerCommand CreateClaimIDFARewardCommand() { return Command(ClaimIDFARewardCommand()); }
PlayerCommand CreateMarkAdIdRecordedCommand() { return Command(MarkAdIdRecordedCommand()); }

static PlayerCommandResult ExecuteCommand(const SetPendingAttRewardCommand&, CommandScope& scope) {
    scope.player.record.set_is_pending_att_payout(true);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const ClaimIDFARewardCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    if (player.has_claimed_incentivized_idfa()) {
        logger.Error("Player tried to claim incentivized IDFA reward twice");
        return OkResult();
    }
    player.set_is_pending_att_payout(false);
    player.set_has_claimed_incentivized_idfa(true);
    GrantResource(scope.player, KnownETs::Coins, Tuning(scope.player).incentivized_idfa_amount(), scope.now,
                  scope.CreateContext(GrantContextType::IDFAConnectReward));
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const MarkAdIdRecordedCommand&, CommandScope& scope) {
    SetCounter(scope.player, "ADID_Logged", 1);
    return OkResult();
}

void AddTrackingCommands(CommandTable& commands) {
    commands.Add<SetPendingAttRewardCommand>();
    commands.Add<ClaimIDFARewardCommand>();
    commands.Add<MarkAdIdRecordedCommand>();
}

} // namespace game

namespace client {

using platform::Devices;
using platform::Task;

namespace {

std::string GetText(const char* key) { return Loc::alize(game::General, key); }
// --- The system's permission for tracking

constexpr int authorizedStatus = 3;
bool IsTrackingAllowed() { return Devices::Get().consent.TrackingStatus() == authorizedStatus; }

std::string GetTrackingStatusForStats() {
    constexpr const char* names[] = {"IncorrectPlatform", "Unavailable", "NotDetermined",
                                     "Restricted",        "Denied",      "Authorized"};
    const std::size_t index = Devices::Get().consent.TrackingStatus() + 2;
    return std::string("ATTrackingManagerAuthorizationStatus") + (index < std::size(names) ? names[index] : "");
}

/// Opens the operating system's prompt, which asks for permission to track the player.
platform::DetachedTask<bool> RequestTrackingPermission(std::string context) {
    const auto permission = co_await Devices::Get().consent.AskForTracking();
    const bool isAllowed = permission && *permission;
    if (isAllowed) Devices::Get().ads.AllowTracking(true);
    Stats::Count(StatsAction::att_result, {{StatsProp::accepted, isAllowed}, {StatsProp::context, context}});
    co_return isAllowed;
}

/// Explains the operating system's tracking prompt before it opens. Returns whether to open it. If the player refuses
/// in that prompt, the game cannot ask again.
Task<bool> AskBeforeSystemPrompt() {
    if (GetExperimentVariant(ExperimentNames::IdfaNativePrompt) > 0) {
        co_await Devices::Get().systemServices.Alert(GetText("idfa_native_preprompt_header"),
                                                     GetText("idfa_native_preprompt_body"),
                                                     GetText("idfa_native_preprompt_confirm"));
        co_return true;
    }
    const std::string choice = co_await AdOfferDialog::Display(
        {.Title = GetText("idfa_native_preprompt_header"),
         .Body = GetText("idfa_native_preprompt_body"),
         .Choices = {CreateClosingChoice("confirm", "idfa_native_preprompt_confirm"),
                     CreateClosingChoice("cancel", "ad_offer_not_now", AdChoice::ButtonStyle::Plain)},
         .Picture = "Art/Avatars/Robot",
         .CloseButtonTiming = AdOffer::CloseButton::Never});
    co_return choice == "confirm";
}

// --- The reward for allowing tracking

bool IsRewardOffered() {
    const game::Player& player = *GameState::Player;
    return GetExperimentVariant(ExperimentNames::FeatureIncentivizedIdfa) > 0 &&
           !player.has_claimed_incentivized_idfa() && !game::IsSubscriber(player);
}

platform::DetachedTask<void> GrantTrackingReward() {
    co_await Enqueue(game::CreateClaimIDFARewardCommand());
    PlayClip("CashRegister");
    co_await FlyUpText::Play(KnownETs::Coins, game::Tuning(*GameState::Player).incentivized_idfa_amount());
}

/// Grants the coins that were promised for allowing tracking, if tracking is allowed now. The player may have allowed
/// it in the device's settings.
Task<bool> GrantPromisedTrackingReward(HomeArrival) {
    const game::Player& player = *GameState::Player;
    if (!player.is_pending_att_payout() || player.has_claimed_incentivized_idfa() || !IsTrackingAllowed())
        co_return false;
    co_await GrantTrackingReward();
    co_return true;
}

} // namespace

// --- The prompts

void TrackingBackdrop::Show() {
    WrapErrors([](platform::Ref<TrackingBackdrop> self, std::string context) -> platform::DetachedTask<void> {
        const bool isAllowed = co_await RequestTrackingPermission(std::move(context));
        if (self) self->CloseWith(isAllowed);
    }(*this, ParametersAs<Params>().Context));
}

Task<bool> TrackingBackdrop::Display(std::string context) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = Layout;
    parameters->IsSystemDialog = true;
    parameters->Context = std::move(context);
    return ShowForAnswer(std::move(parameters));
}

Task<bool> DoAttPrompt(std::string context) {
    Stats::Count(StatsAction::att_prompt, {{StatsProp::context, context}});
    if (GetExperimentVariant(ExperimentNames::IdfaBackgroundPrompt) > 0) {
        co_await TrackingBackdrop::Display(std::move(context));
        co_return false;
    }
    const bool hasAgreed = co_await AskBeforeSystemPrompt();
    Stats::Count(hasAgreed ? StatsAction::att_prompt_soft_accept : StatsAction::att_prompt_soft_cancel,
                 {{StatsProp::context, context}});
    if (hasAgreed)
        co_await RequestTrackingPermission(std::move(context));
    else
        Devices::Get().ads.AllowTracking(false);
    co_return hasAgreed;
}

Task<bool> DisplayAttReminder() {
    AdOffer reminder{.Title = GetText("att_reminder_title"),
                     .Body = GetText("att_reminder_body"),
                     .Choices = {CreateClosingChoice("confirm", "att_reminder_settings")},
                     .Picture = "Art/Avatars/Robot"};
    if (IsRewardOffered()) {
        reminder.Body = GetText("att_reminder_reward");
        reminder.Choices[0].Rewards = {CreateCoinGrant(game::Tuning(*GameState::Player).incentivized_idfa_amount())};
        reminder.IsOver = &IsTrackingAllowed;
        WrapErrors(Enqueue(game::CreateSetPendingAttRewardCommand()));
    }
    const std::string choice = co_await AdOfferDialog::Display(std::move(reminder));
    if (choice == AdOfferDialog::EndedResult) {
        co_await GrantTrackingReward();
        co_return false;
    }
    const bool hasAgreed = !choice.empty();
    if (hasAgreed) Devices::Get().systemServices.OpenUrl("app-settings:");
    Stats::Count(StatsAction::att_reminder_result,
                 {{StatsProp::accepted, hasAgreed}, {StatsProp::status, GetTrackingStatusForStats()}});
    co_return hasAgreed;
}

void RegisterTrackingPrompts(Features& features) {
    game::AddTrackingCommands(*features.commands);
    features.Layout<TrackingBackdrop>(TrackingBackdrop::Layout);
    PlannedPrompts& prompts = PlannedPrompts::Get();
    prompts.Add(KnownETs::FeatureATT,
                {.show = [](auto& planned) { return DoAttPrompt(planned.Context); }, .after = AfterPrompt::More});
    prompts.Add(KnownETs::FeatureAttReminder, {.show = &DisplayAttReminder, .after = AfterPrompt::More});
    HomeEntries::Get().AddPrompt(HomePrompt::TrackingReward, &GrantPromisedTrackingReward);
}

} // namespace client
