#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

struct TravelWorldDiaryGridCellData : GridCellData {
    int LocationEtid = 0; // 0: not discovered yet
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

/// The photos of all places that he has been to.
class TravelWorldDiaryDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<ScrollingGridView> GridView;
    platform::Ref<platform::Text> discoveredAmountText;
};

/// How it works, with a button that leads there.
platform::Task<void> DisplayTravelRules();
/// Stamps for a video, or for money.
platform::Task<game::ShopPurchaseResult> DisplayTravelShop();

/// Pictures of far places that are uncovered with what turns bring.
void RegisterTravelWorld(Features& features);

} // namespace client
