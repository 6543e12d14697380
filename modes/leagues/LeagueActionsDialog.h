#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/leagues/LeagueConfiguration.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// Lists the actions that earn league points. Each row has a button that starts a suitable match. For matches for gems,
/// the button opens their screen instead.
class LeagueActionsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Node> Sheet; // the area that holds the list, resized to fit the number of rows
    platform::Ref<ScrollingListView> ActionList;
};

struct LeagueActionCellData : ListCellData {
    LeagueScoringAction Action;
};

class LeagueActionLineItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnFrame() override;
    void RenderPointsWithBonus();
    void OnDeepLinkClicked();

    platform::Ref<platform::Text> TitleLabel, PointLabel, BonusPointLabel, BonusAmount, BonusTimeRemaining;
    platform::Ref<platform::Node> BonusState;
    platform::Ref<platform::Image> ActionImage;
    std::optional<platform::Seconds> lastTick; // time of the last refresh; nullopt until the row has data
};

} // namespace client
