#include "economy/pick_prize/PickPrizeDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/pick_prize/PickPrizeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/LootTables.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeEntries.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

// --- The dialog before a game

void PickPrizeLandingDialog::AdvertisedStage::Describe(platform::Description& d) {
    using Stage = AdvertisedStage;
    d.Bind<&Stage::Stage, &Stage::Container, &Stage::StageLabel, &Stage::AmountLabel>();
}

Task<bool> PickPrizeLandingDialog::Display() { return ShowForAnswer<bool>("UI/PickPrize/PickPrizeLandingDialog"); }

void PickPrizeLandingDialog::Describe(platform::Description& d) {
    using Dialog = PickPrizeLandingDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::stages, &Dialog::tileContainer, &Dialog::tileIconContainer, &Dialog::playButton,
           &Dialog::playAgainRvButton, &Dialog::playAgainCoinButton, &Dialog::playAgainCoinCostLabel,
           &Dialog::timerContainer, &Dialog::timerLabel, &Dialog::exitButtonLabel, &Dialog::exitButtonTime,
           &Dialog::OnPlayClicked, &Dialog::OnPlayAgainVideoClicked, &Dialog::OnPlayAgainCoinsClicked>();
}

void PickPrizeLandingDialog::Setup() {
    ObserveVideos(*this, [this] { Setup(); });
    const auto* content = PickPrizeManager::Content();
    if (!content) return Close();
    for (const AdvertisedStage& each : stages) {
        const bool hasStage = each.Stage >= 1 && each.Stage <= content->stages_size();
        const auto coins = hasStage
                               ? game::GetPossibleGrants(*GameState::Player, content->stages(each.Stage - 1).loot(),
                                                         game::ResourceGrant, game::KnownETs::Coins, GameTime::Now())
                               : std::vector<game::Grant>();
        SafeSetActive(each.Container, !coins.empty());
        if (coins.empty()) continue;
        SafeSetText(each.StageLabel, game::General, "pickprizelandingdialog_stage_label",
                    {{"stage", std::to_string(each.Stage)}});
        SafeSetText(each.AmountLabel, AmountText(coins[0].grant_amount()));
    }
    const auto state = PickPrizeManager::State();
    SafeSetActive(tileContainer, state.tile_etid() != 0);
    if (state.tile_etid()) SetIcon(tileIconContainer, state.tile_etid());

    const bool isOnCooldown = state.cooldown();
    SafeSetActive(playButton, !isOnCooldown);
    SafeSetActive(playAgainCoinButton, isOnCooldown);
    SafeSetActive(playAgainRvButton,
                  isOnCooldown && state.completed_count() == 1 && game::FeatureHooks::IsRewardedVideoAvailable());
    SafeSetActive(timerContainer, isOnCooldown);
    SafeSetText(playAgainCoinCostLabel, std::to_string(PickPrizeManager::PlayAgainCoinCost()));
    timerLabel->Stop();
    exitButtonTime->Stop();
    SafeSetText(exitButtonLabel, game::General, "lobby_button_text");
    if (!isOnCooldown) return;
    const platform::Time end = game::ToTime(state.cooldown_timestamp());
    exitButtonTime->Show(
        {.End = end, .TextKey = "pickprizelandingdialog_exit_timer_label", .Format = &TimeLeftLabel::TwoParts});
    timerLabel->Show({.End = end, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] { Setup(); }});
}

DetachedTask<void> PickPrizeLandingDialog::PlayAgain(bool withVideo) {
    const ReentrancyGuard guard(isBusy);
    // Without a payment the dialog stays open for another try.
    if (!guard || !co_await ServiceLocator::PickPrize->PlayAgain(withVideo)) co_return;
    if (node) CloseWith(true);
}

// --- The dialog after a loss

Task<bool> PickPrizeLoseDialog::Display(std::vector<game::Grant> atStake) {
    return ShowForAnswer<bool>("UI/PickPrize/PickPrizeLoseDialog", std::move(atStake));
}

void PickPrizeLoseDialog::Describe(platform::Description& d) {
    using Dialog = PickPrizeLoseDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::rewardItems, &Dialog::rewardContainer, &Dialog::coinCostText, &Dialog::OnContinueClicked>();
}

void PickPrizeLoseDialog::Show() {
    const auto& atStake = GetSubject<std::vector<game::Grant>>();
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItems, atStake);
    SafeSetActive(rewardContainer, !atStake.empty());
    SafeSetText(coinCostText, std::to_string(PickPrizeManager::RetryCoinCost()));
}

DetachedTask<void> PickPrizeLoseDialog::Continue() {
    const ReentrancyGuard guard(isBusy);
    // If the player does not pay, the dialog stays open.
    if (!guard || !co_await ServiceLocator::PickPrize->Retry()) co_return;
    if (node) CloseWith(true);
}

void PickPrizeLoseDialog::Close() {
    if (isBusy && !answer) return; // must not close while a payment is running
    Stats::Count(StatsAction::pap_pay_to_continue,
                 {{StatsProp::level, PickPrizeManager::State().stage()}, {StatsProp::accepted, answer}});
    AnswerDialog::Close();
}

// --- The dialog before leaving a game

Task<bool> PickPrizeExitDialog::Display(int stagesTillJackpot) {
    return ShowForAnswer<bool>("UI/PickPrize/PickPrizeExitDialog", stagesTillJackpot);
}

void PickPrizeExitDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PickPrizeExitDialog::bodyText, &PickPrizeExitDialog::OnResumeClicked>();
}

void PickPrizeExitDialog::Show() {
    const int stagesLeft = GetSubject<int>();
    const char* key = stagesLeft < 0    ? "pickprizeexitdialog_no_jackpot"
                      : stagesLeft == 0 ? "pickprizeexitdialog_is_jackpot"
                      : stagesLeft == 1 ? "pickprizeexitdialog_till_jackpot_one"
                                        : "pickprizeexitdialog_till_jackpot";
    SafeSetText(bodyText, game::General, key, {{"num", std::to_string(stagesLeft)}});
}

} // namespace client
