#include "modes/quest/ProgressionQuestDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Payment.h"
#include "ui/PlayerIcons.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

constexpr const char* announcedFlag = "ProgressionQuestNewFeatureDialog_Seen";

/// Returns the low 32 bits of the quest's start time as its id, since the player's flags hold only 32 bits.
std::int32_t IdOf(const game::QuestPeriod& period) {
    return std::int32_t(std::uint32_t(period.begins.time_since_epoch().count()));
}

} // namespace

// --- The announcement

void ProgressionQuestNewFeatureDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ProgressionQuestNewFeatureDialog::OnConfirmClicked>();
}

bool IsQuestUnannounced() {
    if (!ServiceLocator::ProgressionQuest || !Quest().IsActive()) return false;
    const auto period = game::FindQuestPeriod(*GameState::Player, GameTime::Now());
    return period && game::GetFlag(GameState::Player->record, announcedFlag, -1) != IdOf(*period);
}

Task<bool> AnnounceQuest() {
    if (!IsQuestUnannounced()) co_return false;
    const auto period = game::FindQuestPeriod(*GameState::Player, GameTime::Now());
    WrapErrors(Enqueue(game::CreateSetFlagCommand(announcedFlag, IdOf(*period))));
    co_await ShowForAnswer<bool>("UI/ProgressionQuest/ProgressionQuestNewFeatureDialog");
    co_await Quest().Play(); // opens the quest regardless of how the player closed the dialog
    co_return true;
}

// --- Offers

void ProgressionQuestOfferDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ProgressionQuestOfferDialog::coinCostLabel, &ProgressionQuestOfferDialog::OnResumeClicked>();
    d.Optional<&ProgressionQuestOfferDialog::headerText, &ProgressionQuestOfferDialog::goTexts,
               &ProgressionQuestOfferDialog::timerLabel, &ProgressionQuestOfferDialog::videoButton,
               &ProgressionQuestOfferDialog::OnVideoClicked, &ProgressionQuestOfferDialog::OnGiveUpClicked>();
}

void ProgressionQuestOfferDialog::Show() {
    const auto& offer = GetSubject<QuestOffer>();
    SafeSetText(coinCostLabel, offer.formatPrice(offer.price()));
    if (!offer.headerKey.empty()) SafeSetText(headerText, game::General, offer.headerKey);
    for (const auto& text : goTexts) text->SetText(Loc::alize(offer.continueKey));
    SafeSetActive(videoButton, offer.allowsVideo && game::FeatureHooks::IsRewardedVideoAvailable());
    if (timerLabel)
        timerLabel->Show({.End = offer.until, .TextKey = offer.timeKey, .Format = &TimeLeftLabel::TwoParts});
    CloseWhenOver(*this, [this, &offer] { return isBusy || !offer.IsOver(); });
}

void ProgressionQuestOfferDialog::OnGiveUpClicked() {
    if (!isBusy) CloseWith(QuestAnswer::Declined);
}

Task<void> ProgressionQuestOfferDialog::PayCoins() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto price = [offer = GetSubject<QuestOffer>()]() -> std::optional<ResourcePrice> {
        return offer.IsOver() ? std::nullopt : std::optional(ResourcePrice{offer.price()});
    };
    const auto& offer = GetSubject<QuestOffer>();
    if (co_await Pay(OfferForCoins(price, offer.source, offer.commands))) CloseWith(QuestAnswer::Accepted);
}

Task<void> ProgressionQuestOfferDialog::WatchVideo() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto& offer = GetSubject<QuestOffer>();
    if (co_await game::FeatureHooks::WatchRewardedVideo(
            {.Reason = offer.source, .Placement = offer.source, .RewardedAmount = -1, .Reward = offer.commands}))
        CloseWith(QuestAnswer::Accepted);
    else
        Show();
}

Task<bool> OfferToSkipQuestCooldown() {
    const auto cooldown = Quest().CurrentCooldown();
    QuestOffer offer{.source = "quest_cooldown",
                     .price = [] { return Quest().GetConfig().skip_wait_coin_cost(); },
                     .commands = {game::CreateStartProgressionQuestRoundCommand()},
                     .formatPrice = &AmountText,
                     .allowsVideo = true,
                     .until = cooldown.until,
                     .headerKey = cooldown.isLast ? "progression_quest_last_header" : "progression_quest_pause_header",
                     .timeKey = cooldown.isLast ? "progression_quest_ends_in" : "progression_quest_round_in",
                     .continueKey = cooldown.isLast ? "progression_quest_last_round" : "progression_quest_next"};
    const auto answer = co_await ShowForAnswer<QuestAnswer>("UI/ProgressionQuest/ProgressionQuestRoundCooldownDialog",
                                                            std::move(offer));
    const bool isAccepted = answer == QuestAnswer::Accepted;
    Stats::Count(StatsAction::sky_quest_skip_cooldown, {{StatsProp::accepted, isAccepted}});
    co_return isAccepted;
}

