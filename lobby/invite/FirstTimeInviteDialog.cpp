#include "lobby/invite/FirstTimeInviteDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/invite/InviteReceivedDialog.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/Rematches.h"
#include "match/lobby/MatchList.h"
#include "match/stakes/GameStakesManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/FlyUpText.h"

namespace game {

/// Maximum number of invitations that are remembered as seen. It must exceed the number of open matches. Otherwise,
/// some of them would be announced again.
constexpr int maxSeenInvitations = 300;

PlayerCommand CreateMarkRecentlySeenInviteCommand(const std::vector<std::string>& matchIds) {
    MarkRecentlySeenInviteCommand payload;
    payload.mutable_match_ids()->Assign(matchIds.begin(), matchIds.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkRecentlySeenInviteCommand& command, CommandScope& scope) {
    auto& seen = *scope.player.record.mutable_invite_seen_matches();
    seen.MergeFrom(command.match_ids());
    if (seen.size() > maxSeenInvitations) seen.DeleteSubrange(0, seen.size() - maxSeenInvitations);
    return OkResult();
}

} // namespace game

namespace client {

using platform::Task;

namespace {

bool HasSeen(const Match& match) { return Contains(GameState::Player->record.invite_seen_matches(), match.UniqueId); }

/// Returns the matches that still have to be announced to the player, because another player has started them.
std::vector<Match> FindInvitations(const GameMatchManager& matches) {
    std::vector<Match> invitations;
    for (const auto& [id, match] : matches.AllMatches()) {
        const bool isNew = match.IsBotMatch ? match.TurnCount == 1 : WasChallenged(match);
        const bool isMyTurn = isNew && match.IsMyTurn() && !match.IsComplete();
        if ((isMyTurn || IsOpponentWaitingInDuel(match)) && FindOpponentProfile(match) && !HasSeen(match))
            invitations.push_back(match);
    }
    std::ranges::stable_partition(invitations, &IsOpponentWaitingInDuel);
    return invitations;
}

const char* BodyTextKey(const Match& match) {
    if (match.IsStakesMatch()) return "invite_dialog_body_challenge";
    return match.IsDuelMatch() ? "invite_dialog_body_duel" : "invite_dialog_body";
}

std::string DescribeInvitation(const Match& match) {
    const PlayerProfile* inviter = FindOpponentProfile(match);
    return Loc::alize(BodyTextKey(match),
                      {{"screenName", inviter ? EscapeUntrustedText(inviter->ScreenNameWithoutSuffix()) : ""}});
}

/// Whether the player is neither on the home screen nor in a match. Only then does a notice announce a waiting
/// opponent.
bool IsOnOtherScreen() {
    const auto* scene = ServiceLocator::UI ? dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene()) : nullptr;
    return scene && !scene->IsAtHome() && !HomeEntries::Get().isMatchShown();
}

void AnnounceWaitingOpponent(const Match& match) {
    if (!IsOpponentWaitingInDuel(match) || HasSeen(match)) return;
    HomePrompts::Get().PrioritizePrompt(HomePrompt::FirstInvitation);
    static std::string announcedMatch; // prevents a second notice when the same match is updated again
    if (!IsOnOtherScreen() || !Feature::IsUnlocked(game::KnownETs::InviteNotification) || !FindOpponentProfile(match) ||
        std::exchange(announcedMatch, match.UniqueId) == match.UniqueId)
        return;
    PlayClip("AchievementNotification");
    WrapErrors(FlyUpText::PlayGeneric(DescribeInvitation(match)));
}

Task<void> WatchForWaitingOpponents(bool) {
    if (!OnlineMatches()) co_return;
    ServiceLocator::Matches->OnMatchUpdated.Add(HomeEntries::Get(), &AnnounceWaitingOpponent);
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        AnnounceWaitingOpponent(match); // the player may have opened the game because of this match
}

Task<bool> PromptInviteReceived(HomeArrival) {
    if (!OnlineMatches() || !Feature::IsUnlocked(game::KnownETs::InviteNotification)) co_return false;
    auto invitations = FindInvitations(*OnlineMatches());
    if (invitations.empty()) co_return false;
    co_await FirstTimeInviteDialog::Display(std::move(invitations));
    co_return true;
}

/// Formats the time that is left for the player's first move, rounded to hours or minutes.
std::string FormatTimeToMove(int secondsLeft) {
    const int seconds = secondsLeft + 1;
    return seconds > 3600 ? Loc::alize("hours", {{"amount", std::to_string((seconds + 1800) / 3600)}})
                          : Loc::alize("minutes", {{"amount", std::to_string((seconds + 30) / 60)}});
}

} // namespace

Task<bool> FirstTimeInviteDialog::Display(std::vector<Match> matches) {
    return ShowForAnswer<bool>("UI/Dialogs/FirstTimeInviteDialog", std::move(matches));
}

void FirstTimeInviteDialog::Describe(platform::Description& d) {
    using Dialog = FirstTimeInviteDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::BodyText, &Dialog::StakesAmount, &Dialog::PrizeAmount, &Dialog::ExpiryLabel, &Dialog::StakesSection,
           &Dialog::Difficulty, &Dialog::PlayerProfilePic, &Dialog::FriendWidget, &Dialog::OnOkClicked>();
}

void FirstTimeInviteDialog::Show() {
    const auto& matches = GetSubject<std::vector<Match>>();
    const Match& match = matches.front();
    std::vector<std::string> ids;
    for (const Match& invitation : matches) ids.push_back(invitation.UniqueId);
    WrapErrors(Enqueue(game::CreateMarkRecentlySeenInviteCommand(ids)));

    const PlayerProfile* inviter = FindOpponentProfile(match);
    BodyText->SetText(DescribeInvitation(match));
    StakesSection->SetActive(match.IsStakesMatch());
    StakesAmount->SetText(FormatNumber(match.StakesAmount));
    const auto stakes = game::FindStakes(*GameState::Player, match.UniqueId, match.StakesAmount);
    PrizeAmount->SetText(FormatNumber(stakes ? stakes->reward_amount() : 0));
    // The invitation may be days old, so less time may be left than the format gives for a turn.
    const int secondsLeft =
        std::min(match.FormatConfiguration.ExpirySeconds, match.SecondsTillExpires(GameTime::Now()));
    const int shownSecondsLeft = match.IsDuelMatch() ? 0 : secondsLeft;
    // Closes the dialog if the match ends, or if the player takes the turn on another device.
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this, before = match](const Match& now) {
            const bool hasPlayed = now.TurnCount > before.TurnCount && !now.IsMyTurn();
            if (now.UniqueId == before.UniqueId && (now.IsComplete() || hasPlayed)) Close();
        });
    ExpiryLabel->node->SetActive(shownSecondsLeft > 0);
    ExpiryLabel->SetText(Loc::alize("invite_dialog_time", {{"time", FormatTimeToMove(shownSecondsLeft)}}));
    const std::string difficulty = match.Difficulty.empty() ? GameState::CurrentGameDifficulty() : match.Difficulty;
    Difficulty->SetText(Loc::alize("creatematch_header", {{"difficulty", Loc::Difficulty(difficulty)}}));
    FriendWidget->node->SetActive(inviter != nullptr);
    if (!inviter) return;
    FriendWidget->Init(inviter->PlayerId, "challenge", false);
    WrapErrors(PlayerProfilePic->InitAsOther(*inviter));
}

void FirstTimeInviteDialog::OnOkClicked() {
    const std::string id = GetSubject<std::vector<Match>>().front().UniqueId;
    CloseWith(true);
    ServiceLocator::Matches->OnOpenMatchRequested(id);
}

void FirstTimeInviteDialog::Close() {
    if (!std::exchange(isReported, true)) {
        StatsProps properties = GetMatchProperties(GetSubject<std::vector<Match>>().front());
        properties[StatsProp::accepted] = answer;
        Stats::Count(StatsAction::match_popup_received, std::move(properties));
    }
    AnswerDialog::Close();
}

void RegisterInvitations(Features& features) {
    features.commands->Add<game::MarkRecentlySeenInviteCommand>(game::SavePolicy::Deferred);
    features.Layout<FirstTimeInviteDialog>("UI/Dialogs/FirstTimeInviteDialog");
    features.Layout<InviteReceivedDialog>("UI/Dialogs/InviteReceivedDialog");
    HomeEntries::Get().AddPrompt(HomePrompt::FirstInvitation, &PromptInviteReceived);
    features.AtSessionStart(&WatchForWaitingOpponents);
}

} // namespace client
