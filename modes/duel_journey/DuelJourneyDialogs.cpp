#include "modes/duel_journey/DuelJourneyDialogs.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/SeededRandom.h"
#include "content/KnownETs.h"
#include "match/lifecycle/NewMatch.h"
#include "match/records/MatchResult.h"
#include "match/rules/DuelJourneyHooks.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "modes/duel_journey/DuelJourneyView.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/places/Pace.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::DetachedTask;
using platform::Ref;
using platform::Task;

namespace {

constexpr auto bossDefeatedSeenFlag = "DuelJourneyBossDefeatedDialog_seen";

Ref<platform::Node> AddHeart(platform::Node& original) {
    platform::Node& heart = platform::Copy(original, original.Parent());
    heart.SetActive(true);
    return heart;
}

} // namespace

// --- Leaving a match

Task<bool> DuelJourneyConceedMatchDialog::Display() {
    return ShowForAnswer<bool>("UI/DuelJourney/DuelJourneyConceedMatchDialog");
}
void DuelJourneyConceedMatchDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DuelJourneyConceedMatchDialog::lifeHeartTemplate, &DuelJourneyConceedMatchDialog::OnResumeClicked,
           &DuelJourneyConceedMatchDialog::OnConceedClicked>();
}

void DuelJourneyConceedMatchDialog::Show() {
    lifeHeartTemplate->node->SetActive(false);
    const int left = DuelJourneys().GetState().lives_left();
    for (int i = 0; i < DuelJourneys().GetTotalLives(); ++i) {
        auto& heart = *AddHeart(*lifeHeartTemplate->node);
        heart.Get<StateSwitch>()->SetState(i < left ? "full" : "empty");
        if (i == left - 1) // animates the life that the player would lose
            platform::ScaleTo(heart, 1.2f, {.length = platform::Seconds(.5), .loops = 6, .backAndForth = true});
    }
}

DetachedTask<void> DuelJourneyConceedMatchDialog::ConcedeMatch() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    co_await DuelJourneys().Concede();
    if (node) CloseWith(true);
}

// --- Out of lives

Task<bool> DuelJourneyOutOfLivesDialog::Display() {
    return ShowForAnswer<bool>("UI/DuelJourney/DuelJourneyOutOfLivesDialog");
}
void DuelJourneyOutOfLivesDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = DuelJourneyOutOfLivesDialog;
    d.Bind<&Dialog::heartTemplate, &Dialog::coinCostLabel, &Dialog::reviveInfo, &Dialog::rvButtonContainer,
           &Dialog::playButtonContainer, &Dialog::OnResumeClicked, &Dialog::OnVideoClicked, &Dialog::OnGiveUpClicked>();
}

void DuelJourneyOutOfLivesDialog::Show() {
    // Closes this dialog when the journey ends.
    LeaveWhenRunEnds(*this, [] { return DuelJourneys().CurrentRun(); });
    node->GetBelow<ResourceWidget>()->Init(game::KnownETs::Coins);
    SafeSetText(coinCostLabel, std::to_string(DuelJourneys().GetReviveCost()));
    heartTemplate->SetActive(false);
    for (int i = 0; i < DuelJourneys().GetTotalLives(); ++i) AddHeart(*heartTemplate);
    const bool hasVideo = DuelJourneys().CanReviveForVideo();
    // Without progress, reviving has no advantage over a restart.
    const bool isReviveUseful = DuelJourneys().GetState().progress() > 0;
    reviveInfo->SetActive(isReviveUseful);
    rvButtonContainer->SetActive(isReviveUseful && hasVideo);
    playButtonContainer->SetActive(isReviveUseful && !hasVideo);
}

DetachedTask<void> DuelJourneyOutOfLivesDialog::Resume(bool forVideo) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const bool isFree = forVideo || DuelJourneys().GetReviveCost() == 0;
    const bool isRevived = isFree ? co_await DuelJourneys().ReviveForVideo() : co_await DuelJourneys().Revive();
    if (isRevived && node) CloseWith(true);
}

DetachedTask<void> DuelJourneyOutOfLivesDialog::GiveUp() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    co_await DuelJourneys().GiveUp();
    if (node) CloseWith(false);
}

// --- News

void DuelJourneyNewsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DuelJourneyNewsDialog::bodyText, &DuelJourneyNewsDialog::boss, &DuelJourneyNewsDialog::OnConfirmClicked>();
}

Task<bool> DuelJourneyNewsDialog::Display(News news) { return ShowForAnswer<bool>(news.layout, news); }

