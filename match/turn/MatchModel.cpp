#include "match/turn/MatchModel.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/BoardGrid.h"
#include "match/lifecycle/MatchBoards.h"
#include "match/lifecycle/OpponentName.h"
#include "match/records/MatchResult.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/Tuning.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

const platform::Log boardLog("client.QuibbletsGameboard");
constexpr int defaultTurnSeconds = 60;

} // namespace

void MatchModel::Open(client::Match newMatch, game::QuibbletGameState newState) {
    suspendLocalSave = false;
    myPlayerId = GameState::Player ? GameState::Player->record.id() : 0;
    SetMatch(std::move(newMatch), std::move(newState));
    if (!game::FindPlayer(state, myPlayerId)) boardLog.Error("Failed to find current player");
    if (match.Players.size() > 1 && !game::FindOpponent(state, myPlayerId))
        boardLog.Error("Failed to find opponent player");
    auto saved = LocalTurnState::Load(match);
    if (saved) RestoreSavedBoard(*saved);
    if (saved && ValidateLocalTurnState(*saved))
        turn = std::move(*saved);
    else
        BeginFreshTurn(IsRecordedOrDeleted());
    SetPhase(MatchPhase::Idle);
}

void MatchModel::SetMatch(client::Match newMatch, game::QuibbletGameState newState) {
    match = std::move(newMatch);
    state = std::move(newState);
}

void MatchModel::SetPhase(MatchPhase newPhase) {
    phase = newPhase;
    changed();
}

std::int64_t MatchModel::OpponentId() const {
    const auto* opponent = game::FindOpponent(state, myPlayerId);
    return opponent ? opponent->player_id() : game::ComputerPlayerId;
}

bool MatchModel::IsTrayCovered() const {
    return phase == MatchPhase::Over || (phase == MatchPhase::OpponentTurn && !match.IsPractice);
}

std::string MatchModel::OpponentName() const { return GetOpponentName(match); }

bool MatchModel::IsReplyDue() const {
    if (match.IsComplete()) return false;
    if (!match.IsPractice) return !IsMyTurn();
    return !state.history().empty() && state.history().rbegin()->player_id() == myPlayerId;
}

const game::QuibbletTurn* MatchModel::UnseenTurn() const {
    const auto& history = state.history();
    const bool isNew = !turn.HasSeenTurnIntro && !history.empty() && history.rbegin()->player_id() != myPlayerId;
    return isNew ? &*history.rbegin() : nullptr;
}

int MatchModel::GetTurnTimerSeconds() const {
    if (!GameState::Player) return defaultTurnSeconds;
    if (match.LocalType == game::LocalMatchType::SurvivorMode)
        if (const auto* tuning = ET::Find<game::SurvivorModeComponent>(KnownETs::FeatureSurvivorMode)) {
            const auto seconds = tuning->board_size_timers().find(match.Difficulty);
            if (seconds != tuning->board_size_timers().end()) return seconds->second;
        }
    const auto& timer = Tuning(*GameState::Player).turn_timer();
    const auto& times = timer.mode_difficulty_turn_time_seconds();
    const auto configured = times.find(boost::to_lower_copy(match.Mode + "_" + match.Difficulty));
    if (configured != times.end()) return configured->second;
    return timer.default_turn_time_seconds() > 0 ? timer.default_turn_time_seconds() : defaultTurnSeconds;
}

float MatchModel::GetDirectRevealCost(float baseCost) const {
    return baseCost + 5 * float(std::ranges::count(turn.RevealedLetters, true, &LocallyRevealedLetter::FullReveal));
}

bool MatchModel::IsStealingAllowed() { return Feature::IsUnlocked(KnownETs::FeatureLetterStealing); }

int MatchModel::FTUEMatchCount() const {
    return GameState::Player ? game::GetFtueMatchCount(*GameState::Player, match.Difficulty) : -1;
}

bool MatchModel::BackButtonAllowed() const {
    const bool isSurvivorRound = match.LocalType == game::LocalMatchType::SurvivorMode;
    if (match.IsPractice && (isSurvivorRound || match.Difficulty == "Tutorial") && !match.IsComplete()) return false;
    if (FTUEMatchCount() < 1) return true;
    const auto isEnabled = [](ExperimentName experiment) { return game::GetExperimentVariant(experiment) > 0; };
    if (isEnabled(ExperimentNames::CuratedFtueAdditions01)) return false;
    return !(isEnabled(ExperimentNames::FtueDetails) || isEnabled(ExperimentNames::FtueSkip)) ||
           game::IsUXScriptComplete(*GameState::Player, KnownETs::CuratedFTUELobbyStep);
}

bool MatchModel::IsRecordedOrDeleted() const {
    if (!GameState::Player) return false;
    return !IsResultUnrecorded(match) ||
           (match.IsPractice && !GameState::Player->record.practice_matches().contains(match.UniqueId));
}

bool MatchModel::ValidateLocalTurnState(const LocalTurnState& saved) const {
    const auto fault = game::FindSavedTurnFault(saved.Facts(), state, myPlayerId, match.UniqueId, match.TurnCount);
    if (!fault) return true;
    boardLog.Error("{}", *fault);
    return false;
}

std::string MatchModel::TrayAndBagLetters(const game::QuibbletGameState& boardState) const {
    std::string letters;
    if (const auto* me = game::FindPlayer(boardState, myPlayerId))
        for (const auto& slot : me->tray_contents()) letters += slot.letter();
    letters += '/';
    for (const auto& letter : boardState.remaining_letters()) letters += letter;
    return letters;
}

void MatchModel::RestoreSavedBoard(const LocalTurnState& saved) {
    const auto* savedBoard = saved.Board && IsMyTurn() ? saved.Board->State() : nullptr;
    if (!savedBoard || FindBoardFault(*savedBoard)) return;
    const std::string currentLetters = TrayAndBagLetters(state);
    if (!saved.ReplacedLetters.empty() && !Contains(saved.ReplacedLetters, currentLetters) &&
        TrayAndBagLetters(*savedBoard) != currentLetters)
        return;
    auto board = *savedBoard;
    ReconcileMatchData(match, board);
    if (!game::FindSavedTurnFault(saved.Facts(), board, myPlayerId, match.UniqueId, match.TurnCount))
        state = std::move(board);
}

void MatchModel::BeginFreshTurn(bool hasSeenIntro) {
    suspendLocalSave = false;
    turn = LocalTurnState::Init(match);
    turn.TimeRemaining = float(GetTurnTimerSeconds());
    turn.HasSeenTurnIntro = hasSeenIntro;
    if (const auto* me = game::FindPlayer(state, myPlayerId))
        for (int i = 0; i < me->tray_contents_size(); ++i)
            if (const auto& letter = me->tray_contents(i).letter(); !letter.empty()) turn.AddLetter(letter, i);
    SaveLocalTurnState();
}

void MatchModel::SaveLetters(std::vector<LocallyPlacedLetter> letters) {
    turn.LocalLetters = std::move(letters);
    SaveLocalTurnState();
    changed();
}

void MatchModel::SaveLocalTurnState() {
    if (IsRecordedOrDeleted()) return LocalTurnState::Remove(match);
    if (suspendLocalSave) {
        boardLog.Error("Skipping local save since local save is suppresed");
        return;
    }
    if (IsMyTurn() || match.IsComplete()) turn.Save(match);
}

} // namespace client
