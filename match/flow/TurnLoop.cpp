#include "match/flow/TurnLoop.h"

#include "ads/offers/AdOffers.h"
#include "app/ExperimentNames.h"
#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnLine.h"
#include "match/flow/MatchOver.h"
#include "match/flow/MiniMatchTurn.h"
#include "match/flow/SurvivorTurn.h"
#include "match/flow/TurnEnd.h"
#include "match/flow/TurnPrompts.h"
#include "match/guides/LetterHinter.h"
#include "match/guides/TileGuide.h"
#include "match/guides/TutorialDialogs.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/powerups/TurnOffers.h"
#include "match/presentation/MatchEmojiSequence.h"
#include "match/presentation/QuibbletBotTurnSplash.h"
#include "match/presentation/TurnCardOffer.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/presentation/VideoBeforeTurn.h"
#include "match/rules/MatchHooks.h"
#include "match/turn/MatchStore.h"
#include "match/turn/TurnRecords.h"
#include "match/waiting/MatchChat.h"
#include "match/waiting/OnlineOpponent.h"
#include "match/waiting/PracticeOpponent.h"
#include "match/waiting/TurnSubmissionUI.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

namespace {
const Log loopLog("client.QuibbletsGameboard");
}

void TurnLoop::Describe(Description& d) { d.Bind<&TurnLoop::OnSubmitClicked>(); }

void TurnLoop::OnCreated() {
    Part<MatchTimer>().expired.Add(*this, [this] { turnEnded.Resolve(); });
    // Needed for an experiment: in the first turn of a newcomer's match, the timer starts only when the player picks up
    // a letter.
    Part<TurnLetters>().letterPickedUp.Add(Part<MatchTimer>(), &MatchTimer::BeginTicking);
    Part<VideoBeforeTurn>().watched.Add(Part<TurnIntro>(), &TurnIntro::OnStartTurnClicked);
    Part<MatchOver>().exitChosen.Add(*this, [this](MatchExit exit) { exitChosen(exit); });
    Part<OnlineOpponent>().exitChosen.Add(*this, [this](MatchExit exit) { exitChosen(exit); });
}

Task<void> TurnLoop::Play(std::vector<std::string> initialTrayContents) {
    auto& model = Model();
    while (true) {
        ResetBoard();
        if (!isSuppressed) co_await ShowUnseenTurn();
        if (model.Match().IsComplete()) co_return co_await Part<MatchOver>().ShowMatchOverState();
        if (!model.IsReplyDue()) {
            if (!isSuppressed) co_await BeginPlayersTurn(std::exchange(initialTrayContents, {}));
            model.SetPhase(MatchPhase::Playing);
            if (model.Match().IsMiniMatch()) co_return co_await PlayMiniMatch();
            // These prompts point at buttons of the board, so they must not open before all buttons are visible.
            if (!isSuppressed) WrapErrors(Part<TurnPrompts>().ShowDuePrompts());
            WrapErrors(Part<BoardPowerUps>().FinishSuperSwap());
            co_await AwaitTurnEnd();
            if (!co_await Part<TurnEnd>().SubmitTurn()) {
                // If the player gave up sending the turn, it stays saved on the device, and the board closes.
                if (Part<TurnSubmissionUI>().WasGivenUp()) {
                    if (model.Match().IsDuelMatch()) Part<TurnRecords>().LogDuelLeaveChoice(true, true);
                    co_await LeaveForHome();
                }
                continue; // the service rejected the turn: starts again with the state of the match that it returned
            }
            if (model.Match().LocalType == game::LocalMatchType::SurvivorMode) co_return exitChosen(MatchExit::Lobby);
            if (model.Match().IsComplete() && !model.Match().IsPractice)
                co_await Part<OnlineOpponent>().ShowLastProgress();
            if (model.Match().IsComplete()) co_return co_await Part<MatchOver>().ShowMatchOverState();
            if (isSuppressed) co_return;
        }
        auto* opponent = FindOpponentPart();
        if (!opponent) co_return;
        model.SetPhase(MatchPhase::OpponentTurn);
        co_await opponent->TakeTurn();
    }
}

