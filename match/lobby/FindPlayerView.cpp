#include "match/lobby/FindPlayerView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "app/util/NameOrder.h"
#include "app/util/StringUtils.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lobby/NewMatches.h"
#include "match/lobby/OpponentChoices.h"
#include "match/rules/BoardNames.h"
#include "match/stakes/GameStakesManager.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"
#include "social/account/ConnectDialogs.h"
#include "social/friends/AddFriendWidget.h"
#include "social/friends/FriendsListManager.h"
#include "social/friends/InviteFriends.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

constexpr size_t maxRecentOpponents = 20, offeredBotCount = 3;
constexpr auto stakesBoardSize = "Hard"; // board size of matches for gems against a chosen opponent

/// Returns the player's recent opponents. The service's list comes first, since it also contains opponents from deleted
/// matches.
std::vector<std::int64_t> FindRecentOpponents() {
    const auto& me = OnlineMatches()->Service().Me();
    std::vector<std::int64_t> players = me ? me->RecentPlayerActivity : std::vector<std::int64_t>();
    std::vector<const Match*> matches;
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        if (match.OpponentId() > 0) matches.push_back(&match);
    std::ranges::sort(matches, std::ranges::greater(), &Match::LastMoveOn);
    for (const Match* match : matches)
        if (players.size() < maxRecentOpponents && !Contains(players, match->OpponentId()))
            players.push_back(match->OpponentId());
    return players;
}

/// Chooses bots to play with. The same bots are offered all day.
std::vector<std::int64_t> ChooseBots() {
    const auto& bots = ServiceLocator::Social->Bots();
    if (bots.size() < offeredBotCount) return {};
    const size_t firstBot = size_t(UnixNow() / 86400) % (bots.size() - offeredBotCount + 1);
    return {bots.begin() + std::ptrdiff_t(firstBot), bots.begin() + std::ptrdiff_t(firstBot + offeredBotCount)};
}

} // namespace

void PlayerSearchResultsRow::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&PlayerSearchResultsRow::playerProfile, &PlayerSearchResultsRow::OpponentNameLabel,
           &PlayerSearchResultsRow::bodyText, &PlayerSearchResultsRow::OnlineState,
           &PlayerSearchResultsRow::friendWidget, &PlayerSearchResultsRow::OnStartMatchClicked>();
}

void PlayerSearchResultsRow::OnNewDataReceived() {
    const auto& row = DataAs<PlayerSearchResultsData>();
    WrapErrors(playerProfile->InitAsOther(row.LoadedProfile));
    OpponentNameLabel->SetText(GetDisplayName(row.LoadedProfile));
    const std::int64_t player = row.LoadedProfile.PlayerId;
    OnlineState->SetActive(OnlineMatches() &&
                           (row.LoadedProfile.IsBot ? OnlineMatches()->IsBotOnline(player)
                                                    : ServiceLocator::Social->Chat->IsPlayerOnline(player)));
    const auto& friends = ServiceLocator::FriendsListManager; // friends in this game, not those from the social network
    const bool isFriend = friends && friends->IsPlayerFriend(player);
    bodyText->SetText(row.Source == "findplayer" ? DescribeSuffixAndLevel(row.LoadedProfile)
                      : row.Source == "facebook" ? Loc::alize(isFriend ? "player_row_friend" : "player_row_facebook")
                                                 : Loc::alize("player_row_" + row.Source));
    friendWidget->Init(player, "search", true);
}

void FindPlayerView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&FindPlayerView::searchInputField, &FindPlayerView::SearchContents, &FindPlayerView::SearchErrorText,
           &FindPlayerView::TableName, &FindPlayerView::BuyInAmount, &FindPlayerView::RewardAmount,
           &FindPlayerView::StakesHeader, &FindPlayerView::StakesBoard, &FindPlayerView::InviteFriendsOption,
           &FindPlayerView::SearchLoadingScreen, &FindPlayerView::IncentivizedFacebookConnectView,
           &FindPlayerView::Difficulty, &FindPlayerView::OnSearchClicked, &FindPlayerView::OnInviteClicked>();
}

Task<void> FindPlayerView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto* params = dynamic_cast<const FindPlayerParams*>(parameters.get());
    stakes = params ? params->Stakes : 0;
    co_return;
}

void FindPlayerView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    if (!std::exchange(isInitialized, true)) {
        SearchContents->Init();
        searchInputField->submitted.Add(*this, [this](const std::string&) { OnSearchClicked(); });
        HomeEntries::Get().changed.Add(*this, &FindPlayerView::UpdateFeatures);
    }
    Difficulty->node->SetActive(!stakes);
    Difficulty->Init(GameState::CurrentGameDifficulty(), &GameState::SetCurrentGameDifficulty);
    searchInputField->SetText("");
    ShowSearchError("");
    RenderChosenStakes();
    WrapErrors(OfferInvitation());
    UpdateFeatures();
    WrapErrors(ShowKnownPlayers());
}

void FindPlayerView::ShowSearchError(const std::string& text) {
    SearchErrorText->node->SetActive(!text.empty());
    SearchErrorText->SetText(text);
}

