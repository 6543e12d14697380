#pragma once

#include "modes/leagues/LeagueBadgeView.h"
#include "services/social/LeagueTier.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// Lists all leagues, the highest on top, scrolled to the player's own.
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
    /// Whether this league's promotion rule differs from that of the league above. If not, the row does not show it,
    /// unless it is the player's own league.
    bool ShowsPromotionRule = false;
};

class LeagueDivisionLineItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<LeagueBadgeView> Badge;
    platform::Ref<PlayerProfilePic> Frame; // shows the avatar frame of the league
    platform::Ref<platform::Image> TintImage;
    platform::Ref<platform::Text> NameLabel, MovesLabel, BonusPercentageLabel;
    platform::Ref<platform::Node> BonusPercentageContainer, MyState;
};

} // namespace client
