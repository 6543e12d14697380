#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/ScrollView.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The card of one day in the calendar. Shows the day's gift, and the features that the day unlocks.
class DailyLoginCalendarSegment : public platform::Component {
public:
    enum class DayState { Past, TodayLocked, TodayUnlocked, Future };
    static void Describe(platform::Description& d);
    void Show(int day, DayState state);
    /// Adjusts the line that connects this card with the card of the day before. The length of the line depends on the
    /// height of the previous card.
    void ConnectTo(const DailyLoginCalendarSegment& previous);
    /// Animates the connecting line until it reaches this card.
    platform::Tween FillConnector();
    /// Hides today's gift until RevealGift is called.
    void HideGift();
    platform::Tween RevealGift();

private:
    platform::Ref<StateSwitch> BackgroundState, Check;
    platform::Ref<platform::Text> DayLabel;
    platform::Ref<ShopBundleSingleItem> Reward;
    platform::Ref<platform::Node> featureContainer, Connector, ConnectorFill;
    platform::Ref<platform::OpacityGroup> Plaque;
    platform::Ref<platform::Text> PlaqueLabel;
    std::vector<platform::Ref<platform::Node>> featureDetails, featureIcons;
    std::vector<platform::Ref<platform::Image>> featureBanners; // each has the colour of its feature
    std::vector<platform::Ref<platform::Text>> featureNames, featureDescriptions;
};

/// The login calendar. Shows all days, and lets the player claim today's gift.
class DailyLoginCalendarDialog2 : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    /// Closes the dialog if today's gift is claimed. Otherwise does nothing.
    void OnEscapePressed() override;

private:
    void Show() override;
    /// Creates the cards, one per frame. If a new day begins while the dialog is open, shows that day.
    void OnFrame() override;
    void OnClaimClicked() { WrapErrors(Claim()); }
    void OnContinueClicked();
    platform::Task<void> Claim();
    /// Shows the calendar. If today's gift is not claimed yet, reveals it with an animation.
    void ShowCurrentDay();
    /// Updates the cards of all days, and scrolls to today's card.
    void Render();
    void RenderClaimed(const std::string& earned);
    /// Scrolls from the first day to today, and reveals today's gift. Stops if the player claims the gift during the
    /// animation.
    platform::Task<void> Reveal(int today);
    platform::Tween ScrollTo(int day, platform::Seconds length = {});

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> CurrentDayLabel, Subtitle, EarnedAndUnlockedLabel;
    platform::Ref<platform::ScrollView> List;
    platform::Ref<platform::Node> days;
    /// The template from which the cards in the list are copied.
    platform::Ref<DailyLoginCalendarSegment> CalendarSegment;
    std::vector<platform::Ref<DailyLoginCalendarSegment>> segments;
    std::vector<game::Grant> claimedGifts;
    bool isBusy = false;
};

/// The card on the home screen that opens the login calendar.
class DailyLoginCalendarCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override { Render(); }
    void OnFrame() override;
    void Render();
    void OnClicked();

    platform::Ref<platform::Text> dayLabel;
    platform::Ref<StateSwitch> stateSwitch;
    platform::Seconds lastTick{0};
};

} // namespace client
