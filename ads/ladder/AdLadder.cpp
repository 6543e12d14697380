#include "ads/ladder/AdLadder.h"

#include "ads/ladder/AdLadderDialog.h"
#include "ads/ladder/ShopAdLadderCard.h"
#include "ads/ladder/W2ELadderButton.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/AdRevenue.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerNames.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"

namespace game {

AdLadderStep GetAdLadderStep(const LivePlayer& player, int ladderEtid, Time now) {
    const auto* ladder = FindComponent<AdLadderComponent>(player, ladderEtid);
    if (!ladder) return {};
    AdLadderStep step{.Tier = GetAdLadderTier(player, ladderEtid, now)};
    if (step.Tier < ladder->tiers_size()) step.Next = &ladder->tiers(step.Tier);
    if (step.Tier > 0)
        step.ResetTime = ToTime(GetAdLadderState(player, ladderEtid)->begin_claim_time()) +
                         std::chrono::seconds(ladder->duration_seconds());
    return step;
}

PlayerCommand CreateClaimAdLadderRewardCommand(int ladderEtid) {
    ClaimAdLadderRewardCommand payload;
    payload.set_entity_template_id(ladderEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimAdLadderRewardCommand& command, CommandScope& scope) {
    const int etid = command.entity_template_id();
    if (!FindComponent<AdLadderComponent>(scope.player, etid))
        return ErrorResult("Provided entity template had no ladder");
    const AdLadderStep step = GetAdLadderStep(scope.player, etid, scope.now);
    ClaimAdLadderRewardResult rewards;
    if (!step.Next) return OkResult(std::move(rewards)); // the player has already claimed all steps
    const auto result =
        ProcessGrants(scope.player, step.Next->grants(), scope.now, scope.CreateContext(GrantContextType::AdLadder));
    for (const Grant& grant : result.AllGrants) *rewards.add_grants() = grant;
    AdLadderState& state = (*scope.player.record.mutable_ad_ladders())[etid];
    if (step.Tier == 0) *state.mutable_begin_claim_time() = ToTimestamp(scope.now);
    state.set_current_tier(step.Tier + 1);
    return OkResult(std::move(rewards));
}

void AddAdLadderCommands(CommandTable& commands) { commands.Add<ClaimAdLadderRewardCommand>(); }

} // namespace game

namespace client {

namespace {

const platform::Log ladderLog("client.AdLadderManager");

game::AdLadderStep CurrentStep(int etid) { return game::GetAdLadderStep(*GameState::Player, etid, GameTime::Now()); }

bool IsNewLadderUnseen() {
    constexpr std::int64_t day = 86'400;
    const std::int64_t now = platform::ToUnixTime(GameTime::Now());
    if (now - game::GetTimer(*GameState::Player, game::CoinBadgeTimerKey) < day) return false;
    for (const int etid : {game::KnownETs::FeatureW2ELadder, game::KnownETs::FeatureW2ELadderShort})
        if (Feature::IsUnlocked(etid)) return CurrentStep(etid).Tier == 0;
    return false;
}

} // namespace

void AdLadderManager::Init() {
    ladderEtids.clear();
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::EntityTag::AdLadder)) {
        const int etid = record->entity_template_id();
        if (!ET::Find<game::AdLadderComponent>(etid))
            ladderLog.Error("{} had a AdLadder tag but was not an ad ladder", etid);
        else if (!ET::Find<game::FeatureComponent>(etid))
            ladderLog.Error("{} had a AdLadder tag but was not a feature", etid);
        else
            ladderEtids.insert(etid);
    }
}

bool AdLadderManager::CanClaimStep(int etid) const {
    if (!ladderEtids.contains(etid) || !Feature::IsUnlocked(etid)) return false;
    const auto* nextStep = CurrentStep(etid).Next;
    return nextStep && (nextStep->isfree() || game::FeatureHooks::IsRewardedVideoAvailable());
}

void AdLadderManager::ScheduleNotifications(const ScheduleReminder& schedule) const {
    for (const int etid : ladderEtids) {
        const game::LocalizationKey& text = ET::Find<game::AdLadderComponent>(etid)->period_reset_notif();
        const auto resetTime = CurrentStep(etid).ResetTime;
        if (resetTime && !text.key().empty() && Feature::IsUnlocked(etid))
            schedule(*resetTime, "", Loc::alize(text.sheet(), text.key()));
    }
}

bool IsAdLadderUnvisited() {
    constexpr std::int64_t day = 86'400;
    return platform::ToUnixTime(GameTime::Now()) - game::GetFlag(*GameState::Player, "W2E_Viewed", -1) > day;
}

void RegisterAdLadder(Features& features) {
    using namespace game::KnownETs;
    game::AddAdLadderCommands(*features.commands);
    features.Manager(ServiceLocator::AdLadders);
    features.Widget<AdLadderCell>();
    features.Layout<AdLadderDialog>(AdLadderDialog::ListLayout);
    features.Layout<AdLadderDialog>(AdLadderDialog::GiftLayout);
    features.Layout<ShopAdLadderCard>("UI/Shop/ShopItems/AdLadder");
    HomeEntries::Get().AddEntry<W2ELadderButton>(HomeShortcut::AdLadder, "UI/Lobby/W2ELadderButton", [] {
        return GameState::Player && game::CheckFeature(*GameState::Player, FeatureW2ELadder, GameTime::Now());
    });
    HomeEntries::Get().AddBadge(HomeBadge::Coins, &IsNewLadderUnseen);
    LocalNotifManager::Get().Add({"ad_ladder", "", [](const ScheduleReminder& schedule) {
                                      if (ServiceLocator::AdLadders)
                                          ServiceLocator::AdLadders->ScheduleNotifications(schedule);
                                  }});
    for (const int etid : {FeatureW2ELadder, FeatureW2ELadderShort})
        PlannedPrompts::Get().Add(
            etid,
            {.isAvailable =
                 [etid](auto&) { return ServiceLocator::AdLadders && ServiceLocator::AdLadders->CanClaimStep(etid); },
             .show = [etid] { return AdLadderDialog::Display(etid, AdLadderDialog::GiftLayout, true); }});
}

} // namespace client
