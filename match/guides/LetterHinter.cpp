#include "match/guides/LetterHinter.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/guides/TutorialDialogs.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

namespace {

constexpr Seconds idleForHint(10), idleForRules(25);
constexpr float minTimeLeftForHint = 5, minTimeLeftForRules = 10; // minimum seconds left in the turn
constexpr int maxTurnsWithHints = 9, maxMatchesWithRules = 9, turnsBetweenRules = 10;

bool AreRulesDue(const game::LivePlayer& player) {
    if (game::GetExperimentVariant(ExperimentNames::HowToPlayTutorialDialog01) < 1 ||
        game::CountStartedMatches(player) > maxMatchesWithRules)
        return false;
    const auto& turns = player.record.turn_counters();
    const auto turnsSinceRules = turns.find(game::TurnCounters::HowToPlayTutorial);
    return turnsSinceRules == turns.end() || turnsSinceRules->second >= turnsBetweenRules;
}

} // namespace

void LetterHinter::Describe(Description& d) {
    d.Bind<&LetterHinter::OffsetContainer, &LetterHinter::OuterCanvas, &LetterHinter::Hand, &LetterHinter::GhostLetter,
           &LetterHinter::GhostLetterString>();
}

void LetterHinter::OnCreated() {
    Model().changed.Add(*this, &LetterHinter::UpdateFromMatch);
    Part<TurnLetters>().letterPickedUp.Add(*this, &LetterHinter::RestartIdleTime);
    Part<TurnLetters>().letterPutDown.Add(*this, &LetterHinter::RestartIdleTime);
}

void LetterHinter::UpdateFromMatch() {
    if (Model().Phase() != MatchPhase::Playing) {
        Cancel();
        idleSince.reset();
    } else if (!idleSince) {
        RestartIdleTime();
    }
}

void LetterHinter::RestartIdleTime() {
    idleSince = MainLoop::Get().RealTime();
    Cancel();
}

void LetterHinter::Cancel() {
    if (!hintedGameTile) return;
    hintedGameTile->ToggleFTUEHighlight(false);
    hintedGameTile = nullptr;
    StopTweensWithin(*OuterCanvas->node);
    FadeTo(*OuterCanvas, 0, {Seconds(.5)}).OnComplete([canvas = OuterCanvas] { canvas->node->SetActive(false); });
}

bool LetterHinter::CanShowHint() const {
    return GameState::Player && Part<MatchTimer>().IsTicking() && !hintedGameTile &&
           !HomeEntries::Get().isTutorialRunning() && !ServiceLocator::UI->IsDialogOpen();
}

void LetterHinter::OnFrame() {
    if (!idleSince) return;
    if (hintedGameTile && ServiceLocator::UI->IsDialogOpen()) Cancel();
    // During a lesson, the player reads and needs no hint. So the idle time begins after the lesson.
    if (HomeEntries::Get().isTutorialRunning()) idleSince = MainLoop::Get().RealTime();
    const Seconds idle = MainLoop::Get().RealTime() - *idleSince;
    if (idle <= idleForHint || !CanShowHint()) return;
    const float secondsLeft = Model().Turn().TimeRemaining;
    if (game::GetExperimentVariant(ExperimentNames::TutorialLetterHinter) >= 1 && secondsLeft > minTimeLeftForHint &&
        game::TotalTurnsAndFTUETurns(*GameState::Player) <= maxTurnsWithHints)
        DoLetterHint();
    else if (idle > idleForRules && secondsLeft >= minTimeLeftForRules && AreRulesDue(*GameState::Player))
        WrapErrors(DoHowToPlayAutoPop());
}

void LetterHinter::DoLetterHint() {
    auto tray = Part<TurnLetters>().LettersIn(LetterPlace::Tray);
    const auto first = std::ranges::min_element(tray, {}, [](const auto& letter) { return letter->place.slot; });
    if (first == tray.end()) return;
    for (auto* tile : Part<BoardLayout>().Tiles())
        if (tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() && tile->IsAnswer((*first)->Letter()))
            hintedGameTile = *tile; // no `break`: the hint uses the last matching cell
    if (hintedGameTile) WrapErrors(PlayHint(*first));
}

Task<void> LetterHinter::PlayHint(Ref<QuibbletsPlaceableLetter> letter) {
    const auto target = hintedGameTile;
    const auto isHintOver = [&] { return hintedGameTile != target || !target || !letter; };
    Node& hintNode = *OuterCanvas->node;
    Node& handNode = *OffsetContainer;
    GhostLetterString->SetText(ToUpper(letter->Letter()));
    while (!isHintOver()) {
        StopTweensWithin(hintNode);
        hintNode.SetActive(true);
        hintNode.SetWorldPosition(letter->node->WorldPosition());
        OuterCanvas->opacity = GhostLetter->opacity = 0;
        Hand->opacity = 1;
        handNode.SetAnchoredPosition({200, -200});
        handNode.SetScale(1.1f);
        const Timing fadeIn{Seconds(.3)};
        MoveTo(handNode, {0, 0}, fadeIn);
        ScaleTo(handNode, 1, fadeIn);
        co_await FadeTo(*OuterCanvas, 1, fadeIn);
        if (isHintOver()) co_return;
        target->ToggleFTUEHighlight(true);
        co_await Wait(std::chrono::milliseconds(400));
        if (isHintOver()) co_return;
        GhostLetter->opacity = .6f;
        const Vec3 offset = target->node->WorldPosition() - hintNode.WorldPosition();
        const float distanceShare = std::min((offset.x * offset.x + offset.y * offset.y) / 25, 1.f);
        co_await MoveInWorldTo(hintNode, target->node->WorldPosition(),
                               {Seconds(distanceShare * .75 + .5), Ease::Linear});
        co_await Wait(std::chrono::milliseconds(250));
        if (isHintOver()) co_return;
        FadeTo(*GhostLetter, 0, {Seconds(.5)});
        co_await FadeTo(*Hand, 0, {Seconds(.5)});
        co_await Wait(std::chrono::milliseconds(1500));
    }
}

Task<void> LetterHinter::DoHowToPlayAutoPop() {
    const auto hold = Part<MatchTimer>().PauseClock();
    RestartIdleTime();
    co_await Enqueue(game::CreateResetTurnCounterCommand(game::TurnCounters::HowToPlayTutorial));
    co_await DragTutorialDialog::Display();
    RestartIdleTime();
}

} // namespace client
