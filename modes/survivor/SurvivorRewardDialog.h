#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The result of a tournament. Its reward is already granted when the dialog opens.
struct SurvivorResult {
    bool DidWin = false;
    int Place = 0;                                         // the player's final place, from 1
    int LetterPoints = 0, TaskPoints = 0, PlacePoints = 0; // ranking points for letters, tasks and the final place
    std::vector<game::Grant> Given = {};
};

class SurvivorRewardDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(SurvivorResult result);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnClaimClicked() { CloseWith(true); }

    platform::Ref<StateSwitch> VictorySwitch;
    platform::Ref<platform::Text> PlayerPositionLabel, LetterScoreLabel, TaskScoreLabel, PositionScoreLabel,
        TotalScoreLabel, LeagueScoreLabel, LastPrizePlaceLabel;
    platform::Ref<platform::Node> Prizes, Cup;
    platform::Ref<PlayerProfilePic> MyProfile; // shown instead of the cup if the player did not win
    std::vector<platform::Ref<ChestOpenedRewardItem>> Rewards;
};

} // namespace client
