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

constexpr const char* tutorial = "UI/ProgressionQuest/ProgressionQuestTutorialDialog";
constexpr const char* tutorialFlag = "ProgressionQuestTutorialDialog_Seen";

constexpr int maxInRow = 9; // maximum number of players in one row on a platform

bool HasActiveQuest() { return ServiceLocator::ProgressionQuest && Quest().IsActive(); }
Run CurrentRun() { return ServiceLocator::ProgressionQuest ? Quest().CurrentRun() : Run(); }
/// Whether a level was won or lost since the tower was last shown.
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
    // No countdown for a won prize, which does not expire.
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

/// Returns a platform's position. The remaining platforms are centred vertically. If several rows of players stand on
/// the lowest platform, those above it are moved up.
Vec2 ProgressionQuestView::PlatformPosition(int platform, int stage) const {
    constexpr float maxGap = 420, topMargin = 260; // maximum distance between platforms; space above the highest one
    const int left = Quest().GetConfig().levels() - stage;
    const float crowd = left > 0 ? float(Quest().BotInfo().BotsLeftAt(stage).size() / maxInRow) * 84 : 0;
    const float height = tower->Size().y - topMargin - crowd,
                step = std::min(maxGap, height / float(std::max(1, left)));
    return {0, (height - step * float(left)) / 2 + step * float(platform - stage) + (platform > stage ? crowd : 0)};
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
    LoadCannedAvatarIcon(Quest().PictureOf(bot), runner);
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
    tower->SetScale(stage == last ? 1.5f : 1); // enlarges the last platform, where the winners stand
    std::vector<Node*> standing;
    for (const int bot : Quest().BotInfo().BotsLeftAt(stage)) {
        standing.push_back(&MakeRunner(bot, *platforms[size_t(stage)]));
        runners[bot] = standing.back();
    }
    standing.push_back(playerProfile->node.Get());
    PlaceRunners(*platforms[size_t(stage)], standing, false);
}

/// Places the players in rows, each filled from the middle outwards. The last player in the list stands in front.
void ProgressionQuestView::PlaceRunners(Node& platform, const std::vector<Node*>& placedRunners, bool animate) {
    const int count = int(placedRunners.size()), rows = (count + maxInRow - 1) / maxInRow,
              perRow = (count + rows - 1) / rows;
    for (int i = 0; i < count; ++i) {
        const int fromLast = count - 1 - i, row = fromLast / perRow, indexInRow = fromLast % perRow;
        const int inRow = std::min(perRow, count - row * perRow);
        const float gap = std::min(124.f, (platform.Size().x - 100) / float(inRow));
        const float steps =
            float((indexInRow + 1) / 2) * (indexInRow % 2 == 0 ? -1.f : 1.f) - (inRow % 2 == 0 ? .5f : 0);
        const Vec2 target{steps * gap, float(row) * 74};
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
    co_await HowToPlayDialog::DisplayOnce(tutorial, tutorialFlag);
    const InputLock lock(Scene());
    for (auto* seat : openingGrid->Children())
        if (mySeat->node != seat) DestroyNow(seat);
    WrapErrors(mySeat->InitAsMe());
    const int total = Quest().GetConfig().total_players();
    std::vector<Node*> seats{mySeat->node.Get()};
    for (int i = 1; i < total; ++i) {
        seats.push_back(&Copy(*botProfileTemplate, openingGrid.Get()));
        seats.back()->SetActive(true);
        LoadAnonIcon(*seats.back());
    }
    for (int found = 1; found <= total; ++found) {
        for (const auto& label : {totalPlayersLabel, playersText})
            SafeSetText(label, fmt::format("{}/{}", found, total));
        if (found == total) break;
        co_await platform::Wait(std::chrono::milliseconds(int(RandomBetween(20, 100))));
        LoadCannedAvatarIcon(Quest().PictureOf(found - 1), *seats[size_t(found)]);
        PunchScale(*seats[size_t(found)], {.2f, .2f, 0}, 250ms);
    }
    co_await platform::Wait(600ms);
    BuildTower(0);
    ShowButton();
    tower->GetUpwards<platform::OpacityGroup>()->opacity = 0;
    co_await stateSwitch->SetStateFade("active", 500ms);
}

Task<void> ProgressionQuestView::ShowLevelResult(bool allowsPrompt) {
    if (allowsPrompt) co_await game::FeatureHooks::ShowInterstitial("sky_quest");
    const int from = Quest().SeenStage();
    const bool isLost = Quest().GetState().player_lost();
    // If the content now has fewer levels than the player has won, there is no higher platform to jump to.
    if (from < Quest().GetConfig().levels()) co_await AnimateJump(from, isLost);
    if (!isLost) {
        co_await Enqueue(game::CreateProgressionQuestSetLastLevelCommand());
        if (Quest().Stage() != from + 1) BuildTower(Quest().Stage());
    } else {
        if (RoundState() != QuestRoundState::Active) co_return; // the round's time is up, so the player cannot continue
        if (!co_await OfferQuestRevive()) co_return Back();
        BuildTower(Quest().Stage());
    }
    ShowRoundInfo();
    ShowButton();
}

Task<void> ProgressionQuestView::AnimateJump(int from, bool isLost) {
    const InputLock lock(Scene());
    co_await platform::Wait(300ms);
    const int to = from + 1;
    const Ref<Node> old = platforms.at(size_t(from)), next = platforms.at(size_t(to));
    std::vector<Node*> survivors;
    for (const int bot : Quest().BotInfo().BotsLeftAt(to)) survivors.push_back(runners.at(bot).Get());
    if (!isLost) survivors.push_back(playerProfile->node.Get());
    PlaceRunners(*next, survivors, true);
    co_await platform::Wait(1300ms);

    // The old platform falls, together with the eliminated players on it.
    const float tilt = RandomBetween(0, 1) < .5 ? 15.f : -15.f;
    MoveYTo(*old, -900, {700ms, Ease::InCubic});
    RotateTo(*old, tilt, {700ms, Ease::InCubic});
    co_await FadeTo(old->GetOrAdd<platform::OpacityGroup>(), 0, {.length = 350ms, .delay = 350ms});
    if (isLost) { // takes the player's avatar off the falling platform and hides it until the player continues
        playerProfile->node->SetParent(tower.Get());
        playerProfile->node->SetActive(false);
    }
    DestroyNow(old);
    for (int i = to; i < int(platforms.size()); ++i)
        MoveTo(*platforms[size_t(i)], PlatformPosition(i, to), {500ms, Ease::InOutQuad});
    co_await platform::Wait(500ms);
}

void ProgressionQuestView::OnPlayButtonClicked() { WrapErrors(Quest().PlayLevel()); }
void ProgressionQuestView::OnHelpClicked() { WrapErrors(HowToPlayDialog::Display(tutorial)); }

Task<void> ProgressionQuestView::Claim() {
    const ReentrancyGuard guard(isClaiming);
    if (guard) co_await ClaimQuestPrize();
}

} // namespace client
