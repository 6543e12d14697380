#pragma once

#include "platform/widgets/TextField.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

class PlayerProfilePic;

/// A row in a list of players, with its buttons.
struct PersonRowData : ListCellData {
    std::string Subject() const override { return std::to_string(Profile.PlayerId); }
    PlayerProfile Profile;
    std::string CustomText; // shown instead of the player's name; if empty, the name is shown
    std::string Info;       // shown below the name
    struct Action {
        std::string Text; // label of the button; if empty, the button is hidden
        std::function<platform::Task<void>(PlayerProfile)> Run;
    };
    Action Primary, Secondary; // the action of the large button, and that of the small button
    Action Destructive;        // an action such as removing a friend, behind the button with three dots
    bool IsFriend = false;     // if true, a tap on the picture shows the statistics of matches against this friend
};

/// A list of players with buttons. While the action of one button runs, the others are ignored.
class PeopleListView : public ScrollingListView {
private:
    friend class PersonRow;
    bool isBusy = false;
};

class PersonRow : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnPrimaryClicked() { WrapErrors(Run(&PersonRowData::Primary)); }
    void OnSecondaryClicked() { WrapErrors(Run(&PersonRowData::Secondary)); }
    void OnMoreClicked() { More->SetActive(!More->IsActive()); }
    void OnDestructiveClicked();
    void OnViewProfileClicked();
    /// Runs the action of a button. Does nothing while another action in this list is running.
    platform::Task<void> Run(PersonRowData::Action PersonRowData::* action);

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> NameLabel, InfoLabel, PrimaryText, DestructiveText;
    platform::Ref<platform::Node> PrimaryButton, SecondaryButton, MoreButton, More;
};

/// Base class of the dialogs for friends, blocked players and the search by name.
class PeopleDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

protected:
    void Show() override;
    /// Replaces all rows and scrolls to the top.
    void Populate(ListItems rows);
    void ShowHint(const std::string& text);

private:
    platform::Ref<PeopleListView> Contents;
    platform::Ref<platform::Text> HintText;
};

class FriendsListDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Task<void> Render();
    platform::Task<void> Remove(PlayerProfile profile);
    platform::Task<void> Play(PlayerProfile profile);
    platform::Task<void> Unblock(PlayerProfile profile);
    platform::Task<void> FindPlayer();
    void OnFindPlayerClicked() { WrapErrors(FindPlayer()); }
    void OnInviteClicked();
};

/// Finds players by name. Display returns whether the player has started a match.
class FriendsListSearchDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnSearchClicked();
    platform::Task<void> BeginSearch(std::string term);
    platform::Task<void> Add(PlayerProfile profile);
    platform::Task<void> Play(PlayerProfile profile);

    platform::Ref<platform::TextField> SearchInput;
    int latestSearchNumber = 0; // number of the last search; responses to earlier ones are dropped
};

class BlockedPlayersDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display();

private:
    void Show() override;
    platform::Task<void> BeginRenderBlockList();
    platform::Task<void> BeginUnblock(PlayerProfile profile);
};

/// Asks for confirmation, then blocks a player. Returns whether the player is now blocked. Shows an error if the
/// service fails.
platform::DetachedTask<bool> BlockPlayer(PlayerProfile profile);
platform::DetachedTask<bool> UnblockPlayer(PlayerProfile profile);

} // namespace client
