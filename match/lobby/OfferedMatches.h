#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

// What the list of matches offers by itself, beside the entries of features.

struct NewBotMatchItemData : ListCellData {
    std::string Subject() const override { return "computer " + std::to_string(ForceBotId); }
    std::string matchDifficulty; ///< empty: the one that the player has chosen
    std::int64_t ForceBotId = 0; ///< else any computer
};

/// A match with a computer, one tap away.
class NewBotMatchLobbyItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void OnClicked() { WrapErrors(Play()); }
    platform::Errand<void> Play();

    platform::Ref<StateSwitch> StyleSwitch; ///< default, default_botid
    platform::Ref<platform::Image> difficultyIcon;
    platform::Ref<platform::Text> bodyText;
    platform::Ref<PlayerProfilePic> playerProfile;
};

struct ChallengeMatchItemData : ListCellData {
    std::string Subject() const override { return "tables"; }
};

/// Leads to the tables where matches for gems begin.
class ChallengeOfTheDayLobbyItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnClicked();
};

/// Computers that the player could play with next, when experiments suggest them: after a lost or won streak, or when
/// nothing waits for him.
ListItems SuggestBotMatches(int myTurns);
/// A row for any computer; two for certain ones in an experiment, the first perhaps on boards of another size.
ListItems MakeBotMatchRows(const std::string& difficulty, const std::string& firstOfTwo);
/// Fills the room that matches and suggestions have left: four rows make up the whole. What is offered keeps its order
/// for a session.
ListItems ChooseOffers(ListItems offered, int rowsTaken, int session);

} // namespace client
