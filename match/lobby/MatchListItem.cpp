#include "match/lobby/MatchListItem.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "levels/LetterBag.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/Rematches.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/MatchList.h"
#include "match/lobby/MatchOpener.h"
#include "match/lobby/NewMatches.h"
#include "match/practice/PracticeCommands.h"
#include "match/records/MatchResult.h"
#include "match/rules/PracticeMatches.h"
#include "match/rules/WackyMode.h"
#include "match/stakes/GameStakesManager.h"
#include "platform/devices/Devices.h"
#include "services/social/SocialManager.h"
#include "social/friends/PeopleList.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/HighlightableElements.h"
#include "ui/Icons.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"
#include "ui/widgets/BadgeNumber.h"
#include "ui/widgets/FlyUpText.h"
#include "ui/widgets/GameButton.h"

namespace client {

using platform::DetachedTask;

namespace {

constexpr const char *defaultColour = "#5B6B86", *warningColour = "#C2412B", *wackyColour = "#E6E0FF";

std::string DescribeScore(const Match& match) {
    const game::QuibbletGameState* state = match.Board ? match.Board->State() : nullptr;
    if (!state || state->history().empty()) return "";
    const auto scoreOf = [](const game::QuibbletGamePlayer* side) { return side ? side->score() : 0; };
    return fmt::format("{} : {}", scoreOf(game::FindPlayer(*state, match.MyPlayerId)),
                       scoreOf(game::FindOpponent(*state, match.MyPlayerId)));
}

/// Returns the number of unread messages of the opponent. Returns none if the chat is empty, or if the player has
/// blocked the opponent.
std::optional<int> CountUnreadChat(const Match& match) {
    if (match.IsPractice || !match.ChatRoom || match.ChatMessages.empty()) return {};
    const auto& me = OnlineMatches() ? OnlineMatches()->Service().Me() : std::nullopt;
    if (me && me->IsBlocked(match.OpponentId())) return {};
    const int lastSeenTime =
        platform::Devices::Get().store.preferences.GetInt(match.ChatRoom->RoomId + "_lastMessage", 0);
    return int(std::ranges::count_if(match.ChatMessages, [&](const MatchUserMessage& message) {
        return message.SentOn > lastSeenTime && message.SentBy != match.MyPlayerId;
    }));
}

/// Finds the buy-in and the prize of a match for gems; none for other matches.
auto FindTable(const Match& match) {
    return match.IsStakesMatch() ? game::FindStakes(*GameState::Player, match.UniqueId, match.StakesAmount)
                                 : std::nullopt;
}

bool HasTimeLimit(const Match& match) {
    return match.SecondsTillExpires(GameTime::Now()) < std::numeric_limits<int>::max();
}

std::string DescribeStatus(const Match& match, bool isUnseenResult) {
    if (isUnseenResult) return DescribeLastMove(match); // does not reveal the result before the player opens the board
    if (match.IsComplete()) return DescribeResult(match);
    if (WasChallenged(match)) return Loc::alize("match_challenged");
    if (IsRematchByOpponent(match)) return Loc::alize("match_his_rematch");
    const std::string move = DescribeLastMove(match);
    if (!move.empty()) return move;
    if (match.IsMyTurn())
        return Loc::alize(match.HasCurrentPlayerDepositedStakes() ? "play_first_turn_paid" : "play_first_turn");
    return match.Players.size() < 2
               ? ""
               : Loc::alize("turn_description_format_start", {{"screenName", GetOpponentName(match)}});
}

} // namespace

void MatchListItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchListItem::playerProfile, &MatchListItem::nameText, &MatchListItem::descText, &MatchListItem::scoreText,
           &MatchListItem::timeRemainingText, &MatchListItem::playText, &MatchListItem::stateSwitch,
           &MatchListItem::onlineBadge, &MatchListItem::chatIcon, &MatchListItem::chatBadge,
           &MatchListItem::chatBadgeText, &MatchListItem::duelModeIcon, &MatchListItem::lightningModeIcon,
           &MatchListItem::modeIcon, &MatchListItem::difficultyIcon, &MatchListItem::HighStakesFrame,
           &MatchListItem::HighStakesIcon, &MatchListItem::HighStakesAmount, &MatchListItem::timeRemaining,
           &MatchListItem::lastLine, &MatchListItem::StartButton, &MatchListItem::rematchButton,
           &MatchListItem::detailsButton, &MatchListItem::MatchDetails, &MatchListItem::concedeBtnText,
           &MatchListItem::blockButton, &MatchListItem::rematchPrice, &MatchListItem::rematchPriceText>();
    d.Bind<&MatchListItem::OnClicked, &MatchListItem::OnChatClicked, &MatchListItem::OnRematchClicked,
           &MatchListItem::OnDetailsClicked, &MatchListItem::OnDetailsUnderlayClicked, &MatchListItem::OnConcedeClicked,
           &MatchListItem::OnBlockClicked>();
}

