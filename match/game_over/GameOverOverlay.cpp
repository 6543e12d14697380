#include "match/game_over/GameOverOverlay.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/MissedResults.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/Rematches.h"
#include "match/rules/BoardNames.h"
#include "platform/motion/Move.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"
#include "ui/DialogAnimations.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

#include <cmath>

namespace client {

using platform::Seconds;

namespace {
constexpr float tutorialCountdownTime = 10; // seconds until a newcomer's next match begins automatically
}

void GameOverOverlay::PlayerProfileUI::Describe(platform::Description& d) {
    using Side = PlayerProfileUI;
    d.Bind<&Side::profilePic, &Side::nameText, &Side::scoreText, &Side::wonState, &Side::concededState,
           &Side::concededText, &Side::timeExpiredState, &Side::timeExpiredText>();
}

void GameOverOverlay::OutcomeUI::Describe(platform::Description& d) {
    d.Bind<&OutcomeUI::increaseState, &OutcomeUI::decreaseState, &OutcomeUI::amountText>();
}

void GameOverOverlay::OutcomeUI::Show(int change, int amount) const {
    increaseState->SetActive(change > 0);
    decreaseState->SetActive(change < 0);
    amountText->SetText(FormatNumber(amount));
}

void GameOverOverlay::Describe(platform::Description& d) {
    using Overlay = GameOverOverlay;
    d.Bind<&Overlay::WinnerLight, &Overlay::WinnerTrophy, &Overlay::fade, &Overlay::panel, &Overlay::outcomeStateSwitch,
           &Overlay::lostHeaderText, &Overlay::myProfileUI, &Overlay::opponentProfileUI, &Overlay::friendWidget,
           &Overlay::rewards, &Overlay::leagues, &Overlay::leaguesClaimButton, &Overlay::OnLeaguesClaimButtonClicked,
           &Overlay::openChest, &Overlay::OnOpenChestClicked, &Overlay::gameStats, &Overlay::duelJourney,
           &Overlay::winStreakContainer, &Overlay::winStreakLabel, &Overlay::outcomeContainer, &Overlay::genericRewards,
           &Overlay::genericRewardsContainer>();
    d.Bind<&Overlay::myWinStreakUI, &Overlay::opponentWinStreakUI, &Overlay::myVsWinUI, &Overlay::opponentVsWinUI>();
    d.Bind<&Overlay::rematchButton, &Overlay::rematchLabel, &Overlay::stakesAmount, &Overlay::otherButtonsContainer,
           &Overlay::nextMatchButton, &Overlay::newMatchButton, &Overlay::tutorialRematchButton, &Overlay::homeButton,
           &Overlay::tutorialRematchLabel, &Overlay::tutorialTickDownFill, &Overlay::closeButton,
           &Overlay::rematchRequest, &Overlay::rematchRequestPicture, &Overlay::rematchRequestText>();
    d.Bind<&Overlay::OnRematchClicked, &Overlay::OnNewMatchClicked, &Overlay::OnNextMatchClicked,
           &Overlay::OnLobbyClicked, &Overlay::OnTutorialRematchClicked, &Overlay::Close>();
}

void GameOverOverlay::OnCreated() {
    duelJourney->exitChosen.Add(*this, [this](MatchExit exit) { Choose(exit); });
}

void GameOverOverlay::ShowJourney(const MatchResult& result) {
    const bool isJourney = IsDuelJourneyMatch(result.Match);
    duelJourney->node->SetActive(isJourney);
    if (!isJourney) return;
    gameStats->node->SetActive(false);
    rewards->node->SetActive(rewards->Show(result));
    duelJourney->RenderDuelJourney(result);
}

void GameOverOverlay::Display(const MatchResult& result, bool hasNextMatch) {
    const auto& match = result.Match;
    const auto outcome = result.Outcome;
    const bool isCancelled = match.WasCancelled();
    outcomeStateSwitch->SetState(isCancelled                    ? "cancelled"
                                 : outcome == MatchEnding::Won  ? "won"
                                 : outcome == MatchEnding::Lost ? "lost"
                                                                : "draw");
    lostHeaderText->SetText(
        Loc::alize(game::General, "gameoveroverlay_opponent_won_header", {{"name", result.OpponentName}}));
    ShowPlayers(result);

    rewards->node->SetActive(rewards->Show(result) && !isCancelled && !match.IsPractice);
    ShowModeRewards(result);
    gameStats->node->SetActive(!isCancelled && match.LocalType != game::LocalMatchType::ThemedDaily);
    gameStats->Show(result);
    ShowStreaks(result);
    ShowJourney(result);
    ShowNextButtons(match, hasNextMatch);
    stakesAmount->SetText(FormatNumber(match.StakesAmount));
    closeButton->SetActive(true);
    RenderButtons(leagues->SetupLeaguesLeaderboard(result.IsFirstView ? result.LeaguePoints : 0));
    tutorialRematchButton->SetActive(false);
    tutorialCountDownTimeRemaining = 0;

    WinnerLight->node->SetActive(false);
    if (!node->IsActive()) PlayAppearance(result);
}

void GameOverOverlay::UpdateNextMatch(const Match& match, bool hasNextMatch) {
    if (!IsOpen() || hasNextMatch == isNextOffered) return;
    ShowNextButtons(match, hasNextMatch);
    RenderButtons(leaguesClaimButton->node->IsActive());
    IgnoreTapsBriefly(); // avoids accidental taps on buttons that have moved
}

void GameOverOverlay::ShowNextButtons(const Match& match, bool hasNextMatch) {
    isNextOffered = hasNextMatch;
    const PlayerProfile* opponent = FindOpponentProfile(match);
    const bool belongsToMode = BelongsToMode(match), hasRematch = !belongsToMode && (!opponent || !opponent->IsDeleted);
    const auto [exit, label] = hasRematch      ? std::pair(MatchExit::Rematch, "rematch")
                               : hasNextMatch  ? std::pair(MatchExit::NextMatch, "match_next")
                               : belongsToMode ? std::pair(MatchExit::Lobby, "lobby_button_text")
                                               : std::pair(MatchExit::NewMatch, "match_new_opponent");
    largeButtonExit = exit;
    rematchLabel->SetText(Loc::alize(game::General, label));
    stakesAmount->node->SetActive(hasRematch && match.IsStakesMatch());
    nextMatchButton->SetActive(hasNextMatch && hasRematch);
    newMatchButton->SetActive(!belongsToMode && largeButtonExit != MatchExit::NewMatch);
}

void GameOverOverlay::ShowRematchRequest(const std::string& text) {
    const bool isNew = !text.empty() && !rematchRequest->IsActive();
    rematchRequest->SetActive(!text.empty());
    rematchRequestText->SetText(text);
    if (isNew) PunchScale(*rematchButton, {.06f, .06f, 0}, Seconds(.5), {3, 1});
}

void GameOverOverlay::ShowPlayers(const MatchResult& result) {
    const auto& match = result.Match;
    const std::int64_t me = GameState::Player->record.id();
    const auto showSide = [&](const PlayerProfileUI& side, const std::string& name,
                              const game::MatchCompletionPerformance& performance, bool isMe) {
        const bool hasGivenUp = match.Conceded && !match.IsCalledOff && (match.ConcededBy == me) == isMe;
        side.nameText->SetText(name);
        side.scoreText->SetText(FormatNumber(performance.total_points_won()));
        side.wonState->SetActive(performance.did_win());
        side.concededState->SetActive(hasGivenUp && !match.TimedOut);
        side.concededText->SetText(Loc::alize(HasInvitationFailed(match) ? "match_declined" : "match_conceded"));
        side.timeExpiredState->SetActive(hasGivenUp && match.TimedOut);
        side.timeExpiredText->SetText(Loc::alize(HasInvitationFailed(match) ? "match_no_time" : "match_timed_out"));
    };
    showSide(myProfileUI, Loc::alize(game::Embedded, "you"), result.MyPerformance, true);
    showSide(opponentProfileUI, result.OpponentName, result.OpponentPerformance, false);
    myProfileUI.profilePic->node->SetScale(result.MyPerformance.did_win() ? 1.2f : 1); // a larger picture after a win

    const PlayerProfile* profile = FindOpponentProfile(match);
    friendWidget->Init(profile && !profile->IsDeleted ? profile->PlayerId : 0, "game_over", false);
    WrapErrors(myProfileUI.profilePic->InitAsMe());
    for (const auto& picture : {opponentProfileUI.profilePic, rematchRequestPicture})
        WrapErrors(picture->InitAsOther(profile ? std::optional(*profile) : std::nullopt, match.IsPractice,
                                        match.OpponentIcon));
    opponentProfileUI.nameText->ResetFont();
    if (const int style = profile ? GetNameStyle(*profile) : 0) opponentProfileUI.nameText->UseCosmeticName(style);
}

void GameOverOverlay::PlayAppearance(const MatchResult& result) {
    node->SetActive(true);
    fade->opacity = 0;
    FadeTo(*fade, 1, {Seconds(.2)});
    panel->SetScale(.9f);
    ScaleTo(*panel, 1, {Seconds(.25), platform::Ease::OutBack});
    if (!result.IsFirstView || result.Outcome != MatchEnding::Won) return;
    PlayWinnerLight();
    rewards->AnimateRewards();
}

void GameOverOverlay::ShowModeRewards(const MatchResult& result) {
    genericRewardsContainer->SetActive(!result.ModeRewards.empty());
    ChestOpenedRewardItem::PopulateItemsFromGrants(genericRewards, result.ModeRewards);
}

void GameOverOverlay::RenderButtons(bool areLeaguePointsDue, bool afterLeagueReward) {
    const bool isChestFull = rewards->node->IsActive() && rewards->HasFullChest();
    openChest->SetActive(isChestFull);
    leaguesClaimButton->node->SetActive(areLeaguePointsDue);
    leaguesClaimButton->SetState(isChestFull ? "quiet" : "large");
    const bool isJourney = duelJourney->node->IsActive(); // journeys have their own buttons
    rematchButton->SetActive(!areLeaguePointsDue && !isJourney);
    otherButtonsContainer->SetActive(!areLeaguePointsDue && !isJourney && largeButtonExit != MatchExit::Lobby);
    homeButton->SetActive(areLeaguePointsDue && !isJourney); // once the points are claimed, another button leads home
    if (isJourney) closeButton->SetActive(duelJourney->RenderDuelJourneyButtons(areLeaguePointsDue, afterLeagueReward));
}

platform::Task<void> GameOverOverlay::ClaimLeaguePoints() {
    leaguesClaimButton->node->SetActive(false); // the points can be claimed only once
    co_await leagues->PlayLeagueRewardsAnimation(rewards->LeaguesPosition());
    RenderButtons(false, true);
}

platform::Task<void> GameOverOverlay::OpenChest() {
    co_await rewards->OpenChest();
    openChest->SetActive(rewards->HasFullChest());
    if (!openChest->IsActive()) leaguesClaimButton->SetState("large");
}

void GameOverOverlay::PlayWinnerLight() {
    using platform::Ease;
    auto& light = *WinnerLight;
    light.node->SetActive(true);
    light.opacity = 1;
    light.node->SetScale(.2f);
    ScaleTo(*light.node, 1, {Seconds(.5), Ease::OutCubic});
    RotateBy(*light.node, 40, {Seconds(2.4), Ease::OutCubic});
    FadeTo(light, 0, {.length = Seconds(1), .ease = Ease::InCubic, .delay = Seconds(1.4)});
    PunchScale(*WinnerTrophy, {.4f, .4f, 0}, Seconds(.6), {3, 1});
}

void GameOverOverlay::ShowStreaks(const MatchResult& result) {
    const bool isCounted = !result.Match.IsPractice && !result.Match.WasCancelled();
    outcomeContainer->SetActive(isCounted);
    winStreakContainer->SetActive(isCounted && result.IsFirstView);
    if (!isCounted) return;
    const auto& player = GameState::Player->record;
    const auto stats = player.player_stats().find(result.Match.Difficulty);
    const game::PlayerStatistics myStats =
        stats == player.player_stats().end() ? game::PlayerStatistics() : stats->second;
    const int streakBefore = myStats.prev_win_streak(), opponentStreak = result.OpponentWinStreak;
    const auto change = [](bool isWon, bool isLost, int streak) { return isWon ? 1 : isLost && streak > 0 ? -1 : 0; };
    const bool isWon = result.Outcome == MatchEnding::Won, isLost = result.Outcome == MatchEnding::Lost;
    const int myChange = change(isWon, isLost, streakBefore), theirChange = change(isLost, isWon, opponentStreak);
    winStreakLabel->SetText(
        Loc::alize(game::General, "match_win_streak_on", {{"board", NameBoard(result.Match.Difficulty)}}));
    myWinStreakUI.Show(myChange, myChange < 0 ? streakBefore : myStats.cur_win_streak());
    opponentWinStreakUI.Show(theirChange, opponentStreak + (theirChange > 0));
    const HeadToHeadWins wins = CountWins(result.OpponentId);
    myVsWinUI.Show(isWon, wins.Mine);
    opponentVsWinUI.Show(isLost, wins.Theirs);
}

void GameOverOverlay::ShowToNewcomer(bool hasNextMatch) {
    gameStats->node->SetActive(false);
    otherButtonsContainer->SetActive(false);
    if (!hasNextMatch) return rematchLabel->SetText(Loc::alize(game::General, "go_to_lobby"));
    rematchButton->SetActive(false);
    closeButton->SetActive(false);
    tutorialRematchButton->SetActive(true);
    homeButton->SetActive(true);
    tutorialCountDownTimeRemaining = tutorialCountdownTime;
    OnFrame();
}

void GameOverOverlay::OnFrame() {
    if (tutorialCountDownTimeRemaining <= 0 || ServiceLocator::UI->IsDialogOpen()) return;
    tutorialCountDownTimeRemaining -= float(platform::MainLoop::Get().FrameDelta().count());
    if (tutorialCountDownTimeRemaining <= 0) return HandleTutorialMatchNext("next_match_auto");
    const int seconds = int(std::ceil(tutorialCountDownTimeRemaining));
    tutorialRematchLabel->SetText(Loc::alize(game::General, "next_match_in", {{"time", std::to_string(seconds)}}));
    tutorialTickDownFill->fillAmount = tutorialCountDownTimeRemaining / tutorialCountdownTime;
}

void GameOverOverlay::HandleTutorialMatchNext(const char* trigger) {
    GameState::GameStartTrigger = trigger;
    Choose(MatchExit::Rematch);
}

void GameOverOverlay::Choose(MatchExit exit) {
    tutorialCountDownTimeRemaining = 0;
    exitChosen(exit);
}

void GameOverOverlay::Close() {
    if (!node->IsActive()) return;
    // The finished board of a journey match cannot be viewed, so closing the result leaves the match.
    if (duelJourney->node->IsActive()) return Choose(MatchExit::Lobby);
    closed();
}

} // namespace client
