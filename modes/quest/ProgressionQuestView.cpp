#include "modes/quest/ProgressionQuestView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/quest/ProgressionQuestDialogs.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "platform/core/Random.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::QuestRoundState;
using platform::Ease;
using platform::Node;
using platform::Object;
using platform::Ref;
using platform::Task;
using platform::Vec2;
using namespace std::chrono_literals;

namespace {

constexpr const char* tutorialLayout = "UI/ProgressionQuest/ProgressionQuestTutorialDialog";
constexpr const char* tutorialFlag = "ProgressionQuestTutorialDialog_Seen";

constexpr int maxInRow = 9; // maximum number of players in one row; the others form further rows

bool HasActiveQuest() { return ServiceLocator::ProgressionQuest && Quest().IsActive(); }
Run CurrentRun() { return ServiceLocator::ProgressionQuest ? Quest().CurrentRun() : Run(); }
/// Whether the screen has a result to show: a level that was won since the screen was last open, or a lost level.
bool HasUnseenResult() { return Quest().SeenStage() < Quest().Stage() || Quest().GetState().player_lost(); }
QuestRoundState RoundState() { return game::GetRoundState(*GameState::Player, GameTime::Now()); }

double RandomBetween(double min, double max) {
    return std::uniform_real_distribution<double>(min, max)(platform::CosmeticRandom());
}

} // namespace

void ProgressionQuestView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    using View = ProgressionQuestView;
    d.Bind<&View::stateSwitch, &View::buttonSwitch, &View::progressText, &View::playersText, &View::coinRewardAmount,
           &View::totalPlayersLabel, &View::playLevelText, &View::rewardShareText, &View::timerLabel,
           &View::openingGrid, &View::tower, &View::platformTemplate, &View::botProfileTemplate, &View::playerProfile,
           &View::mySeat, &View::OnPlayButtonClicked, &View::OnClaimClicked, &View::OnHelpClicked>();
}

Task<void> ProgressionQuestView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto* viewParameters = dynamic_cast<const ProgressionQuestViewParams*>(parameters.get());
    playStartRound = viewParameters && viewParameters->startedRound;
    co_return;
}

void ProgressionQuestView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    LeaveWhenRunEnds(*this, &CurrentRun);
    if (!HasActiveQuest()) return;
    WrapErrors(playerProfile->InitAsMe());
    SafeSetText(coinRewardAmount, AmountText(Quest().GetConfig().coin_reward()));
    stateSwitch->SetState(playStartRound ? "starting" : "active");
    ShowRoundInfo();
    buttonSwitch->SetState("none");
    if (playStartRound) return;
    BuildTower(Quest().SeenStage());
    if (!HasUnseenResult()) ShowButton();
}

void ProgressionQuestView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (!HasActiveQuest()) return;
    if (std::exchange(playStartRound, false))
        WrapErrors(PlayOpening());
    else if (HasUnseenResult())
        WrapErrors(ShowLevelResult(back && !Quest().GetState().player_lost()));
}

void ProgressionQuestView::OnHidding(bool back) {
    timerLabel->Stop();
    ScreenView::OnHidding(back);
}

void ProgressionQuestView::ShowRoundInfo() {
    const auto& round = Quest().GetState();
    const auto& config = Quest().GetConfig();
    const int stage = game::StageOf(config, Quest().Stage() + int(round.player_lost()));
    const int players = int(Quest().BotInfo().BotsLeftAt(stage).size()) + int(!round.player_lost());
    SafeSetText(progressText, fmt::format("{}/{}", Quest().Stage(), config.levels()));
    SafeSetText(playersText, fmt::format("{}/{}", players, config.total_players()));
    // Shows the countdown only while the round is running. After a win, the prize does not expire.
    const bool isRunning = RoundState() == QuestRoundState::Active;
    SafeSetActive(timerLabel, isRunning);
    if (isRunning) timerLabel->Show({.End = game::ToTime(round.round_ends_at()), .Format = &TimeLeftLabel::TwoParts});
}

void ProgressionQuestView::ShowButton() {
    const auto state = RoundState();
    buttonSwitch->SetState(state == QuestRoundState::Claimable ? "claim"
                           : state == QuestRoundState::Active  ? "play"
                                                               : "none");
    SafeSetText(rewardShareText, AmountText(game::GetQuestReward(Quest().GetConfig(), Quest().GetState())));
    SafeSetText(playLevelText, game::General, "solojourneyview_playlevel",
                {{"level", std::to_string(Quest().GetState().level_index() + 1)}});
}

// --- The tower

