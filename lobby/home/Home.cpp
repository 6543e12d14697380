#include "lobby/home/Home.h"

#include "content/KnownETs.h"
#include "lobby/carousel/LobbyCarouselView.h"
#include "lobby/home/HomeButtonView.h"
#include "lobby/home/HomeEntryList.h"
#include "lobby/home/HomeView.h"
#include "lobby/home/LobbyFeatureBar.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"
#include "lobby/home/MatchView.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/NewMatch.h"
#include "match/lobby/NewMatches.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "state/RequirementValues.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"

namespace client {

namespace {

/// Reopens the unfinished match of a player who has not completed the tutorial, so that its lesson can continue.
platform::Task<bool> ContinueFirstMatch(HomeArrival) {
    const auto match = PracticeStarter::FindTutorialMatch();
    auto* scene = dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene());
    if (!match || !scene) co_return false;
    WrapErrors(scene->OpenMatch(match->UniqueId));
    co_return true;
}

int CanUseSwapPowerUp(const game::LivePlayer&, const game::Requirement&, platform::Time) {
    const auto board = ShownBoard();
    return board && !board->node->Get<BoardPowerUps>()->IsBagTooSmall();
}

} // namespace

void RegisterHome(Features& features) {
    features.Widget<HomeButtonView>();
    features.Widget<HomeEntryList>();
    features.Widget<HomeView>();
    features.Widget<LobbyCarouselView>();
    features.Widget<LobbyFeatureBar>();
    features.Widget<LobbyPlayerBar>();
    features.Widget<MatchListEmpty>();
    features.Widget<MatchListEntry>();
    features.Widget<MatchListHeader>();
    features.Widget<MatchListCompactRow>();
    features.Widget<MatchListWelcome>();
    features.Widget<MatchLobbyView>();
    features.Widget<MatchView>();
    features.Layout<HomeButtonView>("UI/Lobby/Shortcut");
    features.Layout<LobbyScene>("SceneElements/LobbyScene/LobbyScene");
    game::RegisterRequirement(game::CanUseSwapPowerUpRequirement, &CanUseSwapPowerUp);
    HomeEntries::Get().AddPrompt(HomePrompt::Reminder, [](HomeArrival) -> platform::Task<bool> {
        const int feature = LocalNotifManager::Get().TakeFeature();
        if (!feature) co_return false;
        co_return HomeEntries::Get().OpenFeature(feature, "notification");
    });
    HomeEntries::Get().AddPrompt(HomePrompt::FirstMatch, &ContinueFirstMatch);
    for (const int matchFeature : {game::KnownETs::DuelMatches, game::KnownETs::FastMatches})
        HomeEntries::Get().AddDestination(matchFeature, [](const std::string& source) {
            if (auto* scene = dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene()))
                scene->AskForNewMatch(source);
        });
    HomeEntries::Get().AddDestination(game::KnownETs::NewMatchBtnFeature, [](const std::string& source) {
        WrapErrors(PlayMatchNow(source, [](const Match&) { return false; }));
    });
    HomeEntries::Get().AddDestination(game::KnownETs::FeatureHighStakes, [](const std::string&) {
        if (auto* scene = ServiceLocator::UI->ActiveScene(); scene && OnlineMatches())
            scene->ShowScreen(StakesTablesScreen());
    });
}

} // namespace client
