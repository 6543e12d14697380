#include "match/flow/SurvivorTurn.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/ScoringSpotlight.h"
#include "match/board/TurnLetters.h"
#include "match/presentation/SubmittedLetters.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/rules/MatchHooks.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ease;
using platform::Task;

void SurvivorTurn::Describe(platform::Description& d) {
    d.Bind<&SurvivorTurn::SurvivorHudContainer, &SurvivorTurn::SurvivorModeObjectiveLabel,
           &SurvivorTurn::SurvivorResultContainer, &SurvivorTurn::SurvivorResultState, &SurvivorTurn::HeaderSwitch,
           &SurvivorTurn::RoundLabel, &SurvivorTurn::PlayersLeftLabel>();
}

void SurvivorTurn::OnCreated() { Model().changed.Add(*this, &SurvivorTurn::UpdateFromMatch); }

void SurvivorTurn::UpdateFromMatch() {
    const int goal = LettersGoal();
    SurvivorHudContainer->SetActive(goal > 0);
    const std::string header = goal > 0 ? "round" : "match";
    if (HeaderSwitch->State() != header) HeaderSwitch->SetState(header);
    if (goal > 0) {
        SurvivorModeObjectiveLabel->SetText(
            Loc::alize("survivor_round_goal_notime", {{"letters", FormatNumber(goal)}}));
        const auto& state = GameState::Player->record.survivor_mode_state();
        const auto* tuning = ET::Find<game::SurvivorModeComponent>(game::KnownETs::FeatureSurvivorMode);
        const int rounds = tuning ? tuning->round_tuning_size() : 0;
        RoundLabel->SetText(fmt::format("{}/{}", std::min(state.round_index() + 1, rounds), rounds));
        PlayersLeftLabel->SetText(FormatNumber(state.players_remaining()));
    }
    if (Model().Phase() == MatchPhase::Idle) SurvivorResultContainer->node->SetActive(false);
}

int SurvivorTurn::LettersGoal() const {
    const bool isSurvivor = Model().Match().LocalType == game::LocalMatchType::SurvivorMode;
    return isSurvivor && GameState::Player ? GameState::Player->record.survivor_mode_state().letters_goal() : 0;
}

Task<void> SurvivorTurn::BeginRound() {
    const int seconds = co_await MatchHooks::BeginSurvivorRound();
    Part<TurnIntro>().Reset(false);
    if (seconds > 0) Part<MatchTimer>().SetTime(seconds);
}

Task<void> SurvivorTurn::PopSurvivorLettersSubmit() {
    const auto hold = Part<MatchTimer>().PauseClock();
    co_await AlertDialog::Display(Loc::alize(game::Embedded, "survivor_mode"),
                                  Loc::alize("survivor_submit_body", {{"num", FormatNumber(LettersGoal())}}));
}

Task<void> SurvivorTurn::BeginSurvivorModeEndTurn() {
    SubmittedLetters submitted(Part<TurnLetters>());
    auto state = Model().State();
    const auto scored = ScoreTurn(state, Model().MyPlayerId(), submitted.placements);
    submitted.AddReturned(scored.wrongIndices);
    const auto slots = ApplyTurn(state, scored, submitted.tray);
    const auto right = submitted.Views(scored.correctIndices);
    const int correctCount = int(right.size());
    const bool hasSurvived = correctCount >= LettersGoal();

    auto& stage = Part<ScoringSpotlight>();
    const auto restoreStage = stage.RestoreOnExit();
    std::vector<QuibbletsGameTile*> cells;
    for (const auto& placed : submitted.placements) cells.push_back(Part<BoardLayout>().TileAt(placed.cell));
    stage.HighlightCells(std::move(cells));
    co_await platform::Wait(500ms);
    if (!scored.wrongIndices.empty()) {
        co_await platform::Wait(250ms);
        co_await Part<TurnScoreAnimation>().ReturnLetters(submitted.ViewsWithSlots(scored.wrongIndices, slots));
    }
    if (correctCount > 0) PlayClip("LetterScoreCorrect");
    std::vector<Task<void>> markAnimations;
    for (const auto& letter : right)
        if (letter) markAnimations.push_back(letter->ShowSurvivorCorrect());
    co_await AllOf(std::move(markAnimations));
    co_await ShowResult(hasSurvived);
    if (MatchHooks::EndSurvivorRound) co_await MatchHooks::EndSurvivorRound(hasSurvived, correctCount);
}

Task<void> SurvivorTurn::ShowResult(bool hasSurvived) {
    auto& panel = *SurvivorResultContainer;
    SurvivorResultState->SetState(hasSurvived ? "won" : "lost");
    panel.node->SetActive(true);
    panel.node->SetAnchoredPosition({panel.node->AnchoredPosition().x, 0});
    panel.opacity = 0;
    MoveYTo(*panel.node, 60, {500ms, Ease::OutCubic});
    co_await FadeTo(panel, 1, {500ms, Ease::OutCubic});
    co_await platform::Wait(500ms);
    co_await FadeTo(panel, 0, {500ms, Ease::OutCubic});
    panel.node->SetActive(false);
}

} // namespace client
