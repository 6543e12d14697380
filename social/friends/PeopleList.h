#pragma once

#include "platform/widgets/TextField.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

class PlayerProfilePic;

/// A player in a list, and the actions on offer.
struct PersonRowData : ListCellData {
    std::string Subject() const override { return std::to_string(Profile.PlayerId); }
    PlayerProfile Profile;
    std::string CustomText; // text to show instead of the name
    std::string Info;       // text below the name
    struct Action {
        std::string Text; // empty: no button
        std::function<platform::Task<void>(PlayerProfile)> Run;
    };
    Action Primary, Secondary; // the actions of the large and of the small button
    Action Destructive;        // a destructive action, hidden behind three dots
    bool IsFriend = false;     // a tap on the picture shows the matches against this friend
};

/// A list of players. One action runs at a time.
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
    /// Runs an action, unless one is running in the list.
    platform::Task<void> Run(PersonRowData::Action PersonRowData::* action);

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> NameLabel, InfoLabel, PrimaryText, DestructiveText;
    platform::Ref<platform::Node> PrimaryButton, SecondaryButton, MoreButton, More;
};

/// The base of the dialogs for friends, blocked players and the search by name.
class PeopleDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

protected:
    void Show() override;
    /// Shows these rows from the top.
    void Populate(ListItems rows);
    void ShowHint(const std::string& text);

private:
    platform::Ref<PeopleListView> Contents;
    platform::Ref<platform::Text> HintText;
};

/// The friends of the player.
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

/// Finds players by name. Returns whether a match was started.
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
};

/// The players whom this one has blocked.
class BlockedPlayersDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display();

private:
    void Show() override;
    platform::Task<void> BeginRenderBlockList();
    platform::Task<void> BeginUnblock(PlayerProfile profile);
};

/// Blocks a player after a confirmation. Returns whether the service has done so, and shows an error if not.
platform::DetachedTask<bool> BlockPlayer(PlayerProfile profile);
platform::DetachedTask<bool> UnblockPlayer(PlayerProfile profile);

} // namespace client
