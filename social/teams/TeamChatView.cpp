#include "social/teams/TeamChatView.h"

#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "social/chat/ChatInput.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/HelpRewards.h"
#include "social/teams/TeamNews.h"
#include "social/teams/TeamRequests.h"
#include "state/GrantLists.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/FlyUpText.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

using platform::Task;

namespace {

std::optional<PlayerProfile> FindCachedProfile(std::int64_t playerId) {
    const PlayerProfile* profile = ServiceLocator::Social->GetCachedProfile(playerId);
    return profile ? std::optional(*profile) : std::nullopt;
}

/// Whether the author's name and picture are still the same as shown. Also true if the author's profile is no longer
/// cached.
bool IsAuthorUnchanged(const std::optional<PlayerProfile>& shownAuthor,
                       const std::optional<PlayerProfile>& currentAuthor) {
    return !currentAuthor || (shownAuthor && currentAuthor->LooksLike(*shownAuthor));
}

int CountCoins(const std::vector<game::Grant>& grants) {
    const bool isCoins = grants.size() == 1 && grants.front().grant_type() == game::ResourceGrant &&
                         grants.front().grant_subject_id() == game::KnownETs::Coins;
    return isCoins ? grants.front().grant_amount() : 0;
}

/// Returns the number of coins, such as "3", or "Gift" if the reward is not just coins.
std::string DescribeReward(const std::string& payload) {
    const auto grants = game::ParseGrantList(payload, GameState::Player->Templates());
    const int coins = grants ? CountCoins({grants->begin(), grants->end()}) : 0;
    return coins > 0 ? Loc::alize("reward_amount", {{"amount", FormatNumber(coins)}})
                     : Loc::alize("guild_generic_gift");
}

} // namespace

// --- Requests for help

void HelpRequestCell::Describe(platform::Description& d) {
    using Cell = HelpRequestCell;
    ListCell::Describe(d);
    d.Bind<&Cell::state, &Cell::Picture, &Cell::ScreenNameLabel, &Cell::RequestTypeLabel, &Cell::RequestDescLabel,
           &Cell::QuantityLabel, &Cell::BusyLabel, &Cell::FillBar, &Cell::OnHelpClicked, &Cell::OnClaimClicked>();
}

void HelpRequestCell::OnNewDataReceived() {
    const auto& item = DataAs<HelpRequestItem>();
    const std::string textKeyPrefix = item.Request.Type + (item.HasRewardToClaim ? "_claimed" : "");
    ScreenNameLabel->SetText(item.Author ? GetDisplayName(*item.Author) : "");
    RequestTypeLabel->SetText(Loc::alize(textKeyPrefix + "_title"));
    RequestDescLabel->SetText(Loc::alize(textKeyPrefix + "_body"));
    BusyLabel->SetText(Loc::alize(item.HasRewardToClaim ? "guild_claiming" : "guild_sending"));
    QuantityLabel->SetText(DescribeReward(item.IsMine ? item.Request.ReceiverPayload : item.Request.ClickerPayload));
    WrapErrors(Picture->InitAsOther(item.Author));
    Refresh();
}

void HelpRequestCell::Refresh() {
    const auto& item = DataAs<HelpRequestItem>();
    const GameTeamManager& teams = *ServiceLocator::Teams;
    lastUpdate = platform::MainLoop::Get().RealTime();
    FillBar->Setup(int(item.Request.Clickers.size()), item.Request.ClickersMax);
    // When the player has claimed the reward of a request, the request stays in the list until the next Render. Until
    // then, it is shown as busy.
    const bool isCollected = item.HasRewardToClaim && !teams.FindClickerToClaim(item.Request);
    state->SetState(teams.IsRequestInProgress(item.Request) || isCollected ? "busy"
                    : item.HasRewardToClaim                                ? "claim"
                    : item.IsMine                                          ? "asked"
                    : teams.CanClickRequest(item.Request)                  ? "help"
                                                                           : "invalid");
}

void HelpRequestCell::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastUpdate > platform::Seconds(1)) Refresh();
}

Task<void> HelpRequestCell::HelpOrClaim(bool isClaim) {
    const TeamMemberRequest request = DataAs<HelpRequestItem>().Request;
    const platform::Ref<TeamDialog> dialog = node->GetUpwards<TeamDialog>();
    const platform::Ref<platform::Node> coinSource = Picture->node;
    GameTeamManager& teams = *ServiceLocator::Teams;
    auto response = isClaim ? teams.ClaimRequest(request) : teams.ClickRequest(request);
    Refresh();
    const auto rewards = co_await response;
    Refresh();
    if (!rewards) {
        const char* reason = IsHelpUnanswered(request.UniqueId) ? "team_help_late" : "team_help_failed";
        co_await AlertDialog::DisplayFailure(Loc::alize("alert_generic_error_header"), Loc::alize(reason));
    } else if (const int coins = CountCoins(*rewards); coins > 0 && dialog) {
        PlayExpression(HapticsExpression::ImpactLight);
        dialog->AnimateCoinsToCounter(coinSource, coins);
    } else if (!rewards->empty()) {
        PlayClip("CashRegister");
        co_await FlyUpText::Play(*rewards);
    }
}

