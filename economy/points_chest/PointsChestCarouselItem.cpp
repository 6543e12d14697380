#include "economy/points_chest/PointsChestCarouselItem.h"

#include "economy/points_chest/PointsChestManager.h"
#include "ui/Loc.h"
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
    const bool isReady = PointsChestManager::CanOpenChest();
    stateSwitch->SetState(isReady ? "ready" : "fills");
    SafeSetText(bodyText, isReady ? Loc::alize("crowns_chest_ready") : PointsChestManager::TurnsText());
    const int tier = isReady ? game::ReachedTier(*content, chest.points()) : game::NextTier(*content, chest.points());
    SafeSetSprite(chestImage, PointsChestManager::PictureOf(tier));
}

void PointsChestCarouselItem::OnClicked() { PointsChestManager::Open(); }

} // namespace client
