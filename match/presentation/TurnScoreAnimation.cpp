#include "match/presentation/TurnScoreAnimation.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/ViewEventBus.h"
#include "levels/LetterBag.h"
#include "match/board/BoardLayout.h"
#include "match/board/BoardZoom.h"
#include "match/board/EventBars.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/ScoringSpotlight.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnLine.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

namespace {

const Log showLog("client.QuibbletsGameboard");
constexpr double lastTurnSeconds = 1.4;
/// Normal speed of the animations that show the points of a turn, as a factor. In an experiment, the player's own turns
/// can use 1 instead.
constexpr float defaultSpeed = 2.4f;

} // namespace

void TurnScoreAnimation::Describe(Description& d) {
    d.Bind<&TurnScoreAnimation::TurnCompleteSplash, &TurnScoreAnimation::TurnCompleteLabel,
           &TurnScoreAnimation::PerfectTurnCelebration, &TurnScoreAnimation::LeaguePointsTrophyGroup,
           &TurnScoreAnimation::LeaguePointsAwarded>();
}

void TurnScoreAnimation::OnCreated() {
    Part<TurnLetters>().letterPickedUp.Add(*this, &TurnScoreAnimation::ClearRecentHighlights);
}

bool TurnScoreAnimation::IsSumShownFirst() const {
    return game::GetExperimentVariant(ExperimentNames::EndTurnSequence01) > 0 && !Model().Match().IsMiniMatch();
}

float TurnScoreAnimation::SpeedOf(const game::QuibbletTurn& turn, float normalSpeed) const {
    const auto& model = Model();
    const bool isEndNear =
        model.IsReplyDue() && game::IsNextTurnLast(model.State(), model.MyPlayerId(), model.IsStealingAllowed());
    if (!model.Match().IsComplete() && !isEndNear) return normalSpeed;
    double secondsAtSpeedOne = 2 + .2 * turn.letters_placed_size(); // estimated length of the animation
    for (const auto& reason : game::ReasonsOf(turn))
        secondsAtSpeedOne +=
            reason.kind == game::TurnReason::Word ? .5 + .07 * double(game::LettersOf(reason.word).size()) : 1.2;
    return std::max(normalSpeed, float(secondsAtSpeedOne / lastTurnSeconds));
}

void TurnScoreAnimation::Reset() {
    auto& pace = Part<TurnPace>();
    pace.ResetSpeed();
    pace.ShowFastForward(false);
    Part<ScoringSpotlight>().Reset();
    StopTweensWithin(*TurnCompleteSplash->node);
    TurnCompleteSplash->node->SetActive(false);
    PerfectTurnCelebration->SetActive(false);
    StopTweensWithin(*LeaguePointsTrophyGroup->node);
    LeaguePointsTrophyGroup->node->SetActive(false);
    ClearRecentHighlights();
}

void TurnScoreAnimation::ClearRecentHighlights() {
    for (auto* tile : Part<BoardLayout>().Tiles()) tile->ClearRecentHighlight();
}

Task<void> TurnScoreAnimation::ShowTurnCompleteSplash() {
    const auto& pace = Part<TurnPace>();
    auto& splash = *TurnCompleteSplash;
    const bool isTimeUp = Part<MatchTimer>().HasTimedOut();
    TurnCompleteLabel->SetText(Loc::alize(game::General, isTimeUp ? "turn_time_over" : "turn_complete"));
    splash.node->SetActive(true);
    splash.opacity = 0;
    splash.node->SetScale(.7f);
    ScaleTo(*splash.node, 1, {pace.Duration(.3), Ease::OutBack});
    co_await FadeTo(splash, 1, {pace.Duration(.3)});
    co_await pace.Pause(500);
    co_await FadeTo(splash, 0, {pace.Duration(.3)});
    splash.node->SetActive(false);
}

Task<void> TurnScoreAnimation::ShowLetters(std::vector<Ref<QuibbletsPlaceableLetter>> correctLetters,
                                           bool doLettersScore) {
    auto& pace = Part<TurnPace>();
    const std::int64_t me = Model().MyPlayerId();
    pace.BeginAnimation();
    for (const auto& letter : correctLetters) {
        if (!letter) continue;
        auto& tile = *Part<BoardLayout>().TileAt(letter->place.cell);
        tile.SetAsSolved(QuibbletsGameTile::Owner::Me);
        WrapErrors(tile.PlaySeasonalFound());
        PlayClip("LetterScoreCorrect");
        WrapErrors(letter->PlayCorrectSequence(pace.Speed()));
        if (doLettersScore)
            FlyPoints(me, {.kind = game::TurnReason::Letters, .points = 1}, EndTurnScoreFlyup::Letter,
                      {Part<ScoringSpotlight>().PositionBeside(tile)});
        co_await pace.Pause(170);
    }
    if (!correctLetters.empty()) co_await pace.Pause(250);
    for (const auto& letter : correctLetters) Part<TurnLetters>().Remove(letter);
}

