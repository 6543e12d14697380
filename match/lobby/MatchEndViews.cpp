#include "match/lobby/MatchEndViews.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "platform/scene/Canvas.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

// --- The tabs, one for each board size

void MatchEndTabButton::Describe(platform::Description& d) {
    d.Bind<&MatchEndTabButton::Label, &MatchEndTabButton::streakText, &MatchEndTabButton::mainStateSwitch,
           &MatchEndTabButton::ActiveState, &MatchEndTabButton::OnClicked>();
}

void MatchEndTabButton::Setup(const std::string& difficulty, const EndedMatches::DifficultyResults* ended) {
    TabName = difficulty;
    Label->SetText(Loc::Difficulty(difficulty));
    const int streak = ended ? ended->Streak : 0;
    streakText->SetText(ended ? FormatNumber(streak) : "");
    mainStateSwitch->SetState(!ended ? "empty" : streak == 0 ? "zero" : ended->Lost.empty() ? "won" : "lost");
    auto* group = node->Get<platform::OpacityGroup>();
    group->interactable = ended;
    group->opacity = ended ? 1 : .6f;
}

// --- The list of matches

void MatchEndHeader::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchEndHeader::HeaderText>();
}

void MatchEndHeader::OnNewDataReceived() {
    const bool won = DataAs<MatchEndHeaderData>().won;
    HeaderText->SetText(Loc::alize(won ? "match_end_summary_header_won" : "match_end_summary_header_lost"));
}

void MatchEndListItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchEndListItem::profilePic, &MatchEndListItem::nameText, &MatchEndListItem::matchText,
           &MatchEndListItem::streakText, &MatchEndListItem::mainStateSwitch, &MatchEndListItem::curStreakText,
           &MatchEndListItem::lostStreakBanner>();
}

void MatchEndListItem::OnNewDataReceived() {
    const auto& row = DataAs<MatchEndCellData>();
    mainStateSwitch->SetState(row.won ? "won" : "lost");
    const std::string result = DescribeResult(row.Match);
    matchText->SetText(result);
    matchText->node->SetActive(!result.empty());
    streakText->SetText(FormatNumber(row.streak));
    curStreakText->SetActive(row.won && row.lastInList);
    lostStreakBanner->SetActive(!row.won && row.streak > 0);
    WrapErrors(Setup());
}

Task<void> MatchEndListItem::Setup() {
    const Match match = DataAs<MatchEndCellData>().Match;
    if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    if (DataAs<MatchEndCellData>().Match.UniqueId != match.UniqueId) co_return; // the cell shows another match now
    const PlayerProfile* profile = FindOpponentProfile(match);
    nameText->SetText(GetOpponentName(match));
    co_await profilePic->InitAsOther(profile ? std::optional(*profile) : std::nullopt);
}

// --- The view of a single match

void MatchEndSide::Describe(platform::Description& d) {
    d.Bind<&MatchEndSide::playerProfile, &MatchEndSide::nameText, &MatchEndSide::scoreText,
           &MatchEndSide::winStreakText, &MatchEndSide::stateSwitch, &MatchEndSide::streakStateSwitch>();
}

Task<void> MatchEndSide::Setup(const Match& match, std::optional<std::int64_t> opponentId, int streak) {
    const bool hasWon = match.HasWon() != opponentId.has_value();
    stateSwitch->SetState(hasWon ? "won" : match.TimedOut ? "expired" : match.Conceded ? "conceded" : "lost");
    streakStateSwitch->SetState(hasWon ? "won" : streak > 0 ? "lost" : "zero");
    winStreakText->SetText(FormatNumber(streak));
    scoreText->node->SetActive(false); // hidden until the board is loaded
    if (!opponentId) {
        nameText->SetText(GetDisplayName(ServiceLocator::Social->Me()));
        return playerProfile->InitAsMe();
    }
    const PlayerProfile* profile = FindOpponentProfile(match);
    nameText->SetText(GetOpponentName(match));
    return playerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt);
}

void MatchEndSide::ShowScore(int score) {
    scoreText->SetText(FormatNumber(score));
    scoreText->node->SetActive(true);
}

void SingleMatchEnd::Describe(platform::Description& d) {
    d.Bind<&SingleMatchEnd::player, &SingleMatchEnd::opponent>();
}

Task<void> SingleMatchEnd::Setup(Match match, int streak) {
    if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    // For each match, the win streak that the opponent had when the match began.
    const auto& streaks = GameState::Player->record.match_opponent_win_streaks();
    const auto opponentStreak = streaks.find(match.UniqueId);
    WrapErrors(player->Setup(match, {}, streak));
    WrapErrors(
        opponent->Setup(match, match.OpponentId(),
                        (opponentStreak == streaks.end() ? 0 : opponentStreak->second) + (match.HasWon() ? 0 : 1)));
    const game::QuibbletGameState* availableState = match.Board ? match.Board->State() : nullptr;
    const auto state = availableState    ? std::optional(*availableState)
                       : OnlineMatches() ? co_await OnlineMatches()->Boards().FetchMatchState(match)
                                         : std::nullopt;
    if (!state) co_return;
    for (const auto& side : state->players())
        (side.player_id() == match.MyPlayerId ? player : opponent)->ShowScore(side.score());
}

} // namespace client