void MatchRows::Describe(platform::Description& d) {
    ScrollingListMultiView::Describe(d);
    d.Bind<&MatchRows::lastLineHeight>();
}

float MatchRows::SizeOf(const ListCellData& item) const {
    const float defaultSize = ScrollingListMultiView::SizeOf(item);
    const auto* row = dynamic_cast<const MatchItemData*>(&item);
    if (!row) return defaultSize;
    const auto table = FindTable(row->MatchInfo);
    return HasTimeLimit(row->MatchInfo) || (table && table->reward_amount() > 0) ? defaultSize + lastLineHeight
                                                                                 : defaultSize;
}

void MatchListItem::OnNewDataReceived() {
    const Match& match = DataAs<MatchItemData>().MatchInfo;
    const PlayerProfile* profile = FindOpponentProfile(match);
    WrapErrors(playerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt, match.IsPractice,
                                          match.OpponentIcon));
    nameText->SetText(GetOpponentName(match));
    nameText->ResetFont();
    if (const int style = profile ? GetNameStyle(*profile) : 0) nameText->UseCosmeticName(style);
    const bool isUnseenResult = IsUnseenResult(match, !IsResultUnrecorded(match), UnixNow());
    const std::string statusText = DescribeStatus(match, isUnseenResult),
                      score = match.IsComplete() ? "" : DescribeScore(match);
    descText->SetText(statusText);
    descText->node->SetActive(!statusText.empty());
    const bool isLost =
        match.IsComplete() && !isUnseenResult && !match.HasWon() && !match.WasDraw() && !match.WasCancelled();
    descText->SetColour(*platform::Colour::Parse(isLost ? warningColour : defaultColour));
    scoreText->SetText(score);
    scoreText->node->SetActive(!score.empty());
    const bool canPlay =
        !match.IsComplete() && (match.IsPractice || match.IsMyTurn() || IsOpponentWaitingInDuel(match));
    stateSwitch->SetState(isUnseenResult ? "news" : match.IsComplete() ? "complete" : canPlay ? "active" : "waiting");
    RegisterForTutorials(canPlay);
    playText->SetText(Loc::alize(WasChallenged(match) ? "accept_match" : "home_play"));
    SetDifficultyIcon(*difficultyIcon,
                      match.Difficulty.empty() ? GameState::CurrentGameDifficulty() : match.Difficulty);
    duelModeIcon->SetActive(match.IsDuelMatch());
    lightningModeIcon->SetActive(match.IsFastMatch() || match.IsFastBotsMatch());
    ShowMode(match);
    ShowPrize(match);
    const auto* activeMode = match.IsWackyMode() ? WackyMode::GetActiveMatchConfig() : nullptr;
    const bool isModeAvailable = !match.IsWackyMode() || (activeMode && activeMode->match_format() == match.FormatName);
    // Tutorial opponents play only one match.
    const bool isTutorialOpponent = match.IsPractice && !match.OpponentIcon.empty();
    rematchButton->SetActive(match.IsComplete() && !isUnseenResult && isModeAvailable && !isTutorialOpponent &&
                             (!profile || !profile->IsDeleted));
    rematchPrice->SetActive(match.IsStakesMatch()); // a tap on the rematch button pays this amount at once
    rematchPriceText->SetText(FormatNumber(match.StakesAmount));
    detailsButton->SetActive(!match.IsComplete());
    auto& openMenuMatchId = *DataAs<MatchItemData>().OpenMenuMatchId;
    if (match.IsComplete() && match.UniqueId == openMenuMatchId)
        openMenuMatchId.clear(); // the match has ended while its menu was open
    MatchDetails->SetActive(match.UniqueId == openMenuMatchId);
    concedeBtnText->SetText(Loc::alize(WasChallenged(match)                              ? "decline"
                                       : match.TurnCount < 2 || match.Players.size() < 2 ? "match_remove"
                                                                                         : "concede"));
    blockButton->SetActive(profile && !profile->IsBot && OnlineMatches() &&
                           !OnlineMatches()->Service().IsBlocked(profile->PlayerId));
    UpdateTime();
}

