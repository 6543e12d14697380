#pragma once

#include "platform/draw/Text.h"
#include "services/social/matches/Match.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

struct MatchItemData : ListCellData {
    Match MatchInfo;
    std::function<void(const std::string& matchId)> Open;
};

/// One match: against whom, what happened last, how long there is still time, and what one can do about it.
class MatchListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void OnFrame() override;

    void OnClicked();
    void OnRematchClicked() { WrapErrors(BeginRematch()); }
    void OnConcedeClicked() { WrapErrors(BeginConcede()); }
    platform::Errand<void> BeginRematch();
    platform::Errand<void> BeginConcede();
    /// What changes with time: who is there, what he has written, how long is left.
    void UpdateTime();

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> nameText, descText, scoreText, timeRemainingText, playText;
    platform::Ref<StateSwitch> stateSwitch; // active, waiting, complete
    platform::Ref<platform::Node> onlineBadge, chatIcon, challengeModeIcon, lightningModeIcon, timeRemaining,
        rematchButton, concedeButton;
    platform::Seconds lastTick{0};
};

} // namespace client
