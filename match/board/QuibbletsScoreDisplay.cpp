#include "match/board/QuibbletsScoreDisplay.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace platform;

void QuibbletsScoreDisplay::Describe(Description& d) {
    d.Bind<&QuibbletsScoreDisplay::MyScore, &QuibbletsScoreDisplay::TheirScore, &QuibbletsScoreDisplay::MyProfileName,
           &QuibbletsScoreDisplay::TheirProfileName, &QuibbletsScoreDisplay::MyProfileCanvasGroup,
           &QuibbletsScoreDisplay::TheirProfileCanvasGroup, &QuibbletsScoreDisplay::NormalLayout,
           &QuibbletsScoreDisplay::wackyModeOverLayout, &QuibbletsScoreDisplay::wackyModeStateSwitch>();
    d.Optional<&QuibbletsScoreDisplay::MyProfilePic, &QuibbletsScoreDisplay::TheirProfilePic,
               &QuibbletsScoreDisplay::MyTurnRing, &QuibbletsScoreDisplay::TheirTurnRing,
               &QuibbletsScoreDisplay::TheirOnlineState, &QuibbletsScoreDisplay::MyDuelTimerFill,
               &QuibbletsScoreDisplay::TheirDuelTimerFill>();
}

void QuibbletsScoreDisplay::OnCreated() {
    Model().changed.Add(*this, &QuibbletsScoreDisplay::UpdateFromMatch);
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, &QuibbletsScoreDisplay::ExtendTheirTimer);
    if (ServiceLocator::Social)
        ServiceLocator::Social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile& other) {
            if (other.PlayerId == Model().OpponentId()) ShowOpponentName(*TheirProfileName);
        });
    UpdateFromMatch();
}

void QuibbletsScoreDisplay::UpdateFromMatch() {
    if (std::string opponentKey = MakeOpponentKey(); opponentKey != shownOpponentKey) {
        shownOpponentKey = std::move(opponentKey);
        ShowPlayers();
    }
    switch (Model().Phase()) {
    case MatchPhase::Idle:
        NormalLayout->SetActive(true);
        wackyModeOverLayout->SetActive(false);
        return ShowPlayers();
    case MatchPhase::ShowingUnseenTurn: return SyncScore(Model().UnseenTurn());
    case MatchPhase::StartingTurn:
        fullRingSeconds = 0;
        opponentExpiresOn = 0;
        return ShowActivePlayer(Model().MyPlayerId());
    case MatchPhase::OpponentTurn: return ShowActivePlayer(Model().OpponentId());
    case MatchPhase::Over: SyncScore(); return ShowActivePlayer(0);
    case MatchPhase::Scoring:
        if (Model().Match().IsDuelMatch()) ShowActivePlayer(0);
        break;
    case MatchPhase::Playing: break;
    }
}

std::string QuibbletsScoreDisplay::MakeOpponentKey() const {
    const PlayerProfile* opponent = FindOpponentProfile(Model().Match());
    const std::int64_t id = Model().OpponentId();
    return opponent ? fmt::format("{} {} {} {} {} {}", id, opponent->ScreenName, opponent->AvatarUrl,
                                  opponent->CosmeticAvatarId, opponent->CosmeticFrameId, opponent->CosmeticNameId)
                    : std::to_string(id);
}

void QuibbletsScoreDisplay::DrawDuelTimer() {
    const bool isMine = Model().Phase() == MatchPhase::Playing && Model().Match().IsDuelMatch();
    SafeSetActive(MyDuelTimerFill, isMine);
    if (!isMine || !MyDuelTimerFill) return;
    const float secondsLeft = Model().Turn().TimeRemaining;
    if (fullRingSeconds == 0)
        fullRingSeconds = std::max(secondsLeft, float(Model().GetTurnTimerSeconds()));
    else if (secondsLeft > shownSecondsLeft)
        fullRingSeconds = secondsLeft;
    shownSecondsLeft = secondsLeft;
    // Moves the ring in steps of half a second, like the ring of MatchTimer.
    MyDuelTimerFill->fillAmount = std::ceil(secondsLeft * 2) / 2 / std::max(1.f, fullRingSeconds);
}

void QuibbletsScoreDisplay::AnimateOpponentTimer(std::int64_t seconds) {
    StopTweens(*TheirDuelTimerFill);
    TheirDuelTimerFill->fillAmount = 1;
    FillTo(*TheirDuelTimerFill, 0, {Seconds(seconds), Ease::Linear});
}