Task<bool> OfferQuestRevive() {
    QuestOffer offer{.source = "progression_quest_revive",
                     .price = [] { return game::GetReviveCost(Quest().GetConfig(), Quest().GetState().level_index()); },
                     .commands = {game::CreateProgressionQuestResumeCommand()},
                     .formatPrice = &FormatNumber,
                     .until = game::ToTime(Quest().GetState().round_ends_at())};
    const auto answer =
        co_await ShowForAnswer<QuestAnswer>("UI/ProgressionQuest/ProgressionQuestLostDialog", std::move(offer));
    const bool isAccepted = answer == QuestAnswer::Accepted;
    if (answer == QuestAnswer::Declined) co_await Quest().HandleRoundOver(false);
    Stats::Count(StatsAction::sky_quest_try_again,
                 {{StatsProp::level, Quest().GetState().level_index()}, {StatsProp::accepted, isAccepted}});
    co_return isAccepted;
}

Task<bool> ConfirmLeavingQuestLevel() {
    const bool isLeaving =
        co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, Loc::alize("progression_quest_quit_header"),
                                        Loc::alize("progression_quest_quit_body"), Loc::alize("progression_quest_quit"),
                                        Loc::alize("progression_quest_stay"));
    if (isLeaving) co_await Quest().HandlePlayerLost();
    co_return isLeaving;
}

// --- The prize

Task<bool> ProgressionQuestRewardDialog::Display(QuestPrize prize) {
    return ShowForAnswer<bool>("UI/ProgressionQuest/ProgressionQuestRewardDialog", std::move(prize));
}

void ProgressionQuestRewardDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ProgressionQuestRewardDialog::totalCoinsLabel, &ProgressionQuestRewardDialog::rewardedCoinsLabel,
           &ProgressionQuestRewardDialog::shareText, &ProgressionQuestRewardDialog::botProfileTemplate,
           &ProgressionQuestRewardDialog::botRow1, &ProgressionQuestRewardDialog::botRow2,
           &ProgressionQuestRewardDialog::playerProfile>();
}

void ProgressionQuestRewardDialog::Show() {
    const auto& prize = GetSubject<QuestPrize>();
    SafeSetText(totalCoinsLabel, AmountText(prize.pot));
    SafeSetText(rewardedCoinsLabel, AmountText(prize.share));
    SafeSetText(shareText, game::General, "progression_quest_reward_body",
                {{"num", std::to_string(prize.winners.size())}});
    WrapErrors(playerProfile->InitAsMe());
    constexpr size_t inFirstRow = 5; // number of bots shown in the same row as the player
    for (size_t i = 0; i < prize.winners.size(); ++i) {
        auto& winner = Copy(*botProfileTemplate, i < inFirstRow ? botRow1.Get() : botRow2.Get());
        winner.SetActive(true);
        LoadCannedAvatarIcon(prize.winners[i], winner);
    }
    SafeSetActive(botRow2, prize.winners.size() > inFirstRow);
}

/// Returns the player's share of the coins; nullopt if there is no unclaimed prize.
static std::optional<int> FindCoinShare() {
    if (game::GetRoundState(*GameState::Player, GameTime::Now()) != game::QuestRoundState::Claimable) return {};
    return game::GetQuestReward(Quest().GetConfig(), Quest().GetState());
}

Task<bool> ClaimQuestPrize() {
    const auto share = FindCoinShare();
    if (!share) co_return false;
    QuestPrize prize{.pot = Quest().GetConfig().coin_reward(), .share = *share};
    for (const int bot : Quest().BotInfo().botsAtEachLevel.back()) prize.winners.push_back(Quest().AvatarNameOf(bot));
    co_await Quest().HandleRoundOver(true);
    co_await ProgressionQuestRewardDialog::Display(std::move(prize));
    co_return true;
}

static platform::DetachedTask<std::vector<game::Grant>> ClaimShare(int share) {
    co_await Quest().HandleRoundOver(true);
    co_return std::vector{game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins, share)};
}

std::vector<DueReward> FindQuestPrize() {
    const auto share = ServiceLocator::ProgressionQuest && Quest().IsActive() ? FindCoinShare() : std::nullopt;
    if (!share) return {};
    return {{"Art/Quest/Tower", Loc::alize("progression_quest_title"), [share = *share] { return ClaimShare(share); },
             &ClaimQuestPrize}};
}

} // namespace client
