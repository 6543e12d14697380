#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

// Rows in the list of matches that offer new matches, against bots or for gems. Other features add rows of their own to
// this list.

struct NewBotMatchItemData : ListCellData {
    std::string Subject() const override { return "computer " + std::to_string(ForceBotId); }
    std::string matchDifficulty; ///< empty for the difficulty that the player has chosen last
    std::int64_t ForceBotId = 0; ///< 0 for any bot
};

/// Begins a match against a bot with a single tap.
class NewBotMatchLobbyItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void OnClicked() { WrapErrors(Play()); }
    platform::DetachedTask<void> Play();

    platform::Ref<StateSwitch> StyleSwitch; ///< states: "default_botid" if the row has a given bot, else "default"
    platform::Ref<platform::Image> difficultyIcon;
    platform::Ref<platform::Text> bodyText;
    platform::Ref<PlayerProfilePic> playerProfile;
};

struct ChallengeMatchItemData : ListCellData {
    std::string Subject() const override { return "tables"; }
};

/// A row that opens the list of buy-ins, where the player begins matches for gems.
class ChallengeOfTheDayLobbyItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnClicked();
};

/// Suggests bots to play with next, in experiments: after a long winning streak, or if no match waits for the player.
ListItems SuggestBotMatches(int myTurns);
/// Creates the row that begins a match against any bot, on a board of this difficulty. In an experiment, creates two
/// rows instead, each with one particular bot. The first row then uses `firstDifficulty`, and the second one
/// `difficulty`.
ListItems MakeBotMatchRows(const std::string& difficulty, const std::string& firstDifficulty);
/// Chooses offers to fill the list up to four rows. Their order stays the same during a session.
ListItems ChooseOffers(ListItems offered, int rowsTaken, int sessionNumber);

} // namespace client
