#include "economy/points_chest/PointsChestDialog.h"

#include "content/KnownETs.h"
#include "economy/points_chest/PointsChestManager.h"
#include "match/lifecycle/NewMatch.h"
#include "state/Feature.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> PointsChestDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/PointsChestDialog"); }

void PointsChestDialog::Describe(platform::Description& d) {
    using Dialog = PointsChestDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::bodyText, &Dialog::pickTexts, &Dialog::chestContainers, &Dialog::progressBar, &Dialog::playButton,
           &Dialog::continueButton, &Dialog::OnPlayNowClicked>();
}

void PointsChestDialog::Show() {
    Feature::MarkOpened(game::KnownETs::FeaturePointsChest);
    const auto* content = PointsChestManager::Content();
    if (!content) return Close();
    for (std::size_t tier = 0; tier < pickTexts.size() && int(tier) < content->tiers_size(); ++tier)
        SafeSetText(pickTexts[tier], AmountText(content->tiers(int(tier)).reward_picks()));

    const auto chest = PointsChestManager::State();
    const bool isFilling = game::IsChestUnlocked(chest);
    const int next = game::ReachedTier(*content, chest.points()) + 1;
    const bool hasNext = isFilling && next < content->tiers_size() && next < int(chestContainers.size());
    SafeSetActive(progressBar, hasNext);
    if (hasNext) {
        progressBar->node->SetParent(chestContainers[std::size_t(next)].Get());
        progressBar->Setup(chest.points(), content->tiers(next).points_needed());
    }
    SafeSetActive(playButton, isFilling);
    SafeSetActive(continueButton, !isFilling);
    SafeSetText(bodyText, PointsChestManager::TurnsText());
}

void PointsChestDialog::OnPlayNowClicked() {
    Close();
    WrapErrors(PlayMatchNow("points_chest", &Match::IsClassicMatch));
}

} // namespace client
