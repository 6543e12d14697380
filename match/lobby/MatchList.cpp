#include "match/lobby/MatchList.h"

#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/Rematches.h"
#include "match/rules/TurnTexts.h"
#include "match/turn/LocalTurnState.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr std::int64_t day = 24 * 60 * 60, week = 7 * day;

enum class Section { MyTurn, Waiting, Completed, None };

Section SectionOfEnded(const Match& match, bool isSeen, std::int64_t now) {
    if (IsUnseenResult(match, isSeen, now)) return Section::MyTurn;
    const bool wasNeverPlayed = match.TurnCount < 2 && match.IsMyTurn() && !match.IsStakesMatch();
    const bool wasQuietInvite = !match.IsMyTurn() && match.TurnCount == 0 && match.WasSilentInvite;
    const bool isOld = now - match.LastMoveOn >= week;
    return match.Players.size() < 2 || wasNeverPlayed || wasQuietInvite || isOld ? Section::None : Section::Completed;
}

Section SectionOf(const Match& match, bool isSeen, std::int64_t eventId, std::int64_t now) {
    if (match.IsPractice) return match.IsComplete() ? Section::Completed : Section::MyTurn;
    if (match.IsWackyMode() && (!eventId || match.EventId() != eventId)) return Section::None;
    if (match.Status == MatchStatus_Init) return match.CreatedBy == match.MyPlayerId ? Section::MyTurn : Section::None;
    if (match.IsComplete()) return SectionOfEnded(match, isSeen, now);
    if (!match.IsInProgress()) return Section::None;
    if (match.IsMyTurn() || IsOpponentWaitingInDuel(match)) return Section::MyTurn;
    return match.WasSilentInvite && match.TurnCount == 0 ? Section::None : Section::Waiting;
}

/// Returns the sort key of a match that is not over. The match with the highest key comes first.
auto ActiveSortKey(const Match& match) {
    return std::tuple(IsOpponentWaitingInDuel(match), match.IsFastMatch(), match.IsFastBotsMatch(), !match.IsPractice,
                      match.TurnCount > 1, match.LastMoveOn, match.UniqueId);
}
auto CompletedSortKey(const Match& match) { return std::tuple(!match.IsPractice, match.LastMoveOn, match.UniqueId); }

} // namespace

MatchList ListMatches(std::vector<Match> matches, const std::set<std::string>& seenMatchIds, std::int64_t eventId,
                      std::int64_t now) {
    MatchList list;
    for (Match& match : matches) {
        const Section section = SectionOf(match, seenMatchIds.contains(match.UniqueId), eventId, now);
        if (section == Section::None) continue;
        auto& sectionMatches = section == Section::MyTurn    ? list.myTurn
                               : section == Section::Waiting ? list.waiting
                                                             : list.completed;
        sectionMatches.push_back(std::move(match));
    }
    std::ranges::sort(list.myTurn, std::greater(), ActiveSortKey);
    std::ranges::sort(list.waiting, std::greater(), ActiveSortKey);
    std::ranges::sort(list.completed, std::greater(), CompletedSortKey);
    return list;
}

bool IsUnseenResult(const Match& match, bool isSeen, std::int64_t now) {
    return match.IsComplete() && !match.IsPractice && !isSeen && !match.Conceded && !match.IsMyTurn() &&
           match.Players.size() > 1 && now - match.LastMoveOn < day;
}

bool WasChallenged(const Match& match) {
    if (match.IsPractice) return false;
    if (IsOpponentWaitingInDuel(match)) return true;
    if (match.TurnCount == 0) return match.WasSilentInvite;
    if (match.TurnCount != 1 || !match.IsMyTurn() || (match.IsActiveMatch && !match.WasSilentInvite)) return false;
    const auto saved = LocalTurnState::Load(match);
    return !saved || !saved->HasSeenTurnIntro;
}

std::string DescribeLastMove(const Match& match) {
    if (match.Conceded) return DescribeResult(match);
    const game::QuibbletGameState* state = match.Board ? match.Board->State() : nullptr;
    if (!state || state->history().empty()) return "";
    const game::QuibbletTurn& lastTurn = *state->history().rbegin();
    std::string text = game::GenerateMoveDescription(lastTurn, match.MyPlayerId);
    return lastTurn.player_id() == match.MyPlayerId
               ? Loc::alize("turn_description_format_you", {{"turnDescription", std::move(text)}})
               : text;
}

} // namespace client
