#include "ads/ladder/AdLadder.h"

#include "ads/ladder/AdLadderDialog.h"
#include "ads/ladder/ShopAdLadderCard.h"
#include "ads/ladder/W2ELadderButton.h"
#include "ads/planner/PlannedPrompts.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "platform/core/Log.h"
#include "state/AdRevenue.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/Reminders.h"

namespace game {

AdLadderStep GetAdLadderStep(const LivePlayer& player, int ladderEtid, Time now) {
    const auto* ladder = FindComponent<AdLadderComponent>(player, ladderEtid);
    if (!ladder) return {};
    AdLadderStep step{.Tier = GetAdLadderTier(player, ladderEtid, now)};
    if (step.Tier < ladder->tiers_size()) step.Next = &ladder->tiers(step.Tier);
    if (step.Tier > 0)
        step.Resets = ToTime(GetAdLadderState(player, ladderEtid)->begin_claim_time()) +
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
    ClaimAdLadderRewardResult given;
    if (!step.Next) return OkResult(std::move(given)); // claimed twice, or a moment too late
    const auto result =
        ProcessGrants(scope.player, step.Next->grants(), scope.now, scope.Because(GrantContextType::AdLadder));
    for (const Grant& grant : result.AllGrants) *given.add_grants() = grant;
    AdLadderState& state = (*scope.player.record.mutable_ad_ladders())[etid];
    if (step.Tier == 0) *state.mutable_begin_claim_time() = ToTimestamp(scope.now);
    state.set_current_tier(step.Tier + 1);
    return OkResult(std::move(given));
}

void AddAdLadderCommands(CommandTable& commands) { commands.Add<ClaimAdLadderRewardCommand>(); }

} // namespace game

namespace client {

namespace {

const platform::Log logger("client.AdLadderManager");

game::AdLadderStep Step(int etid) { return game::GetAdLadderStep(*GameState::Player, etid, GameTime::Now()); }

bool CanClimb(int etid) {
    return game::CheckFeature(*GameState::Player, etid, GameTime::Now()) && Step(etid).Next &&
           (Step(etid).Next->isfree() || game::FeatureHooks::IsRewardedVideoAvailable());
}

void RemindOfNewPeriods(const ScheduleReminder& schedule) {
    for (const int etid : {game::KnownETs::FeatureW2ELadder, game::KnownETs::FeatureW2ELadderShort}) {
        const auto* ladder = ET::Find<game::AdLadderComponent>(etid);
        const auto step = Step(etid);
        if (!ladder || !ladder->has_period_reset_notif() || !step.Resets || !Feature::IsUnlocked(etid)) continue;
        const auto& text = ladder->period_reset_notif();
        schedule(*step.Resets, "", Loc::alize(text.sheet(), text.key()));
    }
}

} // namespace

void AdLadderManager::Init() {
    ladders.clear();
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::EntityTag::AdLadder)) {
        const int etid = record->entity_template_id();
        if (!ET::Find<game::AdLadderComponent>(etid))
            logger.Error("{} had a AdLadder tag but was not an ad ladder", etid);
        else if (!ET::Find<game::FeatureComponent>(etid))
            logger.Error("{} had a AdLadder tag but was not a feature", etid);
        else
            ladders.insert(etid);
    }
}

bool AdLadderManager::IsOpen(int etid) const { return ladders.contains(etid) && Feature::IsUnlocked(etid); }
bool AdLadderManager::AllTiersComplete(int etid) const { return IsOpen(etid) && !Step(etid).Next; }
bool AdLadderManager::IsFreeRewardAvailable(int etid) const {
    const auto* next = IsOpen(etid) ? Step(etid).Next : nullptr;
    return next && next->isfree();
}

void RegisterAdLadder(Features& features) {
    using namespace game::KnownETs;
    game::AddAdLadderCommands(*features.commands);
    features.Manager(ServiceLocator::AdLadders);
    features.Widget<AdLadderCell>();
    features.Layout<AdLadderDialog>(AdLadderDialog::Home);
    features.Layout<AdLadderDialog>(AdLadderDialog::Shop);
    features.Layout<ShopAdLadderCard>("UI/Shop/ShopItems/AdLadder");
    HomeEntries::Get().Show<W2ELadderButton>(HomeShortcut::AdLadder, "UI/Lobby/W2ELadderButton", [] {
        return GameState::Player && game::CheckFeature(*GameState::Player, FeatureW2ELadder, GameTime::Now());
    });
    LocalNotifManager::Get().Add({"ad_ladder", "", &RemindOfNewPeriods});
    for (const int etid : {FeatureW2ELadder, FeatureW2ELadderShort})
        PlannedPrompts::Get().Add(
            etid, {.isWanted = [etid](auto&) { return CanClimb(etid); },
                   .show = [etid] { return AdLadderDialog::Display(etid, AdLadderDialog::Shop, true); }});
}

} // namespace client
