#pragma once

#include "match/turn/BoardPart.h"
#include "services/social/PlayerProfile.h"

namespace client {

class QuibbletsGameTile;

/// The buttons that open the rules and the profile cards of both players, and the button that skips the tutorial.
class BoardHelp : public BoardPart {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Model().changed.Add(*this, &BoardHelp::UpdateFromMatch); }
    void UpdateFromMatch();
    void OnTutorialClick();
    /// Shows the rules. The clock is paused meanwhile.
    platform::Task<void> BeginShowTutorial();
    void OnSkipTutorialClicked();
    void OnMyStatsClicked();
    void OnOpponentStatsClicked();
    platform::Task<void> ShowPlayerCard(PlayerProfile profile);

    platform::Ref<platform::Node> RulesButton, SmallRulesButton, SkipTutorialButton;
    platform::Ref<QuibbletsGameTile> rulesTile;
    bool isDialogOpen = false;
};

} // namespace client
