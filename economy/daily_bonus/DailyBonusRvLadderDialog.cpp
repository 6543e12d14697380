#include "economy/daily_bonus/DailyBonusRvLadderDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/ObservedRun.h"
#include "ui/RewardLook.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

// --- One gift

void DailyBonusRvLadderItem::Describe(platform::Description& d) {
    using Item = DailyBonusRvLadderItem;
    d.Bind<&Item::stateSwitch, &Item::rewardIcon, &Item::rewardAmountLabel, &Item::OnClicked>();
}

void DailyBonusRvLadderItem::Show(const game::Grant& gift, int index) {
    RewardIndex = index;
    const auto look = LookOf(gift);
    rewardAmountLabel->SetText(look ? look->Text : "");
    if (look) look->ShowIcon(rewardIcon);
}

void DailyBonusRvLadderItem::OnClicked() { node->GetUpwards<DailyBonusRvLadderDialog>()->OnItemSelected(RewardIndex); }

// --- The dialog

void DailyBonusRvLadderDialog::Describe(platform::Description& d) {
    using Dialog = DailyBonusRvLadderDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::freeItem, &Dialog::rvLadderItems, &Dialog::freeItemTimer, &Dialog::rvLadderTimer,
           &Dialog::rvLadderTimerContainer>();
}

platform::Task<bool> DailyBonusRvLadderDialog::Display(int etid) {
    return ShowForAnswer<bool>("UI/Dialogs/DailyBonus/DailyBonusRvLadderDialog", etid);
}

void DailyBonusRvLadderDialog::Show() {
    const auto* bonus = ET::Find<game::DailyBonusSystemComponent>(GetSubject<int>());
    if (!bonus) return;
    const auto& ladder = bonus->rv_ladder();
    freeItem->Show(ladder.free_reward(), game::FreeLadderGift);
    for (int i = 0; i < std::ssize(rvLadderItems); ++i) {
        rvLadderItems[std::size_t(i)]->node->SetActive(i < ladder.rv_reward_ladder_size());
        if (i < ladder.rv_reward_ladder_size()) rvLadderItems[std::size_t(i)]->Show(ladder.rv_reward_ladder(i), i);
    }
    Render();
    Stats::Count(StatsAction::daily_bonus_rv_ladder_view);
}

void DailyBonusRvLadderDialog::Render() {
    ObserveVideos(*this, [this] { Render(); }, [this] { return !isBusy; });
    const int etid = GetSubject<int>();
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    const bool isFreeGiftReady = game::IsFreeLadderGiftReady(player, etid, now);
    freeItem->SetState(isFreeGiftReady ? "active" : "cooldown");
    if (const auto timeLeft = game::TimeUntilClaimable(player, etid, now); timeLeft > TimeSpan{})
        freeItemTimer->Show({.End = now + timeLeft, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] { Render(); }});
    const int lastClaimed = game::LastClaimedLadderStep(player, etid);
    const bool hasVideo = game::FeatureHooks::IsRewardedVideoAvailable();
    for (int i = 0; i < std::ssize(rvLadderItems); ++i)
        rvLadderItems[std::size_t(i)]->SetState(i <= lastClaimed                   ? "claimed"
                                                : i == lastClaimed + 1 && hasVideo ? "current"
                                                                                   : "next");
    const auto resetTime = game::LadderResetTime(player, etid);
    rvLadderTimerContainer->SetActive(resetTime.has_value());
    if (resetTime)
        rvLadderTimer->Show({.End = *resetTime, .TextKey = "ladder_resets", .Format = &TimeLeftLabel::TwoParts});
}

void DailyBonusRvLadderDialog::OnFrame() {
    const int etid = GetSubject<int>();
    if (isBusy || !game::DailyBonusUpdateRequired(*GameState::Player, etid, GameTime::Now())) return;
    WrapErrors([](DailyBonusRvLadderDialog& dialog, int bonusEtid) -> platform::Task<void> {
        const ReentrancyGuard guard(dialog.isBusy);
        co_await Enqueue(game::CreateUpdateDailyBonusStateCommand(bonusEtid));
        dialog.Render();
    }(*this, etid));
}

platform::DetachedTask<void> DailyBonusRvLadderDialog::BeginClaim(int index) {
    const int etid = GetSubject<int>();
    const bool isFreeGift = index == game::FreeLadderGift;
    const ReentrancyGuard guard(isBusy);
    const bool isDue = isFreeGift ? game::IsFreeLadderGiftReady(*GameState::Player, etid, GameTime::Now())
                                  : index == game::LastClaimedLadderStep(*GameState::Player, etid) + 1;
    if (!guard || !isDue) co_return;
    std::vector commands{game::CreateClaimDailyBonusCommand(etid, index)};
    constexpr const char* source = "daily_bonus_rv_ladder";
    std::vector<game::PlayerCommandResult> results;
    if (isFreeGift)
        results = co_await EnqueueTogether(std::move(commands));
    else
        results =
            (co_await game::FeatureHooks::WatchRewardedVideo({source, source, "", -1, std::move(commands)})).Given;
    if (!results.empty() && !results[0].generic_grants_command_result().grants().empty()) {
        Stats::Count(StatsAction::daily_bonus_rv_ladder_claimed,
                     {{StatsProp::type, isFreeGift ? "free" : "rv"}, {StatsProp::index, index}});
        const auto& grants = results[0].generic_grants_command_result().grants();
        WrapErrors(FlyUpText::Play(std::vector<game::Grant>(grants.begin(), grants.end())));
    }
    if (node) Render();
}

} // namespace client