void DuelJourneyNewsDialog::Show() {
    const auto& news = GetSubject<News>();
    const auto& character = DuelJourneys().GetBossCharacter();
    if (news.defeats > 0)
        boss->SetupStats(character, news.isHard, news.defeats);
    else
        boss->Setup(character, news.isHard);
    std::string time;
    if (const auto next = DuelJourneys().GetNextDuelJourney())
        time = TimeLeftLabel::TwoParts(next->start - GameTime::Now());
    SafeSetText(bodyText, game::General, news.textKey, {{"boss", BossName(character.name())}, {"time", time}});
}

Task<bool> DuelJourneyNewsDialog::DisplayFirstJourney() {
    Stats::Count(StatsAction::ftue_dj_continue_wordmaster);
    return Display({"UI/DuelJourney/DuelJourneyFtueDialog", "duel_journey_first_body"});
}
Task<bool> DuelJourneyNewsDialog::DisplayFirstJourneyComplete() {
    const bool isAccepted =
        co_await Display({"UI/DuelJourney/DuelJourneyFtueCompleteDialog", "dueljourneybossdefeateddialog_text"});
    if (isAccepted) Stats::Count(StatsAction::ftue_dj_next_duel);
    Stats::Count(StatsAction::ftue_dj_play_now);
    co_return isAccepted;
}
Task<bool> DuelJourneyNewsDialog::DisplayBossDefeated() {
    WrapErrors(Enqueue(game::CreateSetFlagCommand(bossDefeatedSeenFlag, 1)));
    return Display({.layout = "UI/DuelJourney/DuelJourneyBossDefeatedDialog",
                    .textKey = "dueljourneybossdefeateddialog_text",
                    .defeats = 1});
}
Task<bool> DuelJourneyNewsDialog::DisplayHardMode() {
    Stats::Count(StatsAction::view_dj_hard_mode);
    return Display({.layout = "UI/DuelJourney/DuelJourneyHardModeDialog",
                    .textKey = "dueljourneyhardmodedialog_bodytext",
                    .isHard = true});
}

Task<bool> ShowJourneyNews() {
    if (!GameState::Player || !DuelJourneys().IsUnlocked()) co_return false;
    const auto& player = *GameState::Player;
    if (game::CheckFlag(player, game::DuelJourneyBossBadge) && !game::CheckFlag(player, bossDefeatedSeenFlag)) {
        if (co_await DuelJourneyNewsDialog::DisplayBossDefeated())
            co_await DuelJourneyBossStatsDialog::Display(ServiceLocator::Social->Me());
        co_return true;
    }
    if (DuelJourneys().ShouldShowFtueComplete()) {
        DuelJourneys().MarkFtueComplete();
        // In the hard mode experiment this dialog is skipped, since the dialog for a defeated boss has the same text.
        if (GetExperimentVariant(ExperimentNames::DuelJourneyHardMode) != 0) co_return true;
        if (co_await DuelJourneyNewsDialog::DisplayFirstJourneyComplete())
            WrapErrors(PlayMatchNow("duel_journey", [](const Match& match) { return !IsDuelJourneyMatch(match); }));
        co_return true;
    }
    co_await DuelJourneys().BeginHardModeIfDue();
    if (!DuelJourneys().ShouldShowHardModePrompt()) co_return false;
    DuelJourneys().MarkShownHardModePrompt();
    co_await DuelJourneyNewsDialog::DisplayHardMode();
    co_return true;
}

static DetachedTask<std::vector<game::Grant>> ClaimJourney() {
    co_return (co_await DuelJourneys().ClaimRewards()).value_or(std::vector<game::Grant>());
}

static DetachedTask<std::vector<game::Grant>> DismissJourneyResult() {
    co_await DuelJourneys().MarkEndSeen();
    co_return std::vector<game::Grant>();
}

static Task<bool> ShowJourneyEnd(std::string outcome) {
    WrapErrors(DuelJourneys().MarkEndSeen());
    co_await AlertDialog::Display(Loc::alize("duel_journey_title"), std::move(outcome));
    co_return true;
}

/// Returns the reward of the last journey, or its result if there is no reward. Returns nothing while the journey is
/// running, because its reward can then be claimed on the events page.
std::vector<DueReward> FindJourneyReward() {
    if (!GameState::Player || !ServiceLocator::DuelJourney || !DuelJourneys().IsUnlocked()) return {};
    const auto* event = DuelJourneys().GetEventInstance();
    if (!event) return {};
    if (!DuelJourneys().CanClaimRewards() && DuelJourneys().CountUnseenWins() > 0) {
        const auto outcome =
            Loc::alize("duel_journey_over", {{"wins", std::to_string(DuelJourneys().CountUnseenWins())}});
        return {{.icon = "Art/Icons/Flag",
                 .title = outcome,
                 .claim = &DismissJourneyResult,
                 .openOwnDialog = [outcome] { return ShowJourneyEnd(outcome); },
                 .outcome = [outcome] { return outcome; }}};
    }
    if (!DuelJourneys().CanClaimRewards() || event->IsRunning(GameTime::Now())) return {};
    return {{"Art/Icons/Flag", Loc::alize("duel_journey_reward_header"), &ClaimJourney}};
}

