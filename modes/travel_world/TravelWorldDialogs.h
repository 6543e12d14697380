#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

struct TravelWorldDiaryGridCellData : GridCellData {
    int LocationEtid = 0; // 0 stands for a place that the player has not uncovered yet
};
class TravelWorldDiaryGridItem : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Node> VisitedContainer;
    platform::Ref<platform::Image> VisitedCityImage;
    platform::Ref<platform::Text> CityNameLabel;
};

/// The travel diary. Shows a photo of each place that the player has uncovered, and a "???" for each other place.
class TravelWorldDiaryDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<ScrollingGridView> GridView;
    platform::Ref<platform::Text> discoveredAmountText;
};

/// Explains the travel mode, with a button that opens it.
platform::Task<void> DisplayTravelRules();
/// Opens the shop for stamps, with which the player uncovers places. Does nothing if all places are uncovered.
platform::Task<game::ShopPurchaseResult> DisplayTravelShop();

/// Registers the travel mode, in which the player uncovers pictures of faraway places.
void RegisterTravelWorld(Features& features);

} // namespace client
