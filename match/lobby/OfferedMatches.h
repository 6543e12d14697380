#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

// Rows of the match list with which the player begins a new match, against a bot or for gems. Other features add rows
// of their own.

struct NewBotMatchItemData : ListCellData {
    std::string Subject() const override { return "computer " + std::to_string(ForceBotId); }
    std::string matchDifficulty; ///< empty for the difficulty that the player has chosen last
    std::int64_t ForceBotId = 0; ///< 0 for any bot
};

/// A row that begins a match against a bot when it is tapped.
class NewBotMatchLobbyItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void OnClicked() { WrapErrors(Play()); }
    platform::DetachedTask<void> Play();

    platform::Ref<StateSwitch> StyleSwitch; ///< states: "default" for any bot, "default_botid" for the bot `ForceBotId`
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

/// Returns rows that suggest a match against a bot. Only two experiments have them. One suggests a match if it is not
/// the player's turn in any match, the other after a long winning streak.
ListItems SuggestBotMatches(int myTurns);
/// Creates the row that begins a match against any bot, on a board of this difficulty. In an experiment, creates two
/// rows instead, each with one particular bot. The first row then uses `firstDifficulty`, and the second one
/// `difficulty`.
ListItems MakeBotMatchRows(const std::string& difficulty, const std::string& firstDifficulty);
/// Chooses offers at random until the match list has four rows. If there are too few offers, adds one to play for gems,
/// if such matches are unlocked. The choice stays the same during a session.
ListItems ChooseOffers(ListItems offered, int rowsTaken, int sessionNumber);

} // namespace client
