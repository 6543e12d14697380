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

/// One day of the calendar: its gift, and the features that it unlocks.
class DailyLoginCalendarSegment : public platform::Component {
public:
    enum class Day { Past, TodayLocked, TodayUnlocked, Future };
    static void Describe(platform::Description& d);
    void Show(int day, Day state);
    /// Draws the line from the day before; cards differ in height.
    void ConnectTo(const DailyLoginCalendarSegment& before);
    /// Animates the line to this day.
    platform::Tween FillConnector();
    /// Hides today's gift until Reveal uncovers it.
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
    std::vector<platform::Ref<platform::Image>> featureBanners; // each in its feature's colour
    std::vector<platform::Ref<platform::Text>> featureNames, featureDescriptions;
};

/// The login calendar with all its days; today's gift can be claimed.
class DailyLoginCalendarDialog2 : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    /// Closes the dialog, but only once today's gift is claimed.
    void OnEscapePressed() override;

private:
    void Show() override;
    /// Creates the cards, one per frame. Begins again if midnight passes while the dialog is open.
    void OnFrame() override;
    void OnClaimClicked() { WrapErrors(Claim()); }
    void OnContinueClicked();
    platform::Task<void> Claim();
    /// Shows the calendar, and reveals today's gift if it is not claimed yet.
    void ShowCurrentDay();
    /// Updates all days.
    void Render();
    void RenderClaimed(const std::string& earned);
    /// Uncovers today's gift and scrolls from the first day to today. Stops if the player claims the gift meanwhile.
    platform::Task<void> Reveal(int today);
    platform::Tween ScrollTo(int day, platform::Seconds length = {});

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> CurrentDayLabel, Subtitle, EarnedAndUnlockedLabel;
    platform::Ref<platform::ScrollView> List;
    platform::Ref<platform::Node> days;
    platform::Ref<DailyLoginCalendarSegment> CalendarSegment; // template of the other days
    std::vector<platform::Ref<DailyLoginCalendarSegment>> segments;
    std::vector<game::Grant> claimedGifts;
    bool isBusy = false;
};

/// The calendar's card at home.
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
