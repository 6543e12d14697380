#pragma once

#include "modes/collections/CollectionsView.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Explains collections on three pages, then opens the running collection.
class CollectionEventIntroDialog : public AnswerDialog<bool> {
public:
    static platform::Task<void> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnGoClicked();

    platform::Ref<StateSwitch> Pages; // states: "0", "1", "2", one for each page
    std::vector<platform::Ref<platform::Image>> Tiles, CurrencyIcon;
    platform::Ref<platform::Text> NameLabel, TradeText;
    platform::Ref<TimeLeftLabel> TimerLabel; // visible only near the end of the event
    int currentPage = 0;
};

/// Reminds the player that the collection ends within a day, and offers ways to get its currency.
class CollectionEventEndingDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPlayClicked() { CloseWith(true); }
    void OnCollectionCurrencyClicked() { WrapErrors(DisplayCollectionShop()); }
    void OnRvClicked();
    void RenderVideoButton();

    std::vector<platform::Ref<platform::Image>> Tiles;
    platform::Ref<platform::Text> SubHeaderLabel, RvText;
    platform::Ref<platform::Image> RvIcon;
    platform::Ref<ResourceWidget> Currency; // the player's balance
    platform::Ref<platform::Node> RvButton, RvCooldown;
    platform::Ref<TimeLeftLabel> TimerLabel, RvCooldownTimer;
};

/// Reveals the part of a tile style that the player has won.
class CollectionEventGachaRewardDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int tileEtid);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Task<void> Reveal(int partsOwned, int partsRequired);
    void OnUseTileClicked();

    platform::Ref<platform::Image> tileIcon;
    platform::Ref<platform::Text> tileNameText;
    platform::Ref<platform::OpacityGroup> mystery, tile, continueContainer;
    platform::Ref<ProgressBar> gachaSlider;
    platform::Ref<platform::Node> rays;
    platform::Ref<StateSwitch> continueButtonSwitch; // states: "continue", "use"
};

} // namespace client
