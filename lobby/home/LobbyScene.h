#pragma once

#include "ui/BaseScene.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

struct HomeEntry;

/// The player's home: what he has, what features show him, and the way to his match.
class LobbyScene : public BaseScene {
public:
    static void Describe(platform::Description& d);
    platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override;

private:
    void Render();
    /// The match that waits for the player, if there is one.
    void RenderMatch();
    void RenderEntries();
    void OnPlayClicked();
    void OnShopClicked();

    platform::Ref<ResourceWidget> Coins, Gems;
    platform::Ref<platform::Node> MatchCard, EntryList;
    platform::Ref<platform::Image> OpponentPicture;
    platform::Ref<platform::Text> OpponentName, MyScore, OpponentScore, PlayLabel;
    std::vector<const HomeEntry*> shown;
};

} // namespace client
