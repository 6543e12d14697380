#include "match/game_over/GameOverBottomOverlay.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/WackyMode.h"
#include "services/social/SocialManager.h"
#include "ui/DialogAnimations.h"
#include "ui/Icons.h"
#include "ui/UIUtils.h"

namespace client {

void GameOverBottomOverlay::Describe(platform::Description& d) {
    using Bar = GameOverBottomOverlay;
    d.Bind<&Bar::GameEndText, &Bar::resultButton, &Bar::NextMatchButton, &Bar::LobbyButton,
           &Bar::wackyLeaderboardContainer, &Bar::wackyRematchButton, &Bar::wackyNewMatchButton,
           &Bar::wackyNewMatchIcon, &Bar::wackyRankLabel, &Bar::wackyRankUpArrow, &Bar::wackyRankDownArrow>();
    d.Bind<&Bar::OnGameOverStatsButtonClicked, &Bar::OnNextMatchClicked, &Bar::OnBackToLobbyClicked,
           &Bar::OnRematchClicked, &Bar::OnNewMatchClicked, &Bar::OnWackyModeLeaderboardClicked>();
}

void GameOverBottomOverlay::Render(const Match& match, bool hasNextMatch) {
    node->SetActive(true);
    matchFormat = match.IsWackyMode() ? match.FormatName : "";
    GameEndText->SetText(DescribeResult(match));
    resultButton->SetActive(matchFormat.empty()); // the result of a wacky match is always visible above the board
    NextMatchButton->SetActive(hasNextMatch);
    SetupWackyMode();
}

void GameOverBottomOverlay::UpdateNextMatch(bool hasNextMatch) {
    if (hasNextMatch == NextMatchButton->IsActive()) return;
    NextMatchButton->SetActive(hasNextMatch);
    UpdateLobbyButton();
    if (node->IsActive()) IgnoreTapsBriefly(); // avoids accidental taps on buttons that have just changed
}

void GameOverBottomOverlay::UpdateLobbyButton() {
    const bool hasNextMatch = NextMatchButton->IsActive();
    LobbyButton->node->SetActive(matchFormat.empty() ? !hasNextMatch : !wackyNewMatchButton->IsActive());
    LobbyButton->SetState(hasNextMatch ? "beside" : "alone");
}

void GameOverBottomOverlay::SaveRankBeforeMatch(const Match& match) {
    const auto event = match.IsWackyMode() ? WackyMode::GetActiveEventInstance() : std::nullopt;
    rankBefore = event ? ServiceLocator::Social->Events->GetKnownPlace(*event) : std::nullopt;
}

void GameOverBottomOverlay::SetupWackyMode() {
    activeWackyModeEvent.reset();
    const auto* mode = matchFormat.empty() ? nullptr : WackyMode::GetActiveMatchConfig();
    const bool isSameMode = mode && mode->match_format() == matchFormat;
    wackyLeaderboardContainer->SetActive(isSameMode);
    wackyRematchButton->SetActive(isSameMode);
    GameEndText->node->SetActive(!isSameMode);
    wackyNewMatchButton->SetActive(mode);
    UpdateLobbyButton();
    if (mode) SetSprite(*wackyNewMatchIcon, mode->icon_asset());
    if (!isSameMode) return;
    activeWackyModeEvent = WackyMode::GetActiveEventInstance();
    wackyRankUpArrow->SetActive(false);
    wackyRankDownArrow->SetActive(false);
    wackyRankLabel->SetText("...");
    if (activeWackyModeEvent) WrapErrors(UpdateLeaderboard(*activeWackyModeEvent));
}

void GameOverBottomOverlay::OnWackyModeLeaderboardClicked() {
    if (WackyMode::ShowLeaderboard) WrapErrors(WackyMode::ShowLeaderboard(matchFormat));
}

void GameOverBottomOverlay::OnFrame() {
    if (activeWackyModeEvent && GameTime::Now() >= activeWackyModeEvent->EndsOn) SetupWackyMode();
}

platform::Task<void> GameOverBottomOverlay::UpdateLeaderboard(EventInstance event) {
    const auto ranking = co_await ServiceLocator::Social->Events->GetLeaderboardForEvent(event);
    const bool isStillShown = activeWackyModeEvent && activeWackyModeEvent->UniqueId == event.UniqueId;
    if (!isStillShown) co_return;
    // Without a rank, clears the label. The button still opens the leaderboard.
    if (!ranking || !ranking->Me) co_return wackyRankLabel->SetText("");
    const int rank = ranking->Me->Rank + 1, previousRank = rankBefore.value_or(rank);
    wackyRankLabel->SetText(FormatRank(rank));
    wackyRankUpArrow->SetActive(rank < previousRank);
    wackyRankDownArrow->SetActive(rank > previousRank);
}

} // namespace client
