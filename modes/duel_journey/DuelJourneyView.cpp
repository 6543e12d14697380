#include "modes/duel_journey/DuelJourneyView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/QuibbletsGameboard.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Ref;
using platform::Seconds;
using platform::Task;
using platform::Vec2;

namespace {

constexpr const char* screenId = "DuelJourney";
constexpr float levelSpacing = 262, sideOffset = 292, padding = 24; // sizes in layout units

/// Returns the centre of a level, relative to the middle of the path's upper edge.
Vec2 LevelPosition(int level, int opponents, int progress) {
    const float x = level == progress ? 0 : level % 2 == 1 ? sideOffset : -sideOffset;
    return {x, -padding - (float(opponents - 1 - level) + .5f) * levelSpacing};
}

template <class T> Ref<T> AddCopy(const Ref<T>& original, std::vector<Ref<T>>& copies) {
    platform::Node& copy = platform::Copy(*original->node, original->node->Parent());
    return copies.emplace_back(copy.template Get<T>());
}

} // namespace

// --- An opponent

void DuelJourneyListItem::Describe(platform::Description& d) {
    d.Bind<&DuelJourneyListItem::itemStateSwitch, &DuelJourneyListItem::difficultyStateSwitch,
           &DuelJourneyListItem::iconContainer, &DuelJourneyListItem::nameText, &DuelJourneyListItem::levelText,
           &DuelJourneyListItem::OnClicked>();
}

void DuelJourneyListItem::Setup(int level, const JourneyLevel& opponent, int progress) {
    levelIndex = level;
    const bool isCurrent = level == progress;
    itemStateSwitch->SetState(isCurrent ? "current" : level < progress ? "completed" : "locked");
    node->SetSize({isCurrent ? 1100.f : 560.f, isCurrent ? 230.f : 200.f});
    const std::string difficulty = ET::GetName(opponent.botDifficultyEtid);
    difficultyStateSwitch->node->SetActive(difficultyStateSwitch->HasState(difficulty));
    if (difficultyStateSwitch->HasState(difficulty)) difficultyStateSwitch->SetState(difficulty);
    SafeSetText(nameText, opponent.opponentName);
    SafeSetText(levelText, game::General, "level_label", {{"levelNum", std::to_string(level + 1)}});
    if (std::exchange(loadedIcon, opponent.opponentIcon) == opponent.opponentIcon) return;
    if (loadedIconObj) DestroyNow(loadedIconObj);
    loadedIconObj = LoadCannedAvatarIcon(opponent.opponentIcon, *iconContainer);
}

// --- The map

void DuelJourneyView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    using View = DuelJourneyView;
    d.Bind<&View::backgroundImage, &View::finalWordmasterText, &View::bossMessageText, &View::bossLevelText,
           &View::playLevelText, &View::boss, &View::bossRewardObj, &View::playButton, &View::bossStateSwitch,
           &View::hardModeStateSwitch, &View::lifeHeartTemplate, &View::timeLeftText, &View::listItemTemplate>();
    d.Bind<&View::scrollView, &View::listContainer, &View::lineTemplate, &View::OnPlayClicked, &View::OnHelpClicked>();
}

Task<void> DuelJourneyView::Open(std::string source) {
    StatsSource = std::move(source);
    BaseScene* scene = ServiceLocator::UI->ActiveScene();
    if (!scene) co_return;
    // When opened from a match, the screen's back button must not return to the match.
    co_await scene->ShowScreenAsync(screenId, false, ShownBoard() != nullptr);
}

void DuelJourneyView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    LeaveWhenRunEnds(*this, [] { return DuelJourneys().CurrentRun(); });
    if (!GameState::Player || !DuelJourneys().GetEventInstance()) return;
    Feature::MarkOpened(game::KnownETs::FeatureDuelJourney);
    WrapErrors(DuelJourneys().SetSeenCurrentEvent());
    Layout();
    if (!back) scrollView->SetNormalizedPosition({0, 1});
}

void DuelJourneyView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (!back) DuelJourneys().LogDuelJourneyEnter(StatsSource);
    WrapErrors(OfferRevive());
    if (!back) WrapErrors(ScrollToLevel());
}

void DuelJourneyView::OnHidding(bool back) {
    ScreenView::OnHidding(back);
    scrolling.Stop();
}

void DuelJourneyView::OnFrame() {
    if (scrollView->IsDragged()) scrolling.Stop();
}

void DuelJourneyView::Layout() {
    const auto journey = DuelJourneys().GetState();
    const int levels = int(DuelJourneys().GetLevels().size());
    hardModeStateSwitch->SetState(journey.hard_mode() ? "hard" : "normal");
    timeLeftText->Show({.End = DuelJourneys().GetEventInstance()->endsOn,
                        .TextKey = "duel_journey_time_left",
                        .Format = &TimeLeftLabel::TwoParts});
    playButton->SetActive(journey.progress() < levels);
    SafeSetText(playLevelText, game::General, "journey_play_level",
                {{"levelNum", std::to_string(journey.progress() + 1)}});
    LayoutBoss();
    LayoutHearts();
    LayoutPath();
}