// --- The chat

void TeamChatView::Describe(platform::Description& d) {
    using View = TeamChatView;
    d.Bind<&View::ChatContents, &View::Input, &View::OnlineMemberCountLabel, &View::ReloadingChatScreen,
           &View::EmptyState, &View::RequestButton, &View::RequestCoolDownButton, &View::CoolDownLabel,
           &View::OnRequestClicked>();
}

void TeamChatView::OnCreated() {
    if (!ServiceLocator::Social || !ServiceLocator::Teams) return;
    Input->Send = [this](const std::string& text) {
        const bool canSend = TeamRoom && ServiceLocator::Social->Chat->IsConnected();
        if (canSend) TeamRoom->SendUserMessage(text);
        return canSend;
    };
    ServiceLocator::Social->Chat->OnChatRoomLoaded.Add(*this,
                                                       [this](const std::shared_ptr<ChatRoom>&) { UpdateRoom(); });
    // Render again when the player's match data changes, since it contains the list of blocked players.
    if (const auto& matches = ServiceLocator::Social->Matches)
        matches->OnMyMatchDataUpdated.Add(*this, [this](const MatchParticipant&) { Render(); });
    ServiceLocator::Social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile&) { Render(); });
    ServiceLocator::Social->OnMyProfileUpdated.Add(*this, [this](const PlayerProfile&) { Render(); });
    UpdateRoom();
}

void TeamChatView::UpdateRoom() {
    const auto room = ServiceLocator::Teams->Service().TeamChat();
    if (room == TeamRoom) return;
    if (TeamRoom && (!room || room->RoomId != TeamRoom->RoomId)) ChatContents->Clear();
    TeamRoom = room;
    if (TeamRoom) TeamRoom->OnNewMessageReceived.Add(*this, [this](const ChatMessage&) { Render(); });
    Render();
}

void TeamChatView::OnFrame() {
    if (!ServiceLocator::Teams) return;
    const auto room = ServiceLocator::Teams->Service().TeamChat();
    if (room != TeamRoom) UpdateRoom();
}

void TeamChatView::Render() {
    needsRender = true;
    if (!isLoading) WrapErrors(RenderWithProfiles());
}

/// Loads missing profiles, then shows the chat. Includes messages that arrive during loading.
Task<void> TeamChatView::RenderWithProfiles() {
    isLoading = true;
    // Opening the page takes most of this frame, so show the contents in the next one.
    if (!std::exchange(wasOpened, true)) co_await platform::NextFrame();
    while (std::exchange(needsRender, false)) {
        std::vector<std::int64_t> missingPlayers;
        const auto addIfMissing = [&](std::int64_t id) {
            if (id > 0 && !ServiceLocator::Social->GetCachedProfile(id)) missingPlayers.push_back(id);
        };
        if (TeamRoom)
            for (const ChatMessage& message : TeamRoom->LoadedMessages) addIfMissing(message.SentBy);
        if (const Team* team = ServiceLocator::Teams->MyTeam())
            for (const TeamMember& member : team->Roster) {
                addIfMissing(member.PlayerId);
                for (const TeamMemberRequest& request : member.OutstandingRequests)
                    for (const auto& [helper, click] : request.Clickers)
                        addIfMissing(helper); // a player who has helped may have left the team since
            }
        if (!missingPlayers.empty()) co_await ServiceLocator::Social->LoadPlayerProfiles(std::move(missingPlayers));
    }
    isLoading = false;
    std::vector<std::shared_ptr<ChatItem>> items;
    AddMessages(items);
    AddRequests(items);
    ReloadingChatScreen->SetActive(!TeamRoom && items.empty());
    EmptyState->SetActive(TeamRoom && items.empty());
    ChatContents->Render(std::move(items));
    ShowRequestButton();
    if (const Team* team = ServiceLocator::Teams->MyTeam())
        OnlineMemberCountLabel->SetText(
            Loc::alize("guild_roster_label",
                       {{"curr", FormatNumber(int(team->Roster.size()))}, {"max", FormatNumber(team->MaxCapacity)}}));
}

