#include "lobby/home/HomeView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "lobby/carousel/LobbyCarouselView.h"
#include "lobby/home/HomeEntryList.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"
#include "match/practice/PracticeStarter.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/Jiggler.h"

namespace client {

namespace {

/// Returns the shortcuts to show. Inserts the first reminder (HomeReminder) at a position that is visible without
/// scrolling, unless a shortcut with the same layout exists.
std::vector<const HomeEntry*> OrderShortcuts() {
    const HomeEntries& home = HomeEntries::Get();
    auto shortcuts = home.FindAllVisible<HomeShortcut>();
    const auto reminders = home.FindAllVisible<HomeReminder>();
    const auto isSameLayout = [&](const HomeEntry* entry) { return entry->layout == reminders.front()->layout; };
    if (!reminders.empty() && std::ranges::none_of(shortcuts, isSameLayout))
        shortcuts.insert(shortcuts.begin() + std::min(std::ssize(shortcuts), 5l), reminders.front());
    // Shows no shortcuts if the friends button is the only one, and the player has neither friends nor friend
    // suggestions.
    const bool hasOnlyFriends = shortcuts.size() == 1 && shortcuts.front() == home.FindVisible(HomeShortcut::Friends);
    if (hasOnlyFriends && !HomeEntries::BadgeNumberOf(*shortcuts.front()->button) &&
        ServiceLocator::Social->Friends().empty())
        shortcuts.clear();
    return shortcuts;
}

} // namespace

void HomeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&HomeView::PlayerBar, &HomeView::FeatureBar, &HomeView::Shortcuts, &HomeView::Cards, &HomeView::LobbyView,
           &HomeView::StartButtonJiggler, &HomeView::NewMatchText, &HomeView::OnNewMatchClicked>();
}

void HomeView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    PlayerBar->Init();
    FeatureBar->Init();
    Shortcuts->Init(&OrderShortcuts);
    Cards->Init();
    LobbyView->Init([this](const std::string& matchId, bool showChat) {
        if (Scene().InputEnabled()) WrapErrors(dynamic_cast<LobbyScene&>(Scene()).OpenMatch(matchId, showChat));
    });
}

void HomeView::OnShowing(bool) {
    LobbyView->ReloadMatches();
    Cards->ReloadData(); // rebuilds the carousel, which then shows the card with the highest rank
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Main);
}

void HomeView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (back) dynamic_cast<LobbyScene&>(Scene()).OnBackAtHome();
}

void HomeView::OnNewMatchClicked() {
    if (Scene().InputEnabled()) dynamic_cast<LobbyScene&>(Scene()).AskForNewMatch("new_practice");
}

/// Updates the home screen twice a second, because some of its entries depend on the time.
void HomeView::OnFrame() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (now - lastTick < platform::Seconds(.5)) return;
    lastTick = now;
    StartButtonJiggler->SetEnabled(LobbyView->ActiveMatchCount() == 0);
    const bool hasUnplayedFirstMatch =
        GameState::Player && game::TotalTurnsAndFTUETurns(*GameState::Player) == 0 && PracticeStarter::FindUnplayed();
    const bool canChooseMatch = GameState::Player && LobbyScene::HasChoiceOfMatches();
    NewMatchText->SetText(Loc::alize(hasUnplayedFirstMatch ? "home_first_match"
                                     : canChooseMatch      ? "home_choose_match"
                                                           : "home_new_match"));
    HomeEntries::Get().changed();
    HomePrompts::Get().Resume();
}

} // namespace client
