#include "match/lobby/ClassicGameModeView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/NewMatches.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "social/friends/InviteFriends.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

constexpr size_t maxSearchResults = 5;

/// Returns a generator that has the same seed all day.
Random TodaysRandom() {
    const Time today = GetStartOfDay(ServiceLocator::Time->LocalTime());
    return Random(std::int32_t(platform::ToUnixTime(today)));
}

bool IsBlocked(std::int64_t player) { return OnlineMatches()->Service().IsBlocked(player); }

} // namespace

void CreateMatchCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&CreateMatchCell::kind, &CreateMatchCell::nameText, &CreateMatchCell::bodyText,
           &CreateMatchCell::playerProfile, &CreateMatchCell::OnClicked>();
}

void CreateMatchCell::OnNewDataReceived() {
    const auto& row = DataAs<CreateMatchCellData>();
    kind->SetState(row.Kind);
    if (row.Kind != "player") { // keys: new_match_random_info, new_match_practice_info, new_match_invite_info
        nameText->SetText(Loc::alize("new_match_" + row.Kind));
        bodyText->SetText(Loc::alize("new_match_" + row.Kind + "_info"));
        return;
    }
    const PlayerProfile* profile = ServiceLocator::Social->GetCachedProfile(row.PlayerId);
    nameText->SetText(profile ? GetDisplayName(*profile) : Loc::alize("UnknownPlayer"));
    bodyText->SetText(row.Subtitle);
    WrapErrors(playerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
}

void ClassicGameModeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&ClassicGameModeView::headerText, &ClassicGameModeView::headerIcon, &ClassicGameModeView::Rows,
           &ClassicGameModeView::searchInputField, &ClassicGameModeView::searchButton,
           &ClassicGameModeView::closeSearchButton, &ClassicGameModeView::loadingState,
           &ClassicGameModeView::searchErrorState, &ClassicGameModeView::OnSearchSubmit,
           &ClassicGameModeView::OnCloseSearchResults>();
}

void ClassicGameModeView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    Rows->Init();
    searchInputField->changed.Add(*this, &ClassicGameModeView::OnSearchValueChanged);
    searchInputField->submitted.Add(*this, [this](const std::string&) { OnSearchSubmit(); });
}

void ClassicGameModeView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    const std::string difficulty = GameState::CurrentGameDifficulty();
    headerText->SetText(Loc::alize("creatematch_header", {{"difficulty", Loc::Difficulty(difficulty)}}));
    SetDifficultyIcon(*headerIcon, difficulty);
    ResetSearchField();
    WrapErrors(UpdateListData());
}

void ClassicGameModeView::AddRow(ListItems& rows, std::string kind, std::int64_t player, std::string subtitle) {
    const auto row = std::make_shared<CreateMatchCellData>();
    row->Kind = std::move(kind);
    row->PlayerId = player;
    row->Subtitle = std::move(subtitle);
    row->Select = [this](const CreateMatchCellData& chosen) { Select(chosen); };
    rows.push_back(row);
}

void ClassicGameModeView::AddPlayers(ListItems& rows, const std::vector<OpponentChoice>& players) {
    for (const OpponentChoice& choice : players)
        AddRow(rows, "player", choice.PlayerId, Loc::alize(choice.SubtitleKey));
}

