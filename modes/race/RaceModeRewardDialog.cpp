#include "modes/race/RaceModeRewardDialog.h"

#include "app/SoundManager.h"
#include "modes/race/RaceModeManager.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> RaceModeRewardDialog::Display(game::RaceStanding standing, std::vector<game::Grant> rewards) {
    return ShowForAnswer<bool>("UI/RaceMode/RaceModeRewardDialog", RaceResult{std::move(standing), std::move(rewards)});
}

void RaceModeRewardDialog::Describe(platform::Description& d) {
    using Dialog = RaceModeRewardDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::nameText, &Dialog::placeText, &Dialog::chestIcon, &Dialog::items>();
}

void RaceModeRewardDialog::Show() {
    const auto& [standing, rewards] = GetSubject<RaceResult>();
    nameText->SetText(Loc::alize(RaceModeManager::PresentationOf(*standing.Config).name()));
    placeText->SetText(Loc::alize("leagues_final_place", {{"place", std::to_string(standing.Place + 1)}}));
    if (const auto* reward = standing.Reward()) SafeSetSprite(chestIcon, reward->reward_icon().path() + "_Open");
    ChestOpenedRewardItem::PopulateItemsFromGrants(items, rewards);
    PlayClip("ChestOpen");
}

} // namespace client