void DuelJourneyView::LayoutBoss() {
    const auto& character = DuelJourneys().GetBossCharacter();
    const auto journey = DuelJourneys().GetState();
    const int levels = int(DuelJourneys().GetLevels().size());
    const bool isComplete = journey.progress() >= levels;
    if (!character.bkg().empty()) (void)platform::ReadValue(character.bkg(), backgroundImage->texture);
    SafeSetText(finalWordmasterText, game::General, "duel_journey_wordmaster", {{"name", BossName(character.name())}});
    SafeSetText(bossLevelText, game::General, "level_label", {{"levelNum", std::to_string(levels)}});
    SafeSetText(bossMessageText, Loc::alize(isComplete ? character.won_text() : character.in_progress_text()));
    bossStateSwitch->SetState(isComplete ? "complete" : journey.progress() == levels - 1 ? "current" : "locked");
    bossRewardObj->SetActive(!isComplete);
    boss->Setup(character, journey.hard_mode());
}

void DuelJourneyView::LayoutHearts() {
    const int total = DuelJourneys().GetTotalLives(), left = DuelJourneys().GetState().lives_left();
    while (int(lifeHeartInstances.size()) < total) AddCopy(lifeHeartTemplate, lifeHeartInstances);
    for (int i = 0; i < int(lifeHeartInstances.size()); ++i) {
        lifeHeartInstances[size_t(i)]->node->SetActive(i < total);
        lifeHeartInstances[size_t(i)]->SetState(i < left ? "full" : "empty");
    }
}

void DuelJourneyView::LayoutPath() {
    const auto& levels = DuelJourneys().GetLevels();
    const int opponents = std::max(0, int(levels.size()) - 1), progress = DuelJourneys().GetState().progress();
    while (int(listItems.size()) < opponents) {
        lines.emplace_back(platform::Copy(*lineTemplate, lineTemplate->Parent()));
        AddCopy(listItemTemplate, listItems)->OnSelected = [this](int level) { OnItemSelected(level); };
    }
    listContainer->SetSize({listContainer->Size().x, 2 * padding + float(opponents) * levelSpacing});
    for (int i = 0; i < int(listItems.size()); ++i) {
        auto& item = *listItems[size_t(i)];
        platform::Node& line = *lines[size_t(i)];
        item.node->SetActive(i < opponents);
        line.SetActive(i < opponents);
        if (i >= opponents) continue;
        item.Setup(i, levels[size_t(i)], progress);
        const Vec2 from = LevelPosition(i, opponents, progress);
        // The last line leads up to the boss.
        const Vec2 to = i + 1 < opponents ? LevelPosition(i + 1, opponents, progress) : Vec2{0, 0};
        item.node->SetAnchoredPosition(from);
        line.SetAnchoredPosition({(from.x + to.x) / 2, (from.y + to.y) / 2});
        line.SetSize({std::hypot(to.x - from.x, to.y - from.y), line.Size().y});
        line.SetAngle(std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi_v<float>);
    }
    for (const auto& item : listItems) item->node->SetAsLastSibling(); // draws the opponents above the lines
}

Task<void> DuelJourneyView::OfferRevive() {
    const ReentrancyGuard guard(isOfferingRevive);
    if (!guard || !DuelJourneys().HasPlayableDuelJourney() || DuelJourneys().GetState().lives_left() > 0) co_return;
    const bool isRevived = co_await DuelJourneyOutOfLivesDialog::Display();
    if (!DuelJourneys().GetEventInstance()) co_return;
    Layout();
    if (isRevived) WrapErrors(ScrollToLevel());
}

Task<void> DuelJourneyView::ScrollToLevel() {
    constexpr float fullScrollSeconds = 1.5, fullScrollLevels = 14;
    co_await platform::Wait(std::chrono::milliseconds(500));
    const int opponents = int(DuelJourneys().GetLevels().size()) - 1, progress = DuelJourneys().GetState().progress();
    const int levelsAbove = opponents - 1 - progress;
    const float scrollRange = listContainer->Size().y - scrollView->node->Size().y;
    if (levelsAbove < 0 || scrollRange <= 0 || scrollView->IsDragged()) co_return;
    const float target = -LevelPosition(progress, opponents, progress).y - scrollView->node->Size().y / 2;
    scrolling = platform::TweenValue(
        *scrollView, [this] { return scrollView->NormalizedPosition().y; },
        [this](float y) { scrollView->SetNormalizedPosition({0, y}); }, 1 - std::clamp(target / scrollRange, 0.f, 1.f),
        {Seconds(float(levelsAbove) / fullScrollLevels * fullScrollSeconds), platform::Ease::InOutQuad});
}

/// Plays the level if it is the current one. Other levels cannot be played.
void DuelJourneyView::OnItemSelected(int level) {
    if (level == DuelJourneys().GetState().progress()) OnPlayClicked();
}

void DuelJourneyView::OnPlayClicked() {
    if (!Scene().InputEnabled() || !DuelJourneys().HasPlayableDuelJourney()) return;
    if (DuelJourneys().GetState().lives_left() > 0)
        WrapErrors(DuelJourneys().PlayLevel());
    else
        WrapErrors(OfferRevive());
}

void DuelJourneyView::OnHelpClicked() {
    WrapErrors(HowToPlayDialog::Display("UI/DuelJourney/DuelJourneyTutorialDialog"));
}

} // namespace client
