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

/// Trophies of the player that he has not seen on their shelf yet.
int CountNewTrophies();
void ShowMyTrophyRoom();

/// A trophy for each achievement, with how far its owner has come.
struct Trophy {
    int Etid = 0;
    int Tier = 0; // so many are reached
    bool IsNew = false;
};
struct TrophyShelf {
    std::vector<Trophy> Trophies;
    int DailyGoals = 0; // that he has reached in all
};
/// The player's own, or another's by what his game tells. A computer's is made up, always the same.
TrophyShelf TrophiesOf(const PlayerProfile& profile);

/// The shelf, on a page of its own or in a dialog.
class TrophyRoom : public platform::Component {
public:
    /// The source says what led there, for analytics. Who looks at his own has seen what is new.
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
    /// What there is to do; only on the player's own shelf.
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // empty, active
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
