#include "match/board/QuibbletsScoreDisplay.h"

#include "app/util/Culture.h"
#include "match/QuibbletsGameboard.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void QuibbletsScoreDisplay::Describe(Description& d) {
    d.Bind<&QuibbletsScoreDisplay::MyScore, &QuibbletsScoreDisplay::TheirScore, &QuibbletsScoreDisplay::MyProfileName,
           &QuibbletsScoreDisplay::TheirProfileName, &QuibbletsScoreDisplay::MyProfileCanvasGroup,
           &QuibbletsScoreDisplay::TheirProfileCanvasGroup>();
    d.Optional<&QuibbletsScoreDisplay::MyProfilePic, &QuibbletsScoreDisplay::TheirProfilePic>();
}

void QuibbletsScoreDisplay::Init() {
    const auto& match = Board().PlayedMatch();
    opponentName = match.OpponentName.empty() ? Loc::alize(game::General, "bot_name") : match.OpponentName;
    MyProfileName->SetText(Loc::alize(game::Embedded, "you"));
    TheirProfileName->SetText(opponentName);
    if (TheirProfilePic && !match.OpponentIcon.empty())
        if (const auto picture = Sprite::Parse("Art/Avatars/" + match.OpponentIcon)) TheirProfilePic->sprite = *picture;
}

void QuibbletsScoreDisplay::SyncScore(const game::QuibbletTurn* unseen) {
    const auto scoreOf = [&](std::int64_t id) {
        const auto* player = game::FindPlayer(Board().State(), id);
        return player ? player->score() : 0;
    };
    MyDisplayedScore = scoreOf(Board().MyPlayerId());
    TheirDisplayedScore = scoreOf(Board().OpponentId()) - (unseen ? unseen->total_score() : 0);
    ShowScores();
}

void QuibbletsScoreDisplay::ShowScores() {
    MyScore->SetText(FormatNumber(MyDisplayedScore));
    TheirScore->SetText(FormatNumber(TheirDisplayedScore));
}

void QuibbletsScoreDisplay::TickScoreUp(std::int64_t playerId, int amount) {
    const bool isMine = playerId == Board().MyPlayerId();
    (isMine ? MyDisplayedScore : TheirDisplayedScore) += amount;
    ShowScores();
    auto& label = *(isMine ? MyScore : TheirScore)->node;
    StopTweens(label);
    label.SetScale(1);
    PunchScale(label, {.35f, .35f, 0}, Seconds(.25), {2, 1});
}

void QuibbletsScoreDisplay::SetTurnOf(std::int64_t playerId) {
    const std::int64_t me = Board().MyPlayerId();
    FadeTo(*MyProfileCanvasGroup, playerId == me || !playerId ? 1 : .5f, {Seconds(.25)});
    FadeTo(*TheirProfileCanvasGroup, playerId != me ? 1 : .5f, {Seconds(.25)});
}

} // namespace client