void TurnLoop::ResetBoard() {
    auto& model = Model();
    Part<MatchOver>().Hide();
    Part<TurnLetters>().Clear();
    Part<TurnScoreAnimation>().Reset();
    Part<QuibbletBotTurnSplash>().Reset();
    Part<TileGuide>().Reset();
    Part<BoardLayout>().UpdateLayout(model.State());
    // Shows all solved letters again. Some may be missing if the player tried to leave during an animation.
    Part<BoardLayout>().ShowSolved(model.State(), model.UnseenTurn());
    ShowLastTurn();
    // Restores the letters now, so that they are visible while the opponent's turn is shown.
    if (!IsCuratedFirstTurn()) Part<TurnLetters>().Restore(model.Turn().LocalLetters);
    model.SetPhase(MatchPhase::ShowingUnseenTurn);
    RaiseViewEvent(game::GameLoopStartedViewEvent());
}

void TurnLoop::ShowLastTurn() {
    const auto& history = Model().State().history();
    const int seenTurns = history.size() - (Model().UnseenTurn() ? 1 : 0);
    if (seenTurns > 0)
        Part<TurnLine>().Show(history[seenTurns - 1]);
    else
        Part<TurnLine>().Clear();
}

void TurnLoop::ExtendMatchForTurn() const {
    constexpr int turnSeconds = 90;
    if (Model().IsMyTurn()) MatchHooks::MoreTimeRequested(Model().Match(), turnSeconds, "Turn Started");
}

Task<void> TurnLoop::LeaveForHome() {
    exitChosen(MatchExit::Lobby);
    do // waits until the board has closed, which an open dialog delays
        co_await Wait(std::chrono::seconds(2));
    while (ServiceLocator::UI->IsDialogOpen());
}

Task<void> TurnLoop::ShowUnseenTurn() {
    if (!Model().Turn().HasSeenTurnIntro) ExtendMatchForTurn();
    if (!Model().Match().IsPractice) co_await Part<MatchChat>().AwaitClosed();
    co_await Part<TurnIntro>().DoTurnIntroIfNecessary();
    if (const auto* turn = Model().UnseenTurn()) {
        if (Model().Match().IsDuelMatch() && Model().Match().IsBotMatch) {
            co_await Part<OnlineOpponent>().PrepareDuelTurn();
            Model().SetPhase(MatchPhase::ShowingUnseenTurn);
        }
        co_await Part<TurnScoreAnimation>().DisplayOpponentTurnSequence(*turn);
        co_await Part<MatchEmojiSequence>().PlayOpponentEmojiIfNeeded();
    }
}

Task<void> TurnLoop::BeginPlayersTurn(std::vector<std::string> initialTrayContents) {
    auto& model = Model();
    auto& letters = Part<TurnLetters>();
    const bool isIntroDue = !model.Turn().HasSeenTurnIntro;
    // Survivor rounds do not use up free turns.
    const bool isSurvivorRound = model.Match().LocalType == game::LocalMatchType::SurvivorMode;
    model.SetPhase(MatchPhase::StartingTurn);
    while (isIntroDue && !isSurvivorRound && !co_await OfferFreeTurnsIfNeeded())
        co_await LeaveForHome(); // the player declined the video
    if (isIntroDue && !model.State().history().empty()) co_await AwaitLesson();
    if (isIntroDue && co_await OfferToSkipTutorial()) co_return;
    if (isIntroDue && isSurvivorRound && MatchHooks::BeginSurvivorRound)
        co_await Part<SurvivorTurn>().BeginRound();
    else if (isIntroDue && !model.Match().IsMiniMatch())
        co_await ShowTurnCard();
    Part<VideoBeforeTurn>().EndOffer();
    model.Turn().HasSeenTurnIntro = true;
    model.SaveLocalTurnState();

    if (IsCuratedFirstTurn()) {
        std::vector<std::string> dealt;
        for (const auto& letter : model.Turn().LocalLetters) dealt.push_back(letter.Letter);
        co_await ShowNewLetters(std::move(dealt));
    }
    Part<BoardLayout>().RevealTurnLetters(model.Turn());
    if (initialTrayContents.empty())
        co_await PopulateMyTrayIfNecessary();
    else
        co_await DealLetters(std::move(initialTrayContents));
    letters.EnableLetterTray();
    letters.Save();
    LogLetterMismatchBug();
    // The player may have opened the chat while the letters appeared.
    if (!model.Match().IsPractice) co_await Part<MatchChat>().AwaitClosed();
    // The match must not expire during the turn.
    ExtendMatchForTurn();
    if (!IsTimerDelayed()) Part<MatchTimer>().BeginTicking();
    RaiseViewEvent(game::TurnIntroCompleteViewEvent());
}