Task<void> TurnScoreAnimation::ShowLeaguePoints(int letterCount) {
    const int points = Model().Match().IsWackyMode()
                           ? 0
                           : game::FeatureHooks::GetLeaguePointsForAction(MatchHooks::CorrectLetterAction, letterCount);
    // League points are not shown before leagues have been explained.
    const bool areLeaguesExplained = game::GetExperimentVariant(ExperimentNames::FtueDetails) != 1 ||
                                     game::GetFlag(*GameState::Player, "LeaguesTutorialAutoPrompt", 0) == 1;
    if (points < 1 || !areLeaguesExplained) co_return;
    const auto& pace = Part<TurnPace>();
    auto& trophyGroup = *LeaguePointsTrophyGroup;
    LeaguePointsAwarded->SetText("+" + FormatNumber(points));
    co_await pace.Pause(900); // until then, the "turn complete" message covers the points
    trophyGroup.node->SetActive(true);
    trophyGroup.opacity = 0;
    co_await FadeTo(trophyGroup, 1, {pace.Duration(.5)});
    co_await pace.Pause(1000);
    co_await FadeTo(trophyGroup, 0, {pace.Duration(.5)});
    trophyGroup.node->SetActive(false);
}

Task<void> TurnScoreAnimation::ReturnLetters(std::vector<ReturnedLetter> wrongLetters) {
    const auto& pace = Part<TurnPace>();
    for (const auto& [letter, slot] : wrongLetters) {
        if (letter) co_await letter->PlayIncorrectSequence(pace.Speed());
        if (!letter) co_return; // the player has left
        co_await Part<TurnLetters>().ReturnToTray(*letter, slot, pace.Speed());
    }
    if (!wrongLetters.empty()) co_await pace.Pause(250);
}

void TurnScoreAnimation::FlyPoints(std::int64_t player, const game::TurnReason& reason,
                                   EndTurnScoreFlyup::ScoreType type, const std::vector<Vec3>& startPositions) {
    auto& scores = Part<QuibbletsScoreDisplay>();
    const bool isSumShownFirst = IsSumShownFirst();
    int remainingPoints = reason.points;
    for (size_t i = 0; i < startPositions.size(); ++i) {
        const int points = remainingPoints / int(startPositions.size() - i);
        remainingPoints -= points;
        Part<ScoringSpotlight>().FlyScore(
            startPositions[i],
            {.Type = type, .Score = points, .Mult = reason.factors.empty() ? 0.f : float(reason.factors.front())},
            isSumShownFirst ? Part<TurnLine>().SumNode() : scores.ScoreNodeOf(player), [=, display = Ref(scores)] {
                if (!isSumShownFirst && display) display->TickScoreUp(player, points);
            });
    }
}

Task<void> TurnScoreAnimation::ShowWord(std::int64_t player, game::TurnReason reason) {
    const auto& pace = Part<TurnPace>();
    const auto& hints = Model().State().hints();
    const auto word = std::ranges::find_if(hints, [&](const auto& hint) {
        return hint.answer() == reason.word && game::Cell{hint.row(), hint.col()} == reason.cell;
    });
    Part<TurnLine>().AddReason(reason);
    PlayClip("LetterScoreWordBonus");
    PlayExpression(HapticsExpression::ImpactLight);
    if (word == hints.end()) {
        showLog.Error("Failed to find tiles for the word {}", reason.word);
        co_return;
    }
    auto& stage = Part<ScoringSpotlight>();
    stage.HighlightWord(*word);
    FlyPoints(player, reason, EndTurnScoreFlyup::Word, {stage.PositionBeside(*word)});
    const auto progress = Part<EventBars>().GrowWithWord(int(game::LettersOf(reason.word).size()));
    for (auto* tile : Part<BoardLayout>().TilesOf(*word)) {
        WrapErrors(tile->PlayWordComplete(pace.Speed()));
        co_await pace.Pause(70);
    }
    co_await pace.Pause(500);
    co_await progress;
}

