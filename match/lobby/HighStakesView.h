#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"

namespace game {
class EntityTemplate;
}

namespace client {

struct HighStakesOptionCellData : ListCellData {
    const game::EntityTemplate* Table = nullptr;
    std::function<void(int buyIn, bool findsPlayer)> Play;
};

/// One table: what it costs to sit there, and what the winner takes.
class HighStakesOptionCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Choose(bool findsPlayer);
    void OnPlayClicked() { Choose(false); }
    void OnFindPlayerClicked() { Choose(true); }

    platform::Ref<platform::Text> TableName, BuyInAmount, RewardAmount;
    platform::Ref<platform::Node> FindPlayerButton;
};

/// The tables at which two players put in gems, and one takes them.
class HighStakesView : public ScreenView {
public:
    static constexpr const char* ScreenId = "HighStakes";

    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    void Play(int buyIn, bool findsPlayer);

    platform::Ref<ScrollingListView> Options;
    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<ResourceWidget> Gems;
    platform::Ref<platform::Text> ExpiryReminder;
    bool isBound = false;
};

} // namespace client