Task<void> TurnLoop::ShowTurnCard() {
    auto& powerUps = Part<BoardPowerUps>();
    if (!Part<TurnCardOffer>().IsShown()) powerUps.ShowReminderIfNeeded();
    co_await Part<TurnIntro>().ShowCountDownTimer();
    powerUps.Bar().HideUseReminder();
}

Task<void> TurnLoop::AwaitLesson() {
    const auto& isRunning = HomeEntries::Get().isTutorialRunning;
    if (isRunning()) co_return; // this match is part of the running lesson
    co_await NextFrame();
    while (isRunning()) co_await Wait(std::chrono::milliseconds(100));
}

Task<bool> TurnLoop::OfferToSkipTutorial() {
    const bool isOffered = Model().FTUEMatchCount() == 1 &&
                           game::GetExperimentVariant(ExperimentNames::FtueSkip) == 1 && !SkipTutorialDialog::HasSeen();
    if (!isOffered) co_return false;
    co_return co_await SkipTutorialDialog::Display() && co_await game::FeatureHooks::SkipTutorial(false);
}

Task<void> TurnLoop::AwaitTurnEnd() {
    do {
        turnEnded = {};
        co_await turnEnded;
    } while (co_await OfferToContinueTurn());
    co_await Part<TurnOffers>().OfferPointsMultiplier();
}

Task<bool> TurnLoop::OfferToContinueTurn() {
    co_await Part<BoardPowerUps>().AwaitEndOfUse();
    if (Model().Turn().TimeRemaining <= 0 && co_await Part<TurnOffers>().OfferMoreTime()) co_return true;
    co_return Part<TileGuide>().StartFirstTurnHelp() || co_await Part<TurnOffers>().TrySecondChancePowerUp() ||
        co_await AskToKeepPlaying();
}

Task<bool> TurnLoop::AskToKeepPlaying() {
    const auto& letters = Part<TurnLetters>();
    if (Model().Turn().TimeRemaining <= 0 || letters.AllLetters().empty() ||
        letters.LettersIn(LetterPlace::Tray).size() < letters.AllLetters().size())
        co_return false;
    const auto hold = Part<MatchTimer>().PauseClock();
    const auto touches = Part<BoardButtons>().BlockTouches();
    co_return !co_await ConfirmDialog::Display(
        ConfirmDisposition::Neutral, Loc::alize(game::General, "pass_turn_header"),
        Loc::alize(game::General, "pass_turn_prompt"), Loc::alize("pass_turn_confirm"), Loc::alize("keep_playing"));
}

void TurnLoop::OnSubmitClicked() {
    if (Model().Phase() != MatchPhase::Playing || !Part<BoardButtons>().AcceptsTouches()) return;
    auto& survivor = Part<SurvivorTurn>();
    if (std::ssize(Part<TurnLetters>().LettersIn(LetterPlace::Tile)) < survivor.LettersGoal())
        WrapErrors(survivor.PopSurvivorLettersSubmit());
    else
        turnEnded.Resolve();
}

