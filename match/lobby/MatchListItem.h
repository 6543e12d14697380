#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/matches/Match.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"

namespace client {

class PlayerProfilePic;

/// Opens one of the player's matches. If `showChat` is true, the chat is open as well.
using OpenMatch = std::function<void(const std::string& matchId, bool showChat)>;

struct MatchItemData : ListCellData {
    std::string Subject() const override { return MatchInfo.UniqueId; }
    Match MatchInfo;
    OpenMatch Open;
    /// The match whose menu is open. All rows of a list share this, so that the menu stays open when the list is
    /// rebuilt.
    std::shared_ptr<std::string> OpenMenuMatchId = std::make_shared<std::string>();
};

/// One match: the opponent, the last turn, the time left, and buttons.
class MatchListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void OnFrame() override;
    void OnRecycled() override { RegisterForTutorials(false); }

    void Open(bool showChat);
    void OnClicked() { Open(false); }
    void OnChatClicked() { Open(true); }
    void OnRematchClicked() { WrapErrors(BeginRematch()); }
    void OnDetailsClicked();
    void OnDetailsUnderlayClicked() { CloseDetails(); }
    void OnConcedeClicked() { WrapErrors(BeginConcede()); }
    void OnBlockClicked();
    platform::DetachedTask<void> BeginRematch();
    platform::DetachedTask<void> BeginConcede();
    void ShowMode(const Match& match);
    void ShowPrize(const Match& match);
    void CloseDetails();
    /// If `canPlay` is true, allows tutorials to highlight this row and its button.
    void RegisterForTutorials(bool canPlay);
    /// Updates what can change without a new move: the online status, the unread messages and the time left.
    void UpdateTime();

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<TextLabel> nameText;
    platform::Ref<platform::Text> descText, scoreText, timeRemainingText, playText, chatBadgeText, concedeBtnText,
        HighStakesAmount, rematchPriceText;
    platform::Ref<platform::Image> difficultyIcon, modeIcon, HighStakesIcon;
    platform::Ref<StateSwitch> stateSwitch; // states: news, active, waiting, complete
    platform::Ref<platform::Node> onlineBadge, chatIcon, chatBadge, duelModeIcon, lightningModeIcon, HighStakesFrame,
        timeRemaining, lastLine, StartButton, rematchButton, rematchPrice, detailsButton, MatchDetails, blockButton;
    platform::Seconds lastTick{0}; // time of the last call of UpdateTime
};

class MatchRows : public ScrollingListMultiView {
public:
    static void Describe(platform::Description& d);

private:
    float SizeOf(const ListCellData& item) const override;

    float lastLineHeight = 0;
};

} // namespace client
