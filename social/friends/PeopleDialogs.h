#pragma once

#include "platform/widgets/TextField.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

class PlayerProfilePic;

/// A player in a list, with what can be done about him there.
struct PersonData : ListCellData {
    PlayerProfile Profile;
    std::string Note;                                       // below his name
    std::string DoKey;                                      // of General, on the button
    std::function<void(const PersonData&)> Do, Remove = {}; // without the second there is no such button
};

class PersonCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnDoClicked() { DataAs<PersonData>().Do(DataAs<PersonData>()); }
    void OnRemoveClicked() { DataAs<PersonData>().Remove(DataAs<PersonData>()); }

    platform::Ref<PlayerProfilePic> PlayerProfile;
    platform::Ref<platform::Text> NameText, NoteText, DoText;
    platform::Ref<platform::Node> RemoveButton;
};

/// A list of players. Fills itself anew after each thing that the player has done in it.
class PeopleDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

protected:
    void Show() override;
    virtual platform::Task<ListItems> Load() = 0;
    platform::Task<void> Render();
    /// What a button does. The list does not listen meanwhile, and closes when that has led elsewhere.
    void Run(platform::Task<bool> leadsAway) { WrapErrors(Await(std::move(leadsAway))); }

    platform::Ref<ScrollingListView> Contents;
    platform::Ref<platform::Node> EmptyListContainer;
    bool isBusy = false;

private:
    platform::Errand<void> Await(platform::Task<bool> leadsAway);
};

/// The player's friends: to play with, to see, and to find more.
class FriendsListDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    platform::Task<ListItems> Load() override;
    void OnFindPlayerClicked();
    void OnInviteClicked();
};

/// Finds players by name. True when a match has begun from there.
class FriendsListSearchDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Task<ListItems> Load() override;
    void OnSearchClicked();

    platform::Ref<platform::TextField> SearchInput;
    platform::Ref<platform::Text> SearchErrorText;
    std::string term;
};

/// Those whom the player wants to hear no more of.
class BlockedPlayersDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d) { PeopleDialog::Describe(d); }

private:
    platform::Task<ListItems> Load() override;
};

} // namespace client