Vec2 ProgressionQuestView::PlatformPosition(int platform, int stage) const {
    constexpr float maxGap = 420, topMargin = 260; // maximum distance between platforms; space above the highest one
    const int levelsLeft = Quest().GetConfig().levels() - stage;
    const float extraRowsHeight =
        levelsLeft > 0 ? float(Quest().BotInfo().BotsLeftAt(stage).size() / maxInRow) * 84 : 0;
    const float height = tower->Size().y - topMargin - extraRowsHeight,
                step = std::min(maxGap, height / float(std::max(1, levelsLeft)));
    return {0, (height - step * float(levelsLeft)) / 2 + step * float(platform - stage) +
                   (platform > stage ? extraRowsHeight : 0)};
}

void ProgressionQuestView::OnFrame() {
    if (platforms.empty() || tower->Size().y == towerHeight || !Scene().InputEnabled()) return;
    towerHeight = tower->Size().y; // the tower's size has changed because the window was resized
    const int stage =
        int(std::ranges::find_if(platforms, [](const auto& platform) { return bool(platform); }) - platforms.begin());
    for (int i = stage; i < int(platforms.size()); ++i)
        platforms[size_t(i)]->SetAnchoredPosition(PlatformPosition(i, stage));
}

Node& ProgressionQuestView::MakeRunner(int bot, Node& parent) {
    auto& runner = Copy(*botProfileTemplate, &parent);
    runner.SetActive(true);
    LoadCannedAvatarIcon(Quest().AvatarNameOf(bot), runner);
    return runner;
}

void ProgressionQuestView::BuildTower(int stage) {
    playerProfile->node->SetParent(tower.Get());
    playerProfile->node->SetActive(true);
    for (const auto& platform : std::exchange(platforms, {}))
        if (platform) DestroyNow(platform);
    runners.clear();
    towerHeight = tower->Size().y;
    const int last = Quest().GetConfig().levels();
    for (int i = 0; i <= last; ++i) {
        auto& platform = platforms.emplace_back();
        if (i < stage) continue;
        platform = &Copy(*platformTemplate, tower.Get());
        platform->SetActive(true);
        // Higher platforms are narrower, since fewer players reach them.
        platform->SetSize({1120 - 560 * float(i) / float(last), platform->Size().y});
        platform->SetAnchoredPosition(PlatformPosition(i, stage));
        SafeSetActive(platform->Find("goal"), i == last);
        platform->Find("number")->Get<platform::Text>()->SetText(i > stage && i < last ? std::to_string(i) : "");
        platform->SetAsFirstSibling(); // draws each platform behind the ones below it
    }
    tower->SetScale(stage == last ? 1.5f : 1); // the last stage shows only the top platform, enlarged
    std::vector<Node*> standingRunners;
    for (const int bot : Quest().BotInfo().BotsLeftAt(stage)) {
        standingRunners.push_back(&MakeRunner(bot, *platforms[size_t(stage)]));
        runners[bot] = standingRunners.back();
    }
    standingRunners.push_back(playerProfile->node.Get());
    PlaceRunners(*platforms[size_t(stage)], standingRunners, false);
}

/// Places the players in rows, each filled from the middle outwards. The last player in the list stands in front.
void ProgressionQuestView::PlaceRunners(Node& platform, const std::vector<Node*>& placedRunners, bool animate) {
    const int count = int(placedRunners.size()), rows = (count + maxInRow - 1) / maxInRow,
              perRow = (count + rows - 1) / rows;
    for (int i = 0; i < count; ++i) {
        const int fromLast = count - 1 - i, row = fromLast / perRow, indexInRow = fromLast % perRow;
        const int playersInRow = std::min(perRow, count - row * perRow);
        const float gap = std::min(124.f, (platform.Size().x - 100) / float(playersInRow));
        const float offsetSteps =
            float((indexInRow + 1) / 2) * (indexInRow % 2 == 0 ? -1.f : 1.f) - (playersInRow % 2 == 0 ? .5f : 0);
        const Vec2 target{offsetSteps * gap, float(row) * 74};
        Node& runner = *placedRunners[size_t(i)];
        runner.SetParent(&platform, animate ? platform::Keep::PlaceOnScreen : platform::Keep::Placement);
        if (!animate) {
            runner.SetAnchoredPosition(target);
            continue;
        }
        const platform::Seconds delay(i == count - 1 ? 0 : RandomBetween(.1, .6));
        MoveXTo(runner, target.x, {.length = 600ms, .ease = Ease::InOutQuad, .delay = delay});
        MoveYTo(runner, target.y, {.length = 600ms, .ease = Ease::OutBack, .delay = delay});
    }
}

// --- Animations

