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

/// One day of the calendar: its gift, and the games that open with it.
class DailyLoginCalendarSegment : public platform::Component {
public:
    enum class Day { Past, TodayLocked, TodayUnlocked, Future };
    static void Describe(platform::Description& d);
    void Show(int day, Day state);
    /// Cards are as high as their games need.
    void ConnectTo(const DailyLoginCalendarSegment& before);
    /// The way to this day, which he has come.
    platform::Tween FillConnector();
    /// Today's gift lies hidden until the calendar has come to it.
    void Cover();
    platform::Tween Uncover();

private:
    platform::Ref<StateSwitch> BackgroundState, Check;
    platform::Ref<platform::Text> DayLabel;
    platform::Ref<ShopBundleSingleItem> Reward;
    platform::Ref<platform::Node> featureContainer, Connector, ConnectorFill;
    platform::Ref<platform::OpacityGroup> Plaque;
    platform::Ref<platform::Text> PlaqueLabel;
    std::vector<platform::Ref<platform::Node>> featureDetails, featureIcons;
    std::vector<platform::Ref<platform::Image>> featureBanners; // in the colour of each
    std::vector<platform::Ref<platform::Text>> featureNames, featureDescriptions;
};

/// All days, with today's to be taken.
class DailyLoginCalendarDialog2 : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    /// Leads on once he has his gift.
    void OnEscapePressed() override;

private:
    void Show() override;
    /// Midnight may pass while it is open.
    void OnFrame() override;
    void OnClaimClicked() { WrapErrors(Claim()); }
    void OnContinueClicked();
    platform::Task<void> Claim();
    /// With today's gift, if it waits.
    void Begin();
    /// The days as they are now.
    void Render();
    void RenderClaimed(const std::string& earned);
    /// Brings him from yesterday to today, unless he is quicker.
    platform::Task<void> Reveal(int today);
    platform::Tween ScrollTo(int day, platform::Seconds length = {});

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> CurrentDayLabel, Subtitle, EarnedAndUnlockedLabel;
    platform::Ref<platform::ScrollView> List;
    platform::Ref<platform::Node> days;
    platform::Ref<DailyLoginCalendarSegment> CalendarSegment; // what the others are copied from
    std::vector<platform::Ref<DailyLoginCalendarSegment>> segments;
    std::vector<game::Grant> given;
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
