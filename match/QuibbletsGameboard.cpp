#include "match/QuibbletsGameboard.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnLetters.h"
#include "match/flow/MiniMatchTurn.h"
#include "match/flow/TurnEnd.h"
#include "match/flow/TurnLoop.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnShow.h"
#include "match/TutorialHooks.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "platform/widgets/Button.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/Tuning.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using namespace platform;

namespace {

const Log boardLog("client.QuibbletsGameboard");
constexpr int plainTurnSeconds = 60;

} // namespace

QuibbletsGameboard& BoardPart::Board() const { return *node->Get<QuibbletsGameboard>(); }

void QuibbletsGameboard::Describe(Description& d) {
    d.Bind<&QuibbletsGameboard::ClickCatch, &QuibbletsGameboard::SubmitButton, &QuibbletsGameboard::OnSubmitClicked,
           &QuibbletsGameboard::OnBackClicked>();
}

void QuibbletsGameboard::RenderGameboard(Match shown, game::QuibbletGameState shownState) {
    GameState::Gameboard = std::static_pointer_cast<QuibbletsGameboard>(shared_from_this());
    EndFlows();
    suspendLocalSave = false;
    myPlayerId = GameState::Player ? GameState::Player->record.id() : 0;
    SetMatch(std::move(shown), std::move(shownState));
    InitializeLocalTurnState();

    Part<TurnLetters>().Clear();
    Part<BoardLayout>().LayoutGame(state);
    Part<QuibbletLetterTray>().SetHasTrash(!match.IsMiniMatch());
    Part<QuibbletsScoreDisplay>().Init();
    ShowState();
    Part<TurnShow>().Reset();
    // The opponent's turn is shown first, on the open board.
    Part<TurnIntro>().Reset(IsMyTurn() && !match.IsMiniMatch() && !turn.HasSeenTurnIntro &&
                            (!UnseenTurn() || state.history_size() == 1));
    Part<MatchTimer>().StopTicking();
    Part<MatchTimer>().OnBeginTurn();
    SetSubmitButton(false, false);
    SetInputEnabled(true);
}

const game::QuibbletTurn* QuibbletsGameboard::UnseenTurn() const {
    const auto& history = state.history();
    const bool isNew = !turn.HasSeenTurnIntro && !history.empty() && history.rbegin()->player_id() != myPlayerId;
    return isNew ? &*history.rbegin() : nullptr;
}

void QuibbletsGameboard::ShowState() {
    Part<BoardLayout>().ShowSolved(state, UnseenTurn());
    Part<QuibbletsScoreDisplay>().SyncScore(UnseenTurn());
}

float QuibbletsGameboard::GetDirectRevealCost(float baseCost) const {
    return baseCost + 5 * float(std::ranges::count(turn.RevealedLetters, true, &LocallyRevealedLetter::FullReveal));
}

void QuibbletsGameboard::EndFlows() {
    const auto parts = node->Components();
    EndTasks(std::vector<Object*>(parts.begin(), parts.end()));
}

void QuibbletsGameboard::StartGameLoop(std::vector<std::string> initialTrayContents) {
    EndFlows();
    WrapErrors(Part<TurnLoop>().Start(std::move(initialTrayContents)));
}

void QuibbletsGameboard::ExitMatchView() {
    Part<TurnLetters>().DisableLetterTray();
    SaveLocalTurnState();
    EndFlows();
    Part<MatchTimer>().StopTicking();
    Part<QuibbletLetterTray>().CloseTrashTray();
}

void QuibbletsGameboard::OnSubmitClicked() {
    if (!InputEnabled()) return;
    WrapErrors(match.IsMiniMatch() ? Part<MiniMatchTurn>().SubmitMiniMatchTurn() : Part<TurnEnd>().SubmitTurn());
}

void QuibbletsGameboard::OnBackClicked() {
    ExitMatchView();
    if (OnMatchDone) OnMatchDone(false);
}

void QuibbletsGameboard::OnEscapePressed() {
    auto& tray = Part<QuibbletLetterTray>();
    if (tray.IsTrashTrayOpen())
        tray.CloseTrashTray();
    else if (Part<TutorialHooks>().IsBackButtonShown())
        OnBackClicked();
}

std::int64_t QuibbletsGameboard::OpponentId() const {
    const auto* opponent = game::FindOpponent(state, myPlayerId);
    return opponent ? opponent->player_id() : game::ComputerPlayer;
}

int QuibbletsGameboard::GetTurnTimerSeconds() const {
    if (!GameState::Player) return plainTurnSeconds;
    const auto& timer = Tuning(*GameState::Player).turn_timer();
    const auto& times = timer.mode_difficulty_turn_time_seconds();
    const auto own = times.find(boost::to_lower_copy(match.Mode + "_" + match.Difficulty));
    if (own != times.end()) return own->second;
    return timer.default_turn_time_seconds() > 0 ? timer.default_turn_time_seconds() : plainTurnSeconds;
}

