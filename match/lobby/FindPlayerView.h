#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "services/social/PlayerProfile.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/ScreenView.h"

namespace client {

class AddFriendWidget;
class PlayerProfilePic;

struct FindPlayerParams : BaseScreenViewParams {
    int Stakes = 0; // gems that each player pays
};

struct PlayerSearchResultsData : ListCellData {
    std::string Subject() const override { return std::to_string(LoadedProfile.PlayerId); }
    PlayerProfile LoadedProfile;
    std::string Source; // "facebook" (friends), "recently-played", "bot" or "findplayer" (search results)
    std::function<void(const PlayerSearchResultsData&)> Play;
};

/// A row for one player who can be chosen as the opponent. Shows the name and a button that starts a match.
class PlayerSearchResultsRow : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnStartMatchClicked() { DataAs<PlayerSearchResultsData>().Play(DataAs<PlayerSearchResultsData>()); }

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> OpponentNameLabel, bodyText;
    platform::Ref<AddFriendWidget> friendWidget;
    platform::Ref<platform::Node> OnlineState;
};

/// The screen where the player chooses an opponent: a friend, a recent opponent, a bot, or any player by name.
class FindPlayerView : public ScreenView {
public:
    static constexpr const char* ScreenId = "FindPlayer";

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    void OnSearchClicked();
    void OnInviteClicked();
    /// Shows the button for invitations, except for matches for gems. The player's invite link may have to be created
    /// first.
    platform::Task<void> OfferInvitation();
    void ShowSearchError(const std::string& text);
    /// Shows or hides the offer to connect with the social network. Once the player has connected, also lists the
    /// friends from there.
    void UpdateFeatures();
    /// Shows the buy-in that the player has chosen for a match for gems.
    void RenderChosenStakes();
    platform::Task<void> BeginSearch(std::string term);
    platform::Task<void> ShowKnownPlayers();
    void ShowPlayers(std::vector<std::pair<PlayerProfile, std::string>> players);

    platform::Ref<platform::TextField> searchInputField;
    platform::Ref<ScrollingListView> SearchContents;
    platform::Ref<platform::Text> SearchErrorText, TableName, BuyInAmount, RewardAmount, StakesBoard;
    platform::Ref<platform::Node> StakesHeader, InviteFriendsOption, SearchLoadingScreen,
        IncentivizedFacebookConnectView;
    platform::Ref<DifficultyWidget> Difficulty;
    int stakes = 0;
    int latestSearchNumber = 0; // number of the last search; responses to earlier ones are dropped
    bool isInitialized = false;
};

} // namespace client