Task<void> ProgressionQuestView::PlayOpening() {
    co_await HowToPlayDialog::DisplayOnce(tutorialLayout, tutorialFlag);
    const InputLock lock(Scene());
    for (auto* seat : openingGrid->Children())
        if (mySeat->node != seat) DestroyNow(seat);
    WrapErrors(mySeat->InitAsMe());
    const int playerCount = Quest().GetConfig().total_players();
    std::vector<Node*> seats{mySeat->node.Get()};
    for (int i = 1; i < playerCount; ++i) {
        seats.push_back(&Copy(*botProfileTemplate, openingGrid.Get()));
        seats.back()->SetActive(true);
        LoadAnonIcon(*seats.back());
    }
    for (int arrivedPlayers = 1; arrivedPlayers <= playerCount; ++arrivedPlayers) {
        for (const auto& label : {totalPlayersLabel, playersText})
            SafeSetText(label, fmt::format("{}/{}", arrivedPlayers, playerCount));
        if (arrivedPlayers == playerCount) break;
        co_await platform::Wait(std::chrono::milliseconds(int(RandomBetween(20, 100))));
        LoadCannedAvatarIcon(Quest().AvatarNameOf(arrivedPlayers - 1), *seats[size_t(arrivedPlayers)]);
        PunchScale(*seats[size_t(arrivedPlayers)], {.2f, .2f, 0}, 250ms);
    }
    co_await platform::Wait(600ms);
    BuildTower(0);
    ShowButton();
    tower->GetUpwards<platform::OpacityGroup>()->opacity = 0;
    co_await stateSwitch->SetStateFade("active", 500ms);
}

Task<void> ProgressionQuestView::ShowLevelResult(bool mayShowAd) {
    if (mayShowAd) co_await game::FeatureHooks::ShowInterstitial("sky_quest");
    const int fromStage = Quest().SeenStage();
    const bool isLost = Quest().GetState().player_lost();
    // Animates the jump to the next platform, if there is one. There is none if an update of the content has removed
    // levels that the player has already won.
    if (fromStage < Quest().GetConfig().levels()) co_await AnimateJump(fromStage, isLost);
    if (!isLost) {
        co_await Enqueue(game::CreateProgressionQuestSetLastLevelCommand());
        if (Quest().Stage() != fromStage + 1) BuildTower(Quest().Stage());
    } else {
        if (RoundState() != QuestRoundState::Active) co_return; // the round's time is up, so the player cannot continue
        if (!co_await OfferQuestRevive()) co_return Back();
        BuildTower(Quest().Stage());
    }
    ShowRoundInfo();
    ShowButton();
}

Task<void> ProgressionQuestView::AnimateJump(int fromStage, bool isLost) {
    const InputLock lock(Scene());
    co_await platform::Wait(300ms);
    const int toStage = fromStage + 1;
    const Ref<Node> oldPlatform = platforms.at(size_t(fromStage)), nextPlatform = platforms.at(size_t(toStage));
    std::vector<Node*> survivors;
    for (const int bot : Quest().BotInfo().BotsLeftAt(toStage)) survivors.push_back(runners.at(bot).Get());
    if (!isLost) survivors.push_back(playerProfile->node.Get());
    PlaceRunners(*nextPlatform, survivors, true);
    co_await platform::Wait(1300ms);

    // The old platform falls, together with the eliminated players on it.
    const float tilt = RandomBetween(0, 1) < .5 ? 15.f : -15.f;
    MoveYTo(*oldPlatform, -900, {700ms, Ease::InCubic});
    RotateTo(*oldPlatform, tilt, {700ms, Ease::InCubic});
    co_await FadeTo(oldPlatform->GetOrAdd<platform::OpacityGroup>(), 0, {.length = 350ms, .delay = 350ms});
    if (isLost) { // takes the player's avatar off the falling platform and hides it until the player continues
        playerProfile->node->SetParent(tower.Get());
        playerProfile->node->SetActive(false);
    }
    DestroyNow(oldPlatform);
    for (int i = toStage; i < int(platforms.size()); ++i)
        MoveTo(*platforms[size_t(i)], PlatformPosition(i, toStage), {500ms, Ease::InOutQuad});
    co_await platform::Wait(500ms);
}

void ProgressionQuestView::OnPlayButtonClicked() { WrapErrors(Quest().PlayLevel()); }
void ProgressionQuestView::OnHelpClicked() { WrapErrors(HowToPlayDialog::Display(tutorialLayout)); }

Task<void> ProgressionQuestView::Claim() {
    const ReentrancyGuard guard(isClaiming);
    if (guard) co_await ClaimQuestPrize();
}

} // namespace client
