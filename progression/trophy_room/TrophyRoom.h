#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/Tooltip.h"

namespace client {

struct Features;
void RegisterTrophyRoom(Features& features);

/// Returns the number of trophies that the player has not seen yet.
int CountNewTrophies();
void ShowMyTrophyRoom();

/// The trophy for an achievement, with the progress of the player who owns it.
struct Trophy {
    int Etid = 0;
    int Tier = 0; // number of claimed tiers
    bool IsNew = false;
};
struct TrophyShelf {
    std::vector<Trophy> Trophies;
    int DailyGoals = 0; // number of daily goals that the player has completed
};
/// Returns the trophies of a player. A bot's trophies are random, but stay the same for each bot.
TrophyShelf TrophiesOf(const PlayerProfile& profile);

/// Shows a player's trophies, either on a page of its own or in a dialog.
class TrophyRoom : public platform::Component {
public:
    /// Shows the trophies of this profile. If it is the player's own profile, marks the new trophies as seen. `source`
    /// is for analytics.
    void Setup(const PlayerProfile& profile, const std::string& source);
    static void Describe(platform::Description& d);

private:
    platform::Ref<ScrollingGridView> scrollingGridView;
    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> dailyGoalsLabel;
};

class TrophyCell : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    /// Shows what the player must do for the achievement, or that it is complete. Works only for the player's own
    /// trophies.
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // states: "empty", "active"
    platform::Ref<platform::Text> nameLabel;
    platform::Ref<platform::Node> iconImage, newFlagObject;
    std::vector<platform::Ref<CarouselDot>> tierDots;
    std::vector<platform::Ref<platform::Node>> tierBanners;
    platform::Ref<Tooltip> tooltip;
};

class AchievementsTrophyRoomView : public ScreenView {
public:
    static void Describe(platform::Description& d);

private:
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    platform::Ref<TrophyRoom> view;
};

class AchievementsTrophyRoomDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(PlayerProfile profile);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<TrophyRoom> view;
    platform::Ref<platform::Text> titleText;
};

} // namespace client