void MatchListItem::RegisterForTutorials(bool canPlay) {
    const char* kind = DataAs<MatchItemData>().MatchInfo.IsPractice ? "Practice" : "";
    for (const auto& [highlightedNode, key] :
         {std::pair(node, "ActiveMatchItem"), {StartButton, "ActiveMatchItemStartButton"}}) {
        auto& element = *highlightedNode->Get<UXHighlightableElement>();
        element.UnRegister();
        element.HighlightKey = fmt::format("{}{}", key, kind);
        if (canPlay) element.Register();
        highlightedNode->Get<GameButton>()->EventButtonID =
            canPlay ? fmt::format("ActiveMatchStartButton{}", kind) : "";
    }
}

/// Shows wacky matches in another colour, with the icon of their mode.
void MatchListItem::ShowMode(const Match& match) {
    const auto* mode = WackyMode::GetMatchConfig(match);
    node->Get<platform::Image>()->SetColour(*platform::Colour::Parse(mode ? wackyColour : "#FFFFFF"));
    modeIcon->node->SetActive(mode);
    if (mode) SetIcon(*modeIcon, mode->icon_asset());
}

/// Shows the icon and the prize of a match for gems.
void MatchListItem::ShowPrize(const Match& match) {
    const auto table = FindTable(match);
    const bool hasPicture = table && !table->table_icon().empty();
    HighStakesIcon->node->SetActive(hasPicture);
    if (hasPicture) HighStakesIcon->sprite = *platform::Sprite::Parse(table->table_icon());
    const int prize = table ? table->reward_amount() : 0;
    HighStakesFrame->SetActive(prize > 0);
    HighStakesAmount->SetText(FormatNumber(prize));
}

void MatchListItem::OnFrame() {
    if (lastTick.count() > 0 && platform::MainLoop::Get().RealTime() - lastTick > platform::Seconds(1)) UpdateTime();
}

void MatchListItem::UpdateTime() {
    lastTick = platform::MainLoop::Get().RealTime();
    const Match& match = DataAs<MatchItemData>().MatchInfo;
    const GameMatchManager* online = match.IsPractice ? nullptr : OnlineMatches();
    onlineBadge->SetActive(online && online->IsMatchPlayerOnline(match, match.OpponentId()));
    const auto unreadCount = CountUnreadChat(match);
    chatIcon->SetActive(unreadCount.has_value());
    chatBadge->SetActive(unreadCount.value_or(0) > 0);
    chatBadgeText->SetText(BadgeNumber(unreadCount.value_or(0)));
    timeRemaining->SetActive(HasTimeLimit(match));
    lastLine->SetActive(timeRemaining->IsActive() || HighStakesFrame->IsActive());
    if (!timeRemaining->IsActive()) return;
    const int secondsLeft = match.SecondsTillExpires(GameTime::Now());
    const bool endsSoon = secondsLeft <= 5 * 60 || match.IsFastMatch() || match.IsFastBotsMatch();
    timeRemainingText->SetText(
        endsSoon ? Loc::alize("match_ending_soon")
                 : Loc::alize("match_time_left", {{"time", FormatTimeLeft(std::chrono::seconds(secondsLeft), 2)}}));
    const bool isUrgent = online && ExpiresSoon(match, online->Service().ExpiryReminders(), UnixNow());
    timeRemainingText->SetColour(*platform::Colour::Parse(isUrgent ? warningColour : defaultColour));
}

