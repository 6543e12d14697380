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
    bool CanFindPlayer = true; // the short list cannot, and writes its prizes as "x24"
    std::function<void(int buyIn, bool findsPlayer)> Play;
};

/// One table: what it costs to sit there, and what the winner takes.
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
/// Tables have small and large boards: the player's own size, or with the middle one the last that he had at a table.
std::string ChooseTableSize();
/// How long each side may take for a turn at a table.
std::string DescribeTurnTimeLimit();

} // namespace client