Task<void> ClassicGameModeView::UpdateListData() {
    const int requestNumber = ++latestRequestNumber;
    ListItems rows;
    AddRow(rows, "random");
    if (!OnlineMatches() || HomeEntries::Get().isTutorialRunning()) {
        AddRow(rows, "practice");
        AddRow(rows, "invite");
        loadingState->SetActive(false);
        Rows->Populate(std::move(rows));
        co_return;
    }
    SocialManager& social = *ServiceLocator::Social;
    loadingState->SetActive(true);
    std::vector<PlayerProfile> friends;
    for (const auto& [id, profile] : co_await social.LoadPlayerProfiles(social.Friends()))
        if (!IsBlocked(id)) friends.push_back(profile);
    const auto& seenMatchIds = GameState::Player->record.recent_matches_completed();
    const KnownOpponents knownOpponents =
        FindKnownOpponents(OnlineMatches()->AllMatches(), {seenMatchIds.begin(), seenMatchIds.end()});
    Random random = TodaysRandom();
    const auto chosenFriends = ChooseFriends(std::move(friends), knownOpponents, UnixNow(), random);
    const auto otherOpponents = ChooseOpponents(knownOpponents, social.Bots(), &IsBlocked, random);
    std::vector<std::int64_t> ids;
    for (const OpponentChoice& choice : otherOpponents) ids.push_back(choice.PlayerId);
    co_await social.LoadPlayerProfiles(std::move(ids));
    if (requestNumber != latestRequestNumber) co_return;
    AddPlayers(rows, chosenFriends);
    AddRow(rows, "practice");
    AddPlayers(rows, otherOpponents);
    AddRow(rows, "invite");
    loadingState->SetActive(false);
    Rows->Populate(std::move(rows));
}

void ClassicGameModeView::Select(const CreateMatchCellData& chosen) {
    if (!Scene().InputEnabled()) return;
    if (chosen.Kind == "random")
        WrapErrors(BeginRandomMatch(Scene()));
    else if (chosen.Kind == "practice")
        WrapErrors(BeginPracticeMatch(Scene()));
    else if (chosen.Kind == "invite")
        WrapErrors(InviteFriends("create_match"));
    else
        WrapErrors(BeginAndOpen(Scene(), {.Source = "create-match",
                                          .Options = {.difficulty = GameState::CurrentGameDifficulty()},
                                          .Opponent = chosen.PlayerId}));
}

// --- Search

void ClassicGameModeView::ResetSearchField() {
    lastSearchTerm.clear();
    searchInputField->SetText("");
    searchErrorState->node->SetActive(false);
    closeSearchButton->node->SetActive(false);
    OnSearchValueChanged("");
}

void ClassicGameModeView::OnSearchValueChanged(const std::string& text) {
    const std::string term(Trim(text));
    searchButton->node->SetActive(lastSearchTerm.empty() || term != lastSearchTerm);
    searchButton->interactable = !FindSearchError(term);
}

void ClassicGameModeView::OnSearchSubmit() {
    if (searchButton->interactable) WrapErrors(BeginSearch(std::string(Trim(searchInputField->GetText()))));
}

Task<void> ClassicGameModeView::BeginSearch(std::string term) {
    if (term == std::exchange(lastSearchTerm, term) || !OnlineMatches()) co_return;
    const int requestNumber = ++latestRequestNumber;
    searchErrorState->node->SetActive(false);
    closeSearchButton->node->SetActive(true);
    searchButton->node->SetActive(false);
    Rows->Populate({});
    loadingState->SetActive(true);
    const auto response = co_await ServiceLocator::Social->SearchForPlayers(std::move(term));
    if (requestNumber != latestRequestNumber) co_return;
    loadingState->SetActive(false);
    auto found = response.value_or(std::vector<PlayerProfile>());
    searchErrorState->SetText(Loc::alize(response ? "player_search_none_found" : "account_no_answer"));
    searchErrorState->node->SetActive(found.empty());
    if (!response) { // the player may retry
        lastSearchTerm.clear();
        searchButton->node->SetActive(true);
    }
    if (found.empty()) co_return;
    std::ranges::stable_sort(found, std::ranges::greater(), &PlayerProfile::Relevancy);
    ListItems rows;
    for (const PlayerProfile& profile : found)
        if (rows.size() < maxSearchResults && !profile.IsMe() && !profile.IsDeleted && !IsBlocked(profile.PlayerId))
            AddRow(rows, "player", profile.PlayerId, DescribeSuffixAndLevel(profile));
    AddRow(rows, "invite");
    Rows->Populate(std::move(rows));
}

void ClassicGameModeView::OnCloseSearchResults() {
    ResetSearchField();
    Rows->Populate({});
    WrapErrors(UpdateListData());
}

} // namespace client