void MatchListItem::Open(bool showChat) {
    const auto& row = DataAs<MatchItemData>();
    row.Open(row.MatchInfo.UniqueId, showChat);
}

void MatchListItem::OnBlockClicked() {
    if (const PlayerProfile* profile = FindOpponentProfile(DataAs<MatchItemData>().MatchInfo))
        WrapErrors(BlockPlayer(*profile));
    CloseDetails();
}

void MatchListItem::OnDetailsClicked() {
    const auto& row = DataAs<MatchItemData>();
    *row.OpenMenuMatchId = row.MatchInfo.UniqueId;
    ContainingView().Refresh(); // redraws all rows, which closes any other menu
}

void MatchListItem::CloseDetails() {
    DataAs<MatchItemData>().OpenMenuMatchId->clear();
    MatchDetails->SetActive(false);
}

DetachedTask<void> MatchListItem::BeginRematch() {
    const auto row = std::make_shared<MatchItemData>(DataAs<MatchItemData>());
    const Match& match = row->MatchInfo;
    std::string newMatchId;
    if (match.IsPractice)
        newMatchId =
            co_await BeginPractice(*ServiceLocator::UI->ActiveScene(), match.Difficulty, "rematch", match.UniqueId);
    else
        newMatchId = co_await BeginNewMatch(RematchOf(match));
    if (!newMatchId.empty()) row->Open(newMatchId, false);
}

namespace {

/// Whether conceding deletes the match instead of losing it. This is the case until both players have taken a turn.
bool WouldBeRemoved(const Match& match) { return match.TurnCount <= 1 || match.Players.size() < 2; }

/// Returns whether to concede the match. If the opponent would win it, asks the player for confirmation. Otherwise
/// returns true at once.
platform::Task<bool> ConfirmConceding(Match match) {
    if (WouldBeRemoved(match) || WasChallenged(match)) co_return true;
    co_return co_await ConfirmDialog::Display(
        ConfirmDisposition::Neutral, Loc::alize("resign_confirm_header"),
        Loc::alize(match.IsStakesMatch() ? "resign_table_confirm_body" : "resign_confirm_body"));
}

/// Concedes an online match. If the opponent would win it, asks the player for confirmation first. The opponent may
/// take a turn meanwhile, so this is checked again before the match is conceded.
DetachedTask<void> ConcedeWithConfirmation(Match match) {
    const auto findMatch = [id = match.UniqueId]() -> const Match* {
        return OnlineMatches() ? OnlineMatches()->Service().Find(id) : nullptr;
    };
    while (co_await ConfirmConceding(match)) {
        const bool isRemoved = WouldBeRemoved(match);
        const Match* current = findMatch();
        if (!current || current->IsComplete()) co_return;
        if (WouldBeRemoved(*current) == isRemoved) {
            const auto givenUpBy = isRemoved ? GivenUpBy::Nobody : GivenUpBy::Player;
            if (co_await OnlineMatches()->Turns().ConcedeMatch(*current, givenUpBy)) co_return;
            current = findMatch();
            if (!current || current->IsComplete()) co_return;
            // The match goes on, although the list has already shown it as given up.
            if (WouldBeRemoved(*current) == isRemoved)
                co_return co_await FlyUpText::PlayGeneric(Loc::alize("account_no_answer"));
        }
        match = *current;
    }
}

} // namespace

DetachedTask<void> MatchListItem::BeginConcede() {
    const Match match = DataAs<MatchItemData>().MatchInfo;
    CloseDetails();
    if (!match.IsPractice) co_return co_await ConcedeWithConfirmation(match);
    if (!co_await ConfirmConceding(match)) co_return;
    const auto& matches = GameState::Player->record.practice_matches();
    const auto current = matches.find(match.UniqueId);
    if (current == matches.end() || current->second.status() == game::MatchComplete) co_return; // already over
    co_await Enqueue(game::CreateCompletePracticeMatchCommand(current->second.save_state(), match.UniqueId, true,
                                                              Loc::alize("you_resigned_over_text")));
    if (ServiceLocator::Matches) ServiceLocator::Matches->MarkPracticeMatchUpdated(match);
}

} // namespace client
