#include "game/FirstScene.h"

#include "app/GameState.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

void FirstScene::Describe(platform::Description& d) {
    BaseScene::Describe(d);
    d.Bind<&FirstScene::PlayerName>();
}

platform::Task<void> FirstScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    std::string name = GameState::TemporaryScreenName;
    if (name.empty()) name = fmt::format("#{}", GameState::Player->record.id());
    PlayerName->SetText(Loc::alize(game::General, "first_scene_hello", {{"name", name}}));
    return BaseScene::Setup(std::move(arguments));
}

} // namespace client
