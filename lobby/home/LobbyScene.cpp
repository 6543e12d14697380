#include "lobby/home/LobbyScene.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "match/MatchScene.h"
#include "match/practice/PracticeStarter.h"
#include "match/rules/LetterBag.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

void LobbyScene::Describe(Description& d) {
    using Scene = LobbyScene;
    BaseScene::Describe(d);
    d.Bind<&Scene::Coins, &Scene::Gems, &Scene::MatchCard, &Scene::EntryList, &Scene::OpponentPicture,
           &Scene::OpponentName, &Scene::MyScore, &Scene::OpponentScore, &Scene::PlayLabel, &Scene::OnPlayClicked,
           &Scene::OnShopClicked>();
}

Task<void> LobbyScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    co_await BaseScene::Setup(std::move(arguments));
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Main);
    Coins->Init(game::KnownETs::Coins);
    Gems->Init(game::KnownETs::ResourceGems);
    HomeEntries::Get().changed.Add(*this, &LobbyScene::Render);
    Render();
}

void LobbyScene::Render() {
    RenderMatch();
    RenderEntries();
}

void LobbyScene::RenderMatch() {
    const auto match = PracticeStarter::FindCurrent();
    MatchCard->SetActive(match.has_value());
    PlayLabel->SetText(Loc::alize(game::General, match ? "home_continue_match" : "home_new_match"));
    if (!match) return;
    const game::Player& player = GameState::Player->record;
    const auto& state = player.practice_matches().at(match->UniqueId).save_state();
    const auto scoreOf = [](const game::QuibbletGamePlayer* one) { return FormatNumber(one ? one->score() : 0); };
    MyScore->SetText(scoreOf(game::FindPlayer(state, player.id())));
    OpponentScore->SetText(scoreOf(game::FindOpponent(state, player.id())));
    OpponentName->SetText(match->OpponentName.empty() ? Loc::alize(game::General, "bot_name") : match->OpponentName);
    if (!match->OpponentIcon.empty())
        if (const auto picture = Sprite::Parse("Art/Avatars/" + match->OpponentIcon))
            OpponentPicture->sprite = *picture;
}

void LobbyScene::RenderEntries() {
    const HomeEntries& home = HomeEntries::Get();
    std::vector<const HomeEntry*> wanted = home.Wanted<HomeCard>();
    std::ranges::copy(home.Wanted<MatchListRow>(), std::back_inserter(wanted));
    if (wanted == shown) return;
    shown = std::move(wanted);
    for (Node* old : EntryList->Children()) Destroy(old);
    for (const HomeEntry* entry : shown) Assets::Get().Create(entry->layout, EntryList.Get());
}

void LobbyScene::OnPlayClicked() { WrapErrors(ServiceLocator::UI->LoadScene(MatchScene::Name)); }

void LobbyScene::OnShopClicked() { WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default)); }

} // namespace client
