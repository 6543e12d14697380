#pragma once

#include "match/turn/BoardPart.h"
#include "services/social/PlayerProfile.h"

namespace client {

class QuibbletsGameTile;

/// The rules at hand, and the cards of both players. An experiment lets newcomers leave their lessons from the board.
class BoardHelp : public BoardPart {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Played().changed.Add(*this, &BoardHelp::Follow); }
    void Follow();
    void OnTutorialClick();
    /// The turn's time stands still while he reads.
    platform::Task<void> BeginShowTutorial();
    void OnSkipTutorialClicked();
    void OnMyStatsClicked();
    void OnOpponentStatsClicked();
    platform::Task<void> ShowCard(PlayerProfile profile);

    platform::Ref<platform::Node> RulesButton, SmallRulesButton, SkipTutorialButton;
    platform::Ref<QuibbletsGameTile> ruledTile;
    bool isOpen = false;
};

} // namespace client