int QuibbletsGameboard::FTUEMatchCount() const {
    return GameState::Player ? game::GetFtueMatchCount(*GameState::Player, match.Difficulty) : -1;
}

bool QuibbletsGameboard::BackButtonAllowed() const {
    if (match.IsPractice && match.Difficulty == "Tutorial" && !match.IsComplete()) return false;
    if (FTUEMatchCount() < 1) return true;
    const auto isOn = [](std::string_view experiment) { return game::GetExperimentVariant(experiment) > 0; };
    if (isOn(ExperimentNames::CuratedFtueAdditions01)) return false;
    return !(isOn(ExperimentNames::FtueDetails) || isOn(ExperimentNames::FtueSkip)) ||
           game::IsUXScriptComplete(*GameState::Player, KnownETs::CuratedFTUELobbyStep);
}

bool QuibbletsGameboard::IsStealingAllowed() { return Feature::IsUnlocked(KnownETs::FeatureLetterStealing); }

void QuibbletsGameboard::SetMatch(Match next, game::QuibbletGameState nextState) {
    match = std::move(next);
    state = std::move(nextState);
}

void QuibbletsGameboard::InitializeLocalTurnState() {
    auto saved = LocalTurnState::Load(match);
    if (saved && ValidateLocalTurnState(*saved))
        turn = std::move(*saved);
    else
        BeginFreshTurn(IsMatchGone());
}

bool QuibbletsGameboard::IsMatchGone() const {
    if (!GameState::Player) return false;
    const auto& record = GameState::Player->record;
    return Contains(record.recent_matches_completed(), match.UniqueId) ||
           (match.IsPractice && !record.practice_matches().contains(match.UniqueId));
}

bool QuibbletsGameboard::ValidateLocalTurnState(const LocalTurnState& saved) const {
    const auto fault = game::FindSavedTurnFault(saved.Facts(), state, myPlayerId, match.UniqueId, match.TurnCount);
    if (!fault) return true;
    boardLog.Error("{}", *fault);
    return false;
}

void QuibbletsGameboard::BeginFreshTurn(bool hasSeenIntro) {
    suspendLocalSave = false;
    turn = LocalTurnState::Init(match);
    turn.TimeRemaining = float(GetTurnTimerSeconds());
    turn.HasSeenTurnIntro = hasSeenIntro;
    if (const auto* me = game::FindPlayer(state, myPlayerId))
        for (int i = 0; i < me->tray_contents_size(); ++i)
            if (const auto& letter = me->tray_contents(i).letter(); !letter.empty()) turn.AddLetter(letter, i);
    SaveLocalTurnState();
}

void QuibbletsGameboard::SaveLocalTurnState() {
    if (IsMatchGone()) return LocalTurnState::Remove(match);
    if (suspendLocalSave) {
        boardLog.Error("Skipping local save since local save is suppresed");
        return;
    }
    if (IsMyTurn() || match.IsComplete()) turn.Save(match);
}

void QuibbletsGameboard::LogLetterMismatchBug() {
    std::vector<std::string> shown;
    for (const auto& letter : Part<TurnLetters>().All()) shown.push_back(letter->Letter());
    const auto name =
        fmt::format("isBotMatch=False matchId={} mode={} turnCount={}", match.UniqueId, match.Mode, match.TurnCount);
    for (const auto& line : DescribeLetterMismatches(turn.Facts(), shown, state, name)) boardLog.Error("{}", line);
}

void QuibbletsGameboard::OnLetterMoved() {
    auto& letters = Part<TurnLetters>();
    turn.LocalLetters = letters.ToSaved();
    SaveLocalTurnState();
    SetSubmitButton(true, letters.On(LetterPlace::Tray).empty());
}

void QuibbletsGameboard::OnTimerExpired() { WrapErrors(Part<TurnLoop>().HandleTimerExpired()); }

void QuibbletsGameboard::SetSubmitButton(bool enabled, bool prompts) {
    SubmitButton->Get<Button>()->interactable = enabled;
    submitPrompt.Stop();
    SubmitButton->SetScale(1);
    if (enabled && prompts)
        submitPrompt =
            ScaleTo(*SubmitButton, 1.05f,
                    {.length = Seconds(.5), .ease = Ease::InOutSine, .loops = Endless, .backAndForth = true});
}

void QuibbletsGameboard::OnPaused(bool paused) {
    if (!paused || match.UniqueId.empty()) return;
    Part<TurnLetters>().TakeBackDragged();
    SaveLocalTurnState();
}

} // namespace client
