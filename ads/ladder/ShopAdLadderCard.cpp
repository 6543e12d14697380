#include "ads/ladder/ShopAdLadderCard.h"

#include "ads/ladder/AdLadder.h"
#include "ads/ladder/AdLadderDialog.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/shop/ItemSeller.h"
#include "state/ET.h"

namespace client {

void ShopAdLadderCard::Describe(platform::Description& d) {
    ShopItemView::Describe(d);
    d.Bind<&ShopAdLadderCard::progress, &ShopAdLadderCard::timer, &ShopAdLadderCard::nextStep,
           &ShopAdLadderCard::OnClicked, &ShopAdLadderCard::OnWatchClicked>();
}

void ShopAdLadderCard::Render(std::shared_ptr<const game::ShopItem> item) {
    ShopItemView::Render(std::move(item));
    const auto* ladder = ET::Find<game::AdLadderComponent>(KnownETs::FeatureW2ELadder);
    const auto step = game::GetAdLadderStep(*GameState::Player, KnownETs::FeatureW2ELadder, GameTime::Now());
    if (ladder) progress->Setup(step.Tier, ladder->tiers_size());
    const bool isComplete = !step.Next && step.ResetTime;
    nextStep->SetState(!step.Next ? "none" : step.Next->isfree() ? "free" : "video");
    progress->node->SetActive(!isComplete);
    timer->node->SetActive(isComplete);
    if (isComplete)
        timer->Show(
            {.End = *step.ResetTime, .TextKey = "ladder_resets", .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] {
                 Render(Item());
             }});
}

platform::Task<void> ShopAdLadderCard::Open() {
    if (auto* shop = node->GetUpwards<ItemSeller>()) shop->OnAdLadderInteract();
    co_await AdLadderDialog::Display(KnownETs::FeatureW2ELadder, AdLadderDialog::GiftLayout);
    Render(Item());
}

platform::DetachedTask<void> ShopAdLadderCard::ClaimStep() {
    if (auto* shop = node->GetUpwards<ItemSeller>()) shop->OnAdLadderInteract();
    auto grants = co_await ClaimLadderStep(KnownETs::FeatureW2ELadder, true);
    if (node) Render(Item());
    if (!grants.empty()) co_await ChestOpenedDialog::DisplayAsOverlay(std::move(grants), true);
}

} // namespace client
