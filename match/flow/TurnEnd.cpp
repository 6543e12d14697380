#include "match/flow/TurnEnd.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/flow/SurvivorTurn.h"
#include "match/flow/TurnEndHooks.h"
#include "match/flow/UnconfirmedTurn.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/powerups/TurnOffers.h"
#include "match/presentation/MatchFeedback.h"
#include "match/presentation/SubmittedLetters.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "match/rules/WackyMode.h"
#include "match/turn/MatchStore.h"
#include "match/turn/TurnRecords.h"
#include "match/waiting/TurnSubmissionUI.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"

namespace client {

using namespace platform;

namespace {

const Log endLog("client.QuibbletsGameboard");

bool HasUsedPowerUps(const LocalTurnState& turn) {
    return turn.HasUsedReveal || turn.HasUsedSuperSwap || turn.HasUsedSwap || turn.HasUsedTimeExtend ||
           !turn.RevealedLetters.empty();
}

} // namespace

Task<bool> TurnEnd::SubmitTurn() {
    auto& model = Model();
    Part<TurnRecords>().LogTurnSubmitted();
    Part<TurnLetters>().DisableLetterTray();
    Part<BoardLayout>().HideTurnLetters(model.Turn());
    model.SaveLocalTurnState();
    model.SuspendLocalSave();
    model.SetPhase(MatchPhase::Scoring);
    Part<QuibbletLetterTray>().CloseTrashTray();
    PlayClip("TurnOverBell");
    if (model.Match().LocalType == game::LocalMatchType::SurvivorMode) {
        co_await Part<SurvivorTurn>().BeginSurvivorModeEndTurn();
        co_return true;
    }
    co_return co_await BeginScoringSequence();
}

DetachedTask<bool> TurnEnd::SubmitToService(game::QuibbletGameState state, bool endsMatch, UnconfirmedTurn turn) {
    const Match match = Model().Match();
    auto& panel = Part<TurnSubmissionUI>();
    SubmissionOutcome outcome =
        co_await DeliverTurn(match, std::move(state), endsMatch, panel.MakeSubmissionCallbacks());
    // If the player has stopped sending the turn, the service may still have received it.
    if (!outcome.Match) turn.CountIfItArrives();
    if (outcome.Match && node && Model().Phase() == MatchPhase::Scoring && Model().Match().UniqueId == match.UniqueId) {
        panel.Hide();
        Model().SetMatch(*outcome.Match, std::move(outcome.State));
        // If the service rejects the turn, it returns the current state of the match. The rejected turn is discarded.
        if (!outcome.IsAccepted) Model().BeginFreshTurn(false);
    }
    co_return outcome.IsAccepted;
}

DetachedTask<bool> TurnEnd::StoreTurn(game::QuibbletGameState state, game::ScoredTurn scored, int trashedLetters,
                                      int letterCount, bool isOver) {
    const UnconfirmedTurn turn{SummarizeTurn(Model(), scored, letterCount),
                               Part<TurnRecords>().CreateTurnTakenCommand(scored)};
    const bool isPractice = Model().Match().IsPractice;
    if (!isPractice) turn.SaveNote();
    const bool hadHelp = HasUsedPowerUps(Model().Turn());
    auto& matchStore = Part<MatchStore>();
    bool isStored = true;
    if (!isPractice)
        isStored = co_await SubmitToService(std::move(state), isOver, turn);
    else
        co_await (isOver ? matchStore.Complete(std::move(state)) : matchStore.SaveGameState(std::move(state), false));
    // Storing may have taken long. If the player has opened another match meanwhile, its turn must not change.
    const bool isMatchOpen = node && Model().Match().UniqueId == turn.Summary.Match.UniqueId;
    if (!isStored) {
        if (isMatchOpen) Model().ResumeLocalSave();
        co_return false;
    }
    StatsProps properties;
    if (isMatchOpen) {
        properties = Part<TurnRecords>().GetMatchProperties();
        Model().BeginFreshTurn(true);
    }
    GameState::HasSubmittedTurnSinceLastAd = true;
    // Deletes the player's points multiplier, since it applies to one turn only.
    if (scored.turn.total_score() > 0 && TurnOffers::ExtraPoints(1) > 0) TurnOffers::ClearExtraPoints();
    turn.Count();
    if (isMatchOpen) Part<TurnRecords>().LogTurnCompleted(scored, trashedLetters, hadHelp, std::move(properties));
    if (isOver) LogMatchCompletion();
    co_return true;
}

Task<bool> TurnEnd::BeginScoringSequence() {
    const auto& model = Model();
    const std::int64_t me = model.MyPlayerId();
    SubmittedLetters submitted(Part<TurnLetters>());
    auto state = model.State();
    auto scored = ScoreTurn(state, me, submitted.placements, {.onlyWords = WackyMode::DoOnlyWordsScore(model.Match())});
    const int extraPoints = TurnOffers::ExtraPoints(scored.turn.total_score());
    scored.turn.set_total_score(scored.turn.total_score() + extraPoints);
    *scored.turn.mutable_turn_finished_on() = game::ToTimestamp(GameTime::Now());
    scored.turn.set_description(GenerateMoveDescription(scored.turn, me));
    const int letterCount = int(Part<TurnLetters>().AllLetters().size());
    submitted.AddReturned(scored.wrongIndices);
    const auto slots = ApplyTurn(state, scored, submitted.tray);
    for (size_t i = 0; i < slots.size(); ++i)
        if (slots[i] < 0) endLog.Error("Couldn't find an empty tray slot to place {}", submitted.tray.returned[i]);
    Part<TurnRecords>().RepairLetters(state, "player");
    const bool isOver = IsMatchOver(state, me, model.IsStealingAllowed());

    // The turn is stored before it is shown, so that it is kept if the player quits during the animation.
    if (!co_await StoreTurn(std::move(state), scored, int(submitted.tray.trashed.size()), letterCount, isOver))
        co_return false;
    co_await Part<TurnScoreAnimation>().DisplayPlayerTurnSequence(scored.turn, submitted.Views(scored.correctIndices),
                                                                  submitted.ViewsWithSlots(scored.wrongIndices, slots));
    co_await Part<MatchFeedback>().Play(scored.turn.total_score());
    if (isOver) co_return true;
    if (model.Match().IsFastMatch() || model.Match().IsFastBotsMatch())
        co_await game::FeatureHooks::ShowInterstitial("fast_match");
    MatchHooks::TurnShown(model.Match());
    co_return true;
}

} // namespace client
