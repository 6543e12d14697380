#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "modes/race/RaceRules.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shows the reward for the player's place in a race. The reward has already been granted.
class RaceModeRewardDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::RaceStanding standing, std::vector<game::Grant> rewards);
    static void Describe(platform::Description& d);

private:
    struct RaceResult {
        game::RaceStanding Standing;
        std::vector<game::Grant> GrantedRewards;
    };
    void Show() override;

    platform::Ref<platform::Text> nameText, placeText;
    platform::Ref<platform::Image> chestIcon;
    std::vector<platform::Ref<ChestOpenedRewardItem>> items;
};

} // namespace client
