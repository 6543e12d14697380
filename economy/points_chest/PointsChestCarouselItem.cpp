#include "economy/points_chest/PointsChestCarouselItem.h"

#include "economy/points_chest/PointsChestManager.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void PointsChestCarouselItem::Describe(platform::Description& d) {
    using Item = PointsChestCarouselItem;
    d.Bind<&Item::bodyText, &Item::chestImage, &Item::stateSwitch, &Item::OnClicked>();
}

void PointsChestCarouselItem::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &PointsChestCarouselItem::Render);
    Render();
}

void PointsChestCarouselItem::Render() {
    const auto* content = PointsChestManager::Content();
    if (!content) return;
    const auto chest = PointsChestManager::State();
    const bool isWaiting = game::CanOpenChest(chest);
    stateSwitch->SetState(isWaiting ? "open" : "default");
    SafeSetText(bodyText, isWaiting ? Loc::alize("points_chest_ready") : PointsChestManager::TurnsText());
    const int tier = isWaiting ? game::ReachedTier(*content, chest.points()) : game::NextTier(*content, chest.points());
    SafeSetSprite(chestImage, PointsChestManager::PictureOf(tier));
}

void PointsChestCarouselItem::OnClicked() { PointsChestManager::Open(); }

} // namespace client