void QuibbletsScoreDisplay::ExtendTheirTimer(const Match& match) {
    const bool isShown = match.UniqueId == Model().Match().UniqueId && Model().Phase() == MatchPhase::OpponentTurn;
    if (!isShown || !match.IsDuelMatch() || match.IsComplete() || !TheirDuelTimerFill) return;
    // Restarts the timer if the opponent has got more time for the turn.
    const std::int64_t defaultExpiryTime = match.LastMoveOn + match.FormatConfiguration.ExpirySeconds;
    const std::int64_t extension = match.ExpiresOn - std::max(opponentExpiresOn, defaultExpiryTime);
    opponentExpiresOn = std::max(opponentExpiresOn, match.ExpiresOn);
    if (extension > 0) AnimateOpponentTimer(extension);
}

void QuibbletsScoreDisplay::OnFrame() {
    DrawDuelTimer();
    const Seconds now = MainLoop::Get().RealTime();
    if (now < nextUpdate) return;
    nextUpdate = now + Seconds(1);
    const client::Match& match = Model().Match();
    // The tutorial's opponent always appears online.
    const bool isTutorialOpponent = !Model().State().tutorial_name().empty();
    SafeSetActive(TheirOnlineState,
                  isTutorialOpponent || (!match.IsPractice && OnlineMatches() &&
                                         OnlineMatches()->IsMatchPlayerOnline(match, match.OpponentId())));
}

void QuibbletsScoreDisplay::ShowPlayers() {
    MyProfileName->SetText(GetMyName());
    ShowOpponentName(*TheirProfileName);
    for (const auto& picture : MyProfilePic) ShowPicture(*picture, true);
    for (const auto& picture : TheirProfilePic) ShowPicture(*picture, false);
}

void QuibbletsScoreDisplay::ShowOpponentName(TextLabel& label) const {
    label.ResetFont();
    label.SetText(Model().OpponentName());
    const PlayerProfile* opponent = FindOpponentProfile(Model().Match());
    if (const int style = opponent ? GetNameStyle(*opponent) : 0) label.UseCosmeticName(style);
}

void QuibbletsScoreDisplay::ShowPicture(PlayerProfilePic& picture, bool isMine) const {
    if (!GameState::Player) return;
    const client::Match& match = Model().Match();
    const PlayerProfile* opponent = FindOpponentProfile(match);
    WrapErrors(isMine ? picture.InitAsMe()
                      : picture.InitAsOther(opponent ? std::optional(*opponent) : std::nullopt, match.IsPractice,
                                            match.OpponentIcon));
}

int QuibbletsScoreDisplay::ScoreOf(std::int64_t playerId) const {
    const auto* player = game::FindPlayer(Model().State(), playerId);
    return player ? player->score() : 0;
}

void QuibbletsScoreDisplay::SyncScore(const game::QuibbletTurn* unseenTurn) {
    MyDisplayedScore = ScoreOf(Model().MyPlayerId());
    TheirDisplayedScore = ScoreOf(Model().OpponentId()) - (unseenTurn ? unseenTurn->total_score() : 0);
    ShowScores();
}

void QuibbletsScoreDisplay::ShowScores() {
    SafeSetText(MyScore, FormatNumber(MyDisplayedScore));
    SafeSetText(TheirScore, FormatNumber(TheirDisplayedScore));
}

void QuibbletsScoreDisplay::DisplayWackyMatchOver(MatchEnding outcome) {
    constexpr std::array stateNames{"won", "lost", "draw"};
    NormalLayout->SetActive(false);
    wackyModeOverLayout->SetActive(true);
    wackyModeStateSwitch->SetState(stateNames.at(size_t(outcome)));
}

void QuibbletsScoreDisplay::TickScoreUp(std::int64_t playerId, int amount) {
    const bool isMine = playerId == Model().MyPlayerId();
    int& displayedScore = isMine ? MyDisplayedScore : TheirDisplayedScore;
    displayedScore = std::min(displayedScore + amount, std::max(displayedScore, ScoreOf(playerId)));
    ShowScores();
    auto& label = *ScoreNodeOf(playerId);
    StopTweens(label);
    label.SetScale(1);
    PunchScale(label, {.35f, .35f, 0}, Seconds(.25), {2, 1});
}

void QuibbletsScoreDisplay::ShowActivePlayer(std::int64_t playerId) {
    const std::int64_t me = Model().MyPlayerId();
    SafeSetActive(MyTurnRing, playerId == me);
    SafeSetActive(TheirTurnRing, playerId && playerId != me);
    if (TheirDuelTimerFill) {
        const bool showsTimer = playerId && playerId != me && Model().Match().IsDuelMatch();
        TheirDuelTimerFill->node->SetActive(showsTimer);
        if (showsTimer) AnimateOpponentTimer(Model().GetTurnTimerSeconds());
    }
    const bool isDuel = Model().Match().IsDuelMatch();
    for (const auto& group : MyProfileCanvasGroup) FadeTo(*group, !isDuel || playerId == me ? 1 : .5f, {Seconds(.25)});
    for (const auto& group : TheirProfileCanvasGroup)
        FadeTo(*group, !isDuel || (playerId && playerId != me) ? 1 : .5f, {Seconds(.25)});
}

} // namespace client
