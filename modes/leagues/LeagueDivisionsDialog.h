#pragma once

#include "modes/leagues/LeagueBadgeView.h"
#include "services/social/LeagueTier.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// All leagues, the highest one on top, with the player's own in sight.
class LeagueDivisionsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<ScrollingListView> LeagueDivisionList;
};

struct LeagueDivisionCellData : ListCellData {
    LeagueTier Tier;
    bool IsMine = false;
    bool HasNewRule = false; ///< others move here than in the league above
};

class LeagueDivisionLineItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<LeagueBadgeView> Badge;
    platform::Ref<PlayerProfilePic> Frame; // of that league
    platform::Ref<platform::Image> TintImage;
    platform::Ref<platform::Text> NameLabel, MovesLabel, BonusPercentageLabel;
    platform::Ref<platform::Node> BonusPercentageContainer, MyState;
};

} // namespace client
