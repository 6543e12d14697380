#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/CurrencyButton.h"

namespace game {
class EntityTemplate;
}

namespace client {

struct HighStakesOptionCellData : ListCellData {
    const game::EntityTemplate* Table = nullptr;
    /// Whether the row has a button for choosing the opponent. Rows in ChallengesGameModeView have none, and show
    /// rewards as "x24".
    bool CanFindPlayer = true;
    std::function<void(int buyIn, bool choosesOpponent)> Play;
};

/// A row for one table, with its buy-in and reward.
class HighStakesOptionCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void Play(bool choosesOpponent);
    void OnPlayClicked() { Play(false); }
    void OnFindPlayerClicked() { Play(true); }

    platform::Ref<platform::Text> TableName, RewardAmount, LeagueRewardAmount;
    platform::Ref<CurrencyButton> price;
    platform::Ref<platform::Node> LeagueRewardObj, FindPlayerButton, EventLayout, NormalLayout;
    platform::Ref<platform::Image> Icon;
    std::vector<platform::Ref<platform::Node>> StarCounts;
};

/// Returns a row for each table. `play` is only called if the player can pay the buy-in; otherwise the shop opens.
ListItems ListTables(std::function<void(int buyIn, bool choosesOpponent)> play, bool canFindPlayer = true);
/// Returns the board size for matches for gems: the player's current size. Medium boards are not available there; if
/// the player's size is medium, returns the size that was last used for such a match.
std::string ChooseTableSize();
/// Describes how long each player may take for a turn.
std::string DescribeTurnTimeLimit();

} // namespace client
