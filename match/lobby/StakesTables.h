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
    /// Whether the row has a button for choosing the opponent. The button is hidden until its feature is unlocked.
    bool CanFindPlayer = true;
    std::function<void(int buyIn, bool choosesOpponent)> Play;
};

/// A row for one table. All matches at a table are for gems, and have the same buy-in and reward.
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

/// Creates a row for each table where the player can play for gems. A tap on a row calls `play`, or opens the shop if
/// the player cannot pay the buy-in.
ListItems ListTables(std::function<void(int buyIn, bool choosesOpponent)> play, bool canFindPlayer = true);
/// Returns the board size for the player's next match for gems, "Easy" or "Hard". This is the size that the player has
/// selected for other matches. If that is "Medium", the previous size for gems stays.
std::string ChooseTableSize();
/// Returns a text that tells how long each player may take for a turn in a match for gems.
std::string DescribeTurnTimeLimit();

} // namespace client