Task<void> TurnScoreAnimation::ShowBonusCell(std::int64_t player, game::TurnReason reason) {
    auto* tile = Part<BoardLayout>().TileAt(reason.cell);
    if (!tile) co_return;
    const bool isMultiplier = reason.kind == game::TurnReason::Multiplier;
    PlayClip(isMultiplier ? "LetterScoreMultiplierBonus" : "LetterScoreTileBonus");
    Part<TurnLine>().AddReason(reason);
    auto& stage = Part<ScoringSpotlight>();
    stage.HighlightCells({tile});
    if (IsSumShownFirst())
        WrapErrors(stage.PlayMiddleLabel(
            Loc::alize(game::General, isMultiplier ? "end_turn_multiplier_label" : "end_turn_bonus_label")));
    FlyPoints(player, reason, isMultiplier ? EndTurnScoreFlyup::Multiplier : EndTurnScoreFlyup::Bonus,
              {stage.PositionBeside(*tile)});
    const auto progress = Part<EventBars>().GrowWithBonus();
    co_await Part<TurnPace>().Pause(isMultiplier ? 1100 : 800);
    co_await progress;
}

Task<void> TurnScoreAnimation::ShowPerfectTurn(std::int64_t player, game::TurnReason reason) {
    PlayClip("LetterScoreTrayBonus");
    Part<TurnLine>().AddReason(reason);
    auto& stage = Part<ScoringSpotlight>();
    const bool isSpedUp = Part<TurnPace>().Speed() > defaultSpeed;
    if (!isSpedUp) co_await stage.AwaitFlights(); // waits, so that no flying points cross the text
    stage.HighlightCells({});
    PerfectTurnCelebration->SetActive(false); // deactivated first, since the effect starts only when it is activated
    PerfectTurnCelebration->SetActive(true);
    WrapErrors(stage.PlayMiddleLabel(Loc::alize(game::General, "turn_perfect")));
    std::vector<Vec3> startPositions;
    if (player == Model().MyPlayerId())
        for (const auto& slot : Part<QuibbletLetterTray>().Slots) startPositions.push_back(slot->WorldPosition());
    else
        startPositions.push_back(stage.Middle());
    FlyPoints(player, reason, EndTurnScoreFlyup::PerfectTurn, startPositions);
    co_await Part<TurnPace>().Pause(1400);
    const bool isCelebrated = player == Model().MyPlayerId() && !Model().Match().IsWackyMode();
    if (!isCelebrated || !MatchHooks::CelebratePerfectTurn) co_return;
    try {
        co_await MatchHooks::CelebratePerfectTurn(PerfectTurnCelebration, Part<TurnPace>().Speed());
    } catch (const std::exception& error) { // an error in this animation must not stop the turn
        showLog.Error("Failed to celebrate a perfect turn: {}", error.what());
    }
}

Task<void> TurnScoreAnimation::ShowReasons(game::QuibbletTurn turn) {
    const auto reasons = game::ReasonsOf(turn);
    const auto restoreStage = Part<ScoringSpotlight>().RestoreOnExit();
    for (const auto& reason : reasons) {
        if (reason.kind != game::TurnReason::Letters) Part<TurnPace>().BeginAnimation();
        switch (reason.kind) {
        case game::TurnReason::Word: co_await ShowWord(turn.player_id(), reason); break;
        case game::TurnReason::Multiplier:
        case game::TurnReason::Bonus: co_await ShowBonusCell(turn.player_id(), reason); break;
        case game::TurnReason::Perfect: co_await ShowPerfectTurn(turn.player_id(), reason); break;
        case game::TurnReason::Wheel:
            PlayClip("LetterScoreMultiplierBonus");
            Part<TurnLine>().AddReason(reason);
            Part<ScoringSpotlight>().HighlightCells({});
            FlyPoints(turn.player_id(), reason, EndTurnScoreFlyup::Bonus, {Part<ScoringSpotlight>().Middle()});
            co_await Part<TurnPace>().Pause(900);
            break;
        case game::TurnReason::Letters:
        case game::TurnReason::Words:
        case game::TurnReason::Wrong: break;
        }
        if (IsSumShownFirst()) co_await Part<ScoringSpotlight>().AwaitFlights();
    }
}

Task<void> TurnScoreAnimation::AwaitFinalScores(std::int64_t player) {
    co_await Part<ScoringSpotlight>().AwaitFlights();
    // Leaves out the points of the opponent's reply, because it is shown next.
    const bool isMine = player == Model().MyPlayerId();
    Part<QuibbletsScoreDisplay>().SyncScore(isMine ? Model().UnseenTurn() : nullptr);
}

Task<void> TurnScoreAnimation::PlayEndTurnSummary(std::int64_t player, int totalScore) {
    auto& line = Part<TurnLine>();
    auto& flyup = Part<ScoringSpotlight>().CreateScoreFlyup(line.SumNode()->WorldPosition());
    line.SumNode()->SetActive(false); // hidden while the sum flies to the score
    const Ref node(*flyup.node);
    co_await flyup.Play({.Type = EndTurnScoreFlyup::Summary, .Score = totalScore}, nullptr);
    if (!node) co_return;
    co_await node->Get<EndTurnScoreFlyup>()->PlayMoveToMarker(Part<QuibbletsScoreDisplay>().ScoreNodeOf(player), true);
    Destroy(node);
    Part<QuibbletsScoreDisplay>().TickScoreUp(player, totalScore);
}