Task<bool> PromptDuelJourney(HomeArrival) {
    if (!GameState::Player || !DuelJourneys().IsUnlocked() || !DuelJourneys().ShouldStartFtue()) co_return false;
    if (!std::exchange(DuelJourneyHooks::isFtueRequested, false) && !MayOpenEventPrompt()) co_return false;
    RecordEventPrompt();
    co_await DuelJourneyNewsDialog::DisplayFirstJourney();
    co_await DuelJourneys().ActivateFtue();
    co_await DuelJourneyView::Open("ftue");
    co_return true;
}

// --- The collection

void DuelJourneyBossStatsCellItem::Describe(platform::Description& d) {
    d.Bind<&DuelJourneyBossStatsCellItem::bossNameText, &DuelJourneyBossStatsCellItem::boss>();
}

void DuelJourneyBossStatsCellItem::OnNewDataReceived() {
    const auto& data = DataAs<DuelJourneyBossStatsCellData>();
    bossNameText->SetText(data.count > 0 ? BossName(data.boss.name()) : "???");
    boss->SetupStats(data.boss, data.isHard, data.count);
}

void DuelJourneyBossStatsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DuelJourneyBossStatsDialog::gridView, &DuelJourneyBossStatsDialog::defeatedAmtText>();
}

DuelJourneyBossStatsDialog::Counts DuelJourneyBossStatsDialog::GenerateBotBossCount(std::int64_t botId) {
    Xorshift random(std::max(1u, std::uint32_t(std::abs(std::int64_t(std::int32_t(botId))))));
    Counts counts;
    for (const auto& boss : DuelJourneyManager::AllBosses()) {
        if (!GameState::Player->record.duel_journey_boss_counts().contains(boss.id())) continue;
        if (const int defeats = int(random.Generate() % 3); defeats > 0) counts[boss.id()] = defeats;
    }
    return counts;
}

std::vector<DuelJourneyBossStatsCellData> DuelJourneyBossStatsDialog::MakeCells(const Counts& counts) {
    const auto countOf = [&](const std::string& key) {
        const auto found = counts.find(key);
        return found == counts.end() ? 0 : std::max(0, found->second);
    };
    std::vector<DuelJourneyBossStatsCellData> cells;
    for (const auto& boss : DuelJourneyManager::AllBosses())
        for (const bool isHard : {false, true}) {
            const int count = countOf(game::DuelJourneyBossKey(boss.id(), isHard));
            if (isHard && (count < 1 || countOf(boss.id()) < 1)) continue;
            auto& cell = cells.emplace_back();
            cell.boss = boss;
            cell.isHard = isHard;
            cell.count = count;
        }
    return cells;
}

Task<bool> DuelJourneyBossStatsDialog::Display(PlayerProfile profile) {
    Counts counts;
    if (profile.IsMe() || profile.PlayerId <= 0) {
        const auto& ownCounts = GameState::Player->record.duel_journey_boss_counts();
        counts.insert(ownCounts.begin(), ownCounts.end());
        WrapErrors(Enqueue(game::CreateSetFlagCommand(game::DuelJourneyBossBadge, 0)));
        Stats::Count(StatsAction::view_dj_bosses_beaten);
    } else if (profile.IsBot) {
        counts = GenerateBotBossCount(profile.PlayerId);
    } else {
        profile.ParseIfNecessary();
        counts = std::move(profile.DuelJourneyBossCounts);
    }
    return ShowForAnswer<bool>("UI/DuelJourney/DuelJourneyBossStatsDialog", std::move(counts));
}

void DuelJourneyBossStatsDialog::Show() {
    GridItems cells;
    int defeated = 0;
    for (auto& cell : MakeCells(GetSubject<Counts>())) {
        defeated += cell.count > 0;
        cells.push_back(std::make_shared<DuelJourneyBossStatsCellData>(std::move(cell)));
    }
    defeatedAmtText->SetText(std::to_string(defeated));
    gridView->Init();
    gridView->Populate(std::move(cells));
}

} // namespace client
