#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerStatsGenerator.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"

namespace client {

class AddFriendWidget;
class PlayerProfilePic;
class TeamEmblem;

struct PlayerCardParams : AnswerDialogParams<bool> {
    PlayerStats Stats;
};

class PlayerCard : public AnswerDialog<bool> {
public:
    /// Shows the player's card, and waits until it is closed. If the player has no statistics, shows an alert instead.
    static platform::Task<bool> Display(PlayerProfile profile);
    static void Describe(platform::Description& d);

    /// A button on the card that opens one of the player's collections. The feature that owns the collection sets these
    /// functions.
    struct Collection {
        std::function<bool(const PlayerProfile&)> IsShown;
        std::function<void(const PlayerProfile&)> Open;
        std::function<bool()> HasUnseenItems; // whether the collection has items that the player has not looked at yet
    };
    static inline Collection Bosses, Travels;
    /// Opens a player's trophies. The feature that owns the trophies sets this function and HasTrophies.
    static inline std::function<void(const PlayerProfile&)> ShowTrophies;
    static inline bool (*HasTrophies)() = [] { return false; };

protected:
    void Show() override;
    const PlayerStats& Stats() const { return ParametersAs<PlayerCardParams>().Stats; }
    const PlayerProfile& Profile() const { return Stats().SourceProfile; }

    /// Shows a percentage as a number and as a ring.
    struct Rate {
        platform::Ref<platform::Text> label;
        platform::Ref<platform::Image> image;
        static void Describe(platform::Description& d);
        /// Shows a value from 0 to 1. A negative value means that the percentage is unknown.
        void Show(float value) const;
    };

private:
    bool ShouldShowReportButton() const;
    void OnEditClicked();
    void OnBossesClicked() { Open(Bosses); }
    void OnTravelsClicked() { Open(Travels); }
    void Open(const Collection& collection);
    void OnTrophyRoomClicked();
    void OnTeamClicked();
    void OnBlockPlayerClicked() { WrapErrors(Block()); }
    platform::Task<void> Block();
    void OnReportClicked() { WrapErrors(Report()); }
    platform::Task<void> Report();

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<TextLabel> nameLabel;
    platform::Ref<platform::Text> joinedOnLabel;
    platform::Ref<platform::Node> editButton, bossesButton, bossesBadge, travelsButton, travelsBadge, trophyButton,
        blockButton, reportButton, actions;
    platform::Ref<AddFriendWidget> friendWidget;
    platform::Ref<TeamEmblem> teamEmblem;
    std::vector<platform::Ref<platform::Text>> difficultyNames;
    std::vector<Rate> winRates, perfectRates; // one for each difficulty
    bool isBusy = false;
};

/// The redesigned player card, for players in an experiment. Shows the statistics of one difficulty at a time, in tabs.
class PlayerProfileDialog : public PlayerCard {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnStatsTabClicked(int index);

    std::vector<platform::Ref<StateSwitch>> statsTabs; // states: "selected" or "not_selected"
    std::vector<platform::Ref<platform::Text>> statsNames, statsAmounts;
};

/// The old design of the card. Shows the statistics of all difficulties side by side. A button switches to the
/// statistics of the matches between this player and the local player.
class PlayerStatsDialog : public PlayerCard {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ShowVersus();
    void ShowTab(bool isVersus) {
        grid->SetActive(!isVersus);
        TabSection->SetActive(isVersus);
    }
    void OnVersusClicked() { ShowTab(!TabSection->IsActive()); }

    platform::Ref<platform::Text> ELOLabel;
    /// For each name there are three amounts, one per difficulty.
    std::vector<platform::Ref<platform::Text>> gridNames, gridAmounts;
    platform::Ref<platform::Node> grid, TabSection, versusButton;
    std::vector<platform::Ref<platform::Text>> versusNames, myVersus, theirVersus;
};

/// The statistics of the matches between the player and a friend.
class PlayerVsStatsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(PlayerProfile profile);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    struct StatItem {
        platform::Ref<platform::Text> nameLabel, myLabel, theirLabel;
        platform::Ref<platform::Node> upArrow, downArrow; // show which of the two players has the larger amount
        static void Describe(platform::Description& d);
    };
    platform::Ref<PlayerProfilePic> playerProfile, myProfile;
    platform::Ref<platform::Text> nameLabel, matchesPlayedLabel;
    std::vector<StatItem> items;
};

} // namespace client