void TeamChatView::AddMessages(std::vector<std::shared_ptr<ChatItem>>& items) const {
    const auto& matches = ServiceLocator::Social->Matches;
    static const std::vector<ChatMessage> none;
    for (const ChatMessage& message : TeamRoom ? TeamRoom->LoadedMessages : none) {
        const bool isNews = message.MessageType == ChatMessageType::UserLocalizedTypedMessage,
                   isFromService = message.MessageType == ChatMessageType::TeamUpdate;
        const bool isUserText = message.MessageType == ChatMessageType::UserMessage && message.Format.empty() &&
                                message.MessageSubType != ChatMessageSubType::Emoji;
        if (!isNews && !isFromService && !isUserText) continue;
        // Only requests for help have ids with a space. A message with such an id comes from a modified client, and
        // would hide a request.
        if (message.UniqueId.contains(' ')) continue;
        if (isUserText && matches && matches->IsBlocked(message.SentBy)) continue;
        const auto author = FindCachedProfile(message.SentBy);
        const auto existingLine = ChatContents->Find<ChatLine>(message.UniqueId);
        if (existingLine && IsAuthorUnchanged(existingLine->SentBy, author)) {
            items.push_back(existingLine);
            continue;
        }
        const auto line = std::make_shared<ChatLine>();
        line->UniqueId = message.UniqueId;
        line->SentOn = message.SentOn;
        line->IsMine = message.SentBy == GameState::Player->record.id();
        line->IsNews = isNews;
        line->Text = isNews ? FormatTeamNews(message) : EscapeUntrustedText(PreparePossibleEmojiText(message.Text));
        line->SentBy = author;
        line->IsOnline = [author = message.SentBy] {
            const auto room = ServiceLocator::Teams->Service().TeamChat();
            return room && room->IsPlayerOnline(author);
        };
        if (!line->Text.empty() && (line->SentBy || isFromService)) items.push_back(line);
    }
}

void TeamChatView::AddRequests(std::vector<std::shared_ptr<ChatItem>>& items) const {
    const GameTeamManager& teams = *ServiceLocator::Teams;
    const std::int64_t now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    const Team* team = teams.MyTeam();
    for (const TeamMember& member : team ? team->Roster : std::vector<TeamMember>())
        for (const TeamMemberRequest& request : member.OutstandingRequests) {
            const std::int64_t helperToClaim = teams.FindClickerToClaim(request);
            const bool isOpen = !request.IsFull() && request.ExpiresOn > now;
            if (request.Type != TeamMemberRequest::Coins || (!isOpen && !helperToClaim)) continue;
            const std::string id = fmt::format("{} {}", request.UniqueId, helperToClaim);
            const auto author = FindCachedProfile(helperToClaim ? helperToClaim : member.PlayerId);
            auto item = ChatContents->Find<HelpRequestItem>(id);
            if (!item || !IsAuthorUnchanged(item->Author, author)) item = std::make_shared<HelpRequestItem>();
            item->UniqueId = id;
            item->SentOn = helperToClaim ? request.Clickers.at(helperToClaim).ClickedOn : request.PostedOn;
            item->IsMine = member.PlayerId == GameState::Player->record.id();
            item->HasRewardToClaim = helperToClaim;
            item->Request = request;
            item->Author = author;
            items.push_back(item);
        }
}

void TeamChatView::ShowRequestButton() {
    const std::int64_t nextRequestTime = ServiceLocator::Teams->NextRequestTime(),
                       now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    const Team* team = ServiceLocator::Teams->MyTeam();
    const bool isAlone = !team || team->Roster.size() < 2; // without other members, no one could help
    RequestButton->SetActive(nextRequestTime <= now && !isSendingRequest && !isAlone);
    RequestCoolDownButton->SetActive((nextRequestTime > now || isSendingRequest) && !isAlone);
    if (nextRequestTime > now && nextRequestTime < std::numeric_limits<std::int64_t>::max())
        CoolDownLabel->Show({.End = platform::FromUnixTime(nextRequestTime),
                             .TextKey = "team_ask_again",
                             .Format = &TimeLeftLabel::TwoParts,
                             .OnEnd = [this] { ShowRequestButton(); }});
}

Task<void> TeamChatView::AskForHelp() {
    const ReentrancyGuard guard(isSendingRequest);
    if (!guard) co_return;
    ShowRequestButton();
    GameTeamManager& teams = *ServiceLocator::Teams;
    co_await ConfirmAndSendTeamRequest({}, [&teams] { return teams.PostTeamRequest(); });
    isSendingRequest = false;
    ShowRequestButton();
}

} // namespace client