Task<void> TurnLoop::PlayMiniMatch() {
    auto& turn = Part<MiniMatchTurn>();
    bool isDone = Part<TurnLetters>().AllLetters().empty(); // true if all letters were already placed
    // A mini match is a newcomer's first match, so this explains how to place letters.
    if (!isSuppressed && !isDone) co_await Part<LetterHinter>().DoHowToPlayAutoPop();
    while (!isDone) {
        Model().SetPhase(MatchPhase::Playing);
        Part<TurnLetters>().EnableLetterTray();
        turnEnded = {};
        co_await turnEnded;
        Model().SetPhase(MatchPhase::Scoring);
        isDone = co_await turn.SubmitMiniMatchTurn();
    }
    exitChosen(co_await turn.HandleMiniMatchOver() ? MatchExit::Rematch : MatchExit::Lobby);
}

Opponent* TurnLoop::FindOpponentPart() const {
    const auto& match = Model().Match();
    for (const auto& part : node->Components())
        if (auto* opponent = dynamic_cast<Opponent*>(part); opponent && opponent->PlaysIn(match)) return opponent;
    loopLog.Error("No opponent component supports the match {}", match.UniqueId);
    return nullptr;
}

Task<void> TurnLoop::DealLetters(std::vector<std::string> dealt) {
    auto state = Model().State();
    auto* me = game::FindPlayer(state, Model().MyPlayerId());
    if (!me) co_return;
    DealTray(state, *me, dealt);
    Part<TurnLetters>().Clear();
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    co_await Part<TurnLetters>().AnimateNewLetters(std::move(dealt));
    Part<TurnLetters>().EnableLetterTray();
}

Task<void> TurnLoop::TakeBotTurn(std::vector<game::Cell> cells) {
    Model().SetPhase(MatchPhase::OpponentTurn);
    return Part<PracticeOpponent>().TakePracticeTurn(std::move(cells));
}

Task<void> TurnLoop::PopulateMyTrayIfNecessary() {
    auto& model = Model();
    auto state = model.State();
    const auto* me = game::FindPlayer(state, model.MyPlayerId());
    if (!me || CountHeldLetters(*me) >= game::TraySize) co_return;
    const auto& match = model.Match();
    auto drawn = FillTray(
        state, model.MyPlayerId(),
        {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount), .allowsStealing = model.IsStealingAllowed()});
    if (drawn.empty()) co_return;
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    co_await ShowNewLetters(std::move(drawn));
}

Task<void> TurnLoop::ShowNewLetters(std::vector<std::string> letters) {
    auto& tray = Part<QuibbletLetterTray>();
    const bool hasRollButton = game::GetExperimentVariant(ExperimentNames::RollButton) > 0 && !letters.empty() &&
                               !HomeEntries::Get().isTutorialRunning();
    tray.SetRollButtonActive(hasRollButton);
    if (hasRollButton) {
        co_await tray.AwaitRollPressed();
        WrapErrors(tray.PlayHideRollButtonAnimation());
    }
    co_await Part<TurnLetters>().AnimateNewLetters(std::move(letters));
}

bool TurnLoop::IsCuratedFirstTurn() const {
    const auto& model = Model();
    const auto* me = game::FindPlayer(model.State(), model.MyPlayerId());
    return model.State().is_curated() && me && !me->has_last_turn() &&
           std::ranges::all_of(model.Turn().LocalLetters, &LocallyPlacedLetter::InTray);
}

bool TurnLoop::IsTimerDelayed() const {
    return game::GetExperimentVariant(ExperimentNames::TutorialDelayedTimer) >= 1 && Model().FTUEMatchCount() >= 1 &&
           Model().Match().TurnCount < 1;
}

void TurnLoop::LogLetterMismatchBug() const {
    const auto& match = Model().Match();
    std::vector<std::string> shownLetters;
    for (const auto& letter : Part<TurnLetters>().AllLetters()) shownLetters.push_back(letter->Letter());
    const auto matchDescription =
        fmt::format("isBotMatch={} matchId={} mode={} turnCount={}", match.IsWithPerson() ? "False" : "True",
                    match.UniqueId, match.Mode, match.TurnCount);
    for (const auto& line :
         DescribeLetterMismatches(Model().Turn().Facts(), shownLetters, Model().State(), matchDescription))
        loopLog.Error("{}", line);
}

} // namespace client
