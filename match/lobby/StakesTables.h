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
    bool CanFindPlayer = true; // false in the short list, which also writes its prizes as "x24"
    std::function<void(int buyIn, bool findsPlayer)> Play;
};

/// One table, with its buy-in and reward.
class HighStakesOptionCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnNewDataReceived() override;
    void Refresh() override { OnNewDataReceived(); }
    void Choose(bool findsPlayer);
    void OnPlayClicked() { Choose(false); }
    void OnFindPlayerClicked() { Choose(true); }

    platform::Ref<platform::Text> TableName, RewardAmount, LeagueRewardAmount;
    platform::Ref<CurrencyButton> price;
    platform::Ref<platform::Node> LeagueRewardObj, FindPlayerButton, EventLayout, NormalLayout;
    platform::Ref<platform::Image> Icon;
    std::vector<platform::Ref<platform::Node>> StarCounts;
};

/// All tables, as rows of a list. `play` is only called for a buy-in that the player can pay; for any other the shop
/// opens.
ListItems ListTables(std::function<void(int buyIn, bool findsPlayer)> play, bool canFindPlayer = true);
/// Returns the board size for tables: the player's current size. Tables have no medium boards; if the player's size is
/// medium, returns the last size used at a table.
std::string ChooseTableSize();
/// Describes how long each player may take for a turn.
std::string DescribeTurnTimeLimit();

} // namespace client