void FindPlayerView::UpdateFeatures() {
    const bool canConnect = !stakes && IncentivizedFacebookConnect::IsAvailable();
    const bool hasConnected = IncentivizedFacebookConnectView->IsActive() && !canConnect;
    IncentivizedFacebookConnectView->SetActive(canConnect);
    // Loads the players again, to include the friends from the social network.
    if (hasConnected && node->IsActiveInTree()) WrapErrors(ShowKnownPlayers());
}

void FindPlayerView::RenderChosenStakes() {
    const auto* table =
        ServiceLocator::GameStakes ? ServiceLocator::GameStakes->GetTableByStakesLevel(stakes) : nullptr;
    StakesHeader->SetActive(table);
    StakesBoard->node->SetActive(table);
    if (!table) return;
    StakesBoard->SetText(NameBoard(stakesBoardSize));
    TableName->SetText(GameStakesManager::GetTableName(*table));
    BuyInAmount->SetText(FormatNumber(stakes));
    RewardAmount->SetText(FormatNumber(table->components().table_stakes().reward_amount()));
}

Task<void> FindPlayerView::OfferInvitation() {
    const auto updateButton = [this] {
        InviteFriendsOption->SetActive(!stakes && PersonalInviteLinkManager::HasShareableLink());
    };
    updateButton();
    if (!ServiceLocator::PersonalInviteLinkManager) co_return;
    if (co_await ServiceLocator::PersonalInviteLinkManager->GenerateInviteLinkIfRequired()) updateButton();
}

void FindPlayerView::OnInviteClicked() { WrapErrors(InviteFriends("create_match")); }

void FindPlayerView::ShowPlayers(std::vector<std::pair<PlayerProfile, std::string>> players) {
    ListItems rows;
    for (auto& [profile, source] : players) {
        if (profile.IsMe() || profile.IsDeleted || OnlineMatches()->Service().IsBlocked(profile.PlayerId)) continue;
        const auto row = std::make_shared<PlayerSearchResultsData>();
        row->LoadedProfile = std::move(profile);
        row->Source = std::move(source);
        row->Play = [this](const PlayerSearchResultsData& chosen) {
            if (!Scene().InputEnabled()) return;
            WrapErrors(BeginAndOpen(
                Scene(), {.Source = chosen.Source,
                          .Options = {.difficulty = stakes ? stakesBoardSize : GameState::CurrentGameDifficulty(),
                                      .stakes = stakes,
                                      .forceBotMatch = chosen.LoadedProfile.IsBot},
                          .Opponent = chosen.LoadedProfile.PlayerId}));
        };
        rows.push_back(row);
    }
    SearchContents->Populate(std::move(rows));
}

Task<void> FindPlayerView::ShowKnownPlayers() {
    const int searchNumber = ++latestSearchNumber;
    SearchLoadingScreen->SetActive(false);
    if (!OnlineMatches()) co_return;
    std::vector<std::pair<std::int64_t, std::string>> candidates;
    const auto addCandidates = [&](const std::vector<std::int64_t>& players, const char* source) {
        for (const std::int64_t player : players)
            if (!Contains(candidates | std::views::keys, player)) candidates.emplace_back(player, source);
    };
    addCandidates(ServiceLocator::Social->Friends(), "facebook");
    addCandidates(FindRecentOpponents(), "recently-played");
    addCandidates(ChooseBots(), "bot");
    std::vector<std::int64_t> ids;
    for (const auto& [player, source] : candidates) ids.push_back(player);
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles(std::move(ids));
    if (searchNumber != latestSearchNumber) co_return;
    std::vector<std::pair<PlayerProfile, std::string>> players;
    for (const auto& [player, source] : candidates)
        if (const auto found = profiles.find(player); found != profiles.end())
            players.emplace_back(found->second, source);
    const auto firstNonFriend =
        std::ranges::find_if(players, [](const auto& entry) { return entry.second != "facebook"; });
    std::ranges::sort(players.begin(), firstNonFriend, &SortsBefore,
                      [](const auto& entry) { return entry.first.ScreenName; });
    ShowPlayers(std::move(players));
}

void FindPlayerView::OnSearchClicked() {
    const std::string term(Trim(searchInputField->GetText()));
    const char* error = FindSearchError(term);
    ShowSearchError(error ? Loc::alize(error) : "");
    if (!error) WrapErrors(BeginSearch(term));
}

Task<void> FindPlayerView::BeginSearch(std::string term) {
    const int searchNumber = ++latestSearchNumber;
    SearchLoadingScreen->SetActive(true);
    const auto response = co_await ServiceLocator::Social->SearchForPlayers(std::move(term));
    if (searchNumber != latestSearchNumber) co_return;
    SearchLoadingScreen->SetActive(false);
    auto found = response.value_or(std::vector<PlayerProfile>());
    std::ranges::stable_sort(found, std::ranges::greater(), &PlayerProfile::Relevancy);
    if (found.empty()) ShowSearchError(Loc::alize(response ? "player_search_none_found" : "account_no_answer"));
    std::vector<std::pair<PlayerProfile, std::string>> players;
    for (PlayerProfile& profile : found) players.emplace_back(std::move(profile), "findplayer");
    ShowPlayers(std::move(players));
}

} // namespace client