Task<void> TurnScoreAnimation::DisplayPlayerTurnSequence(game::QuibbletTurn turn,
                                                         std::vector<Ref<QuibbletsPlaceableLetter>> correctLetters,
                                                         std::vector<ReturnedLetter> wrongLetters) {
    const std::int64_t me = Model().MyPlayerId();
    auto& pace = Part<TurnPace>();
    auto& line = Part<TurnLine>();
    RaiseViewEventLater(game::ScoringSequenceBeganViewEvent());
    const bool isSumShownFirst = IsSumShownFirst();
    pace.ResetSpeed(SpeedOf(turn, isSumShownFirst ? 1 : defaultSpeed));
    pace.ShowFastForward(true);
    PlayExpression(HapticsExpression::NotificationSuccess);
    line.Begin(me);
    WrapErrors(Part<EventBars>().SlideIn());
    WrapErrors(ShowTurnCompleteSplash());
    if (auto* zoom = node->GetBelow<BoardZoom>()) co_await zoom->ResetZoom();
    const int wrongCount = int(wrongLetters.size());
    line.AddWrongLetters(wrongCount);
    co_await ReturnLetters(std::move(wrongLetters));

    const auto reasons = game::ReasonsOf(turn);
    const bool doLettersScore = !reasons.empty() && reasons.front().kind == game::TurnReason::Letters;
    if (doLettersScore) line.AddReason(reasons.front());
    WrapErrors(ShowLeaguePoints(int(correctLetters.size())));
    co_await ShowLetters(std::move(correctLetters), doLettersScore);
    co_await ShowReasons(turn);
    co_await Part<EventBars>().GrowToFinalValue();
    co_await Part<QuibbletLetterTray>().AnimateTrashDecrement(pace.Speed());
    if (isSumShownFirst) co_await Part<ScoringSpotlight>().AwaitFlights();
    if (isSumShownFirst && turn.total_score() > 0) co_await PlayEndTurnSummary(me, turn.total_score());
    line.Show(turn, wrongCount);
    co_await AwaitFinalScores(me); // late points would look like points of the next turn
    co_await pace.Pause(turn.total_score() > 0 ? 150 : 700);
    Part<EventBars>().FadeOut();
    pace.ShowFastForward(false);
    RaiseViewEventLater(game::ScoringSequenceCompletedViewEvent());
}

Task<void> TurnScoreAnimation::DisplayOpponentTurnSequence(game::QuibbletTurn turn) {
    auto& layout = Part<BoardLayout>();
    auto& pace = Part<TurnPace>();
    auto& line = Part<TurnLine>();
    const std::int64_t opponent = Model().OpponentId();
    turn.set_player_id(opponent);
    pace.ResetSpeed(SpeedOf(turn, defaultSpeed), false);
    pace.ShowFastForward(true);
    std::vector<Vec3> letterPositions;
    for (const auto& letter : turn.letters_placed())
        if (auto* tile = layout.TileAt(letter)) {
            tile->SetAsUnsolved();
            letterPositions.push_back(Part<ScoringSpotlight>().PositionBeside(*tile));
        }
    for (const auto& letter : turn.letters_placed()) {
        if (auto* tile = layout.TileAt(letter)) WrapErrors(tile->PlayAsOpponentMove(pace.Speed()));
        co_await pace.Pause(400);
    }
    line.Begin(opponent);
    const auto reasons = game::ReasonsOf(turn);
    if (!reasons.empty() && reasons.front().kind == game::TurnReason::Letters && reasons.front().points > 0) {
        PlayClip("LetterScoreCorrect");
        line.AddReason(reasons.front());
        FlyPoints(opponent, reasons.front(), EndTurnScoreFlyup::Letter, letterPositions);
        co_await pace.Pause(350);
    }
    co_await ShowReasons(turn);
    if (IsSumShownFirst()) co_await Part<ScoringSpotlight>().AwaitFlights();
    if (IsSumShownFirst() && turn.total_score() > 0) co_await PlayEndTurnSummary(opponent, turn.total_score());
    line.Show(turn);
    // This wait starts now, so that it runs during the pause below.
    const auto finalScoresShown = AwaitFinalScores(opponent);
    // A short pause is enough, since the opponent's letters stay highlighted until the player picks up a letter.
    co_await pace.Pause(450);
    co_await finalScoresShown;
    pace.ShowFastForward(false);
    RaiseViewEventLater(game::OpponentScoringSequenceCompletedViewEvent());
}

} // namespace client
