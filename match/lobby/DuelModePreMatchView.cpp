#include "match/lobby/DuelModePreMatchView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/MatchOpener.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/Loc.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ease;
using platform::Task;

namespace {

constexpr float pictureSpacing = 325; // units from one picture to the next

} // namespace

void OpponentSearch::Describe(platform::Description& d) {
    d.Bind<&OpponentSearch::searchingText, &OpponentSearch::theirProfileSwitch, &OpponentSearch::textSwitch,
           &OpponentSearch::myProfile, &OpponentSearch::theirProfile, &OpponentSearch::searchingProfile1,
           &OpponentSearch::searchingProfile2, &OpponentSearch::matchStartText, &OpponentSearch::myName,
           &OpponentSearch::theirName>();
}

void OpponentSearch::Begin() {
    WrapErrors(myProfile->InitAsMe());
    myName->SetText(GetMyName());
    theirName->SetText("?");
    theirProfileSwitch->SetState("search");
    textSwitch->SetState("search");
    isSearching = true;
    WrapErrors(AnimatePictures());
    WrapErrors(AnimateDots());
    WrapErrors(FindOpponent());
}

void OpponentSearch::Stop() {
    CancelTasks(std::array<Object*, 1>{this});
    StopSearching();
}

Task<void> OpponentSearch::FindOpponent() {
    auto pendingMatchId =
        BeginNewMatch({.Source = "random", .Options = {.format = "Duel"}, .ShowsLoadingScreen = false});
    co_await platform::Wait(1750ms); // shows the search for a moment, even if an opponent was found at once
    const std::string matchId = co_await std::move(pendingMatchId);
    if (matchId.empty())
        failed(); // BeginNewMatch has already told the player the reason
    else
        co_await ShowOpponent(matchId);
}

Task<void> OpponentSearch::ShowOpponent(std::string matchId) {
    StopSearching();
    const std::int64_t opponent = OnlineMatches()->Service().Find(matchId)->OpponentId();
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({opponent});
    if (const auto found = profiles.find(opponent); found != profiles.end()) {
        theirName->SetText(GetDisplayName(found->second));
        co_await theirProfile->InitAsOther(found->second);
        theirProfileSwitch->SetState("found");
    }
    textSwitch->SetState("found");
    co_await platform::Wait(1250ms);
    textSwitch->SetState("start");
    matchStartText->PlayImmediate();
    co_await platform::Wait(1250ms);
    ServiceLocator::Matches->OnOpenMatchRequested(matchId);
}

Task<void> OpponentSearch::AnimatePictures() {
    auto shown = searchingProfile1, next = searchingProfile2;
    while (isSearching) {
        MoveYTo(*shown, pictureSpacing, {350ms, Ease::OutQuad});
        MoveYTo(*next, 0, {350ms, Ease::OutQuad});
        co_await platform::Wait(350ms);
        shown->SetAnchoredPosition({0, -pictureSpacing});
        std::swap(shown, next);
        co_await platform::Wait(200ms);
    }
}

Task<void> OpponentSearch::AnimateDots() {
    for (int dots = 3; isSearching; dots = dots % 3 + 1) {
        searchingText->SetText(Loc::alize("duel_searching") + std::string(size_t(dots), '.'));
        co_await platform::Wait(600ms);
    }
}

void OpponentSearch::StopSearching() {
    isSearching = false;
    for (const auto& [picture, y] : {std::pair(searchingProfile1, 0.f), {searchingProfile2, -pictureSpacing}}) {
        if (!picture) continue;
        StopTweensWithin(*picture);
        picture->SetAnchoredPosition({0, y});
    }
}

void DuelModePreMatchView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&DuelModePreMatchView::headerText, &DuelModePreMatchView::headerIcon, &DuelModePreMatchView::Search>();
}

void DuelModePreMatchView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    Search->failed.Add(*this, [this] { Back(); });
}

void DuelModePreMatchView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    const std::string difficulty = GameState::CurrentGameDifficulty();
    headerText->SetText(Loc::alize("duel_search_header", {{"difficulty", Loc::Difficulty(difficulty)}}));
    SetDifficultyIcon(*headerIcon, difficulty);
    Search->Begin();
}

void DuelModePreMatchView::CleanUp() {
    ScreenView::CleanUp();
    if (Search) Search->Stop();
}

} // namespace client
