#pragma once

#include "platform/widgets/TextField.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

class PlayerProfilePic;

/// Somebody in a list, and what can be done with him.
struct PersonRowData : ListCellData {
    std::string Subject() const override { return std::to_string(Profile.PlayerId); }
    PlayerProfile Profile;
    std::string Says; // instead of his name alone
    std::string Info; // below that
    struct Action {
        std::string Text; // none: there is no such button
        std::function<platform::Task<void>(PlayerProfile)> Do;
    };
    Action Wanted, Quiet;  // the large button, and the small one
    Action Rare;           // takes something away, and hides behind three dots
    bool IsFriend = false; // whose card is about him and the player
};

/// People, and what can be done with each: one thing at a time.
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
    void OnWantedClicked() { WrapErrors(Do(&PersonRowData::Wanted)); }
    void OnQuietClicked() { WrapErrors(Do(&PersonRowData::Quiet)); }
    void OnMoreClicked() { More->SetActive(!More->IsActive()); }
    void OnRareClicked();
    void OnViewProfileClicked();
    /// One at a time in the whole list.
    platform::Task<void> Do(PersonRowData::Action PersonRowData::* action);

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> NameLabel, InfoLabel, WantedText, RareText;
    platform::Ref<platform::Node> WantedButton, QuietButton, MoreButton, More;
};

/// Friends, blocked players, or whoever has a name like that: one dialog, which the three fill in their own way.
class PeopleDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

protected:
    void Show() override;
    /// Shown from the beginning; nothing while it still loads.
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

/// Anybody, by his name. Answers whether a match has begun.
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

/// The people with whom the player wants nothing to do.
class BlockedPlayersDialog : public PeopleDialog {
public:
    static platform::Task<bool> Display();

private:
    void Show() override;
    platform::Task<void> BeginRenderBlockList();
    platform::Task<void> BeginUnblock(PlayerProfile profile);
};

/// Asks, then has him blocked. True once the service has done so; what went wrong is told.
platform::Errand<bool> BlockPlayer(PlayerProfile profile);
platform::Errand<bool> UnblockPlayer(PlayerProfile profile);

} // namespace client
