#include "app/GameConstants.h"
#include "app/GameState.h"
#include "devtools/AdminCommand.h"
#include "devtools/CarouselTestDialog.h"
#include "devtools/DeveloperDialog.h"
#include "devtools/ReminderDevTools.h"
#include "devtools/StatsDevTools.h"
#include "platform/input/Input.h"
#include "ui/DeveloperHook.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {
namespace {

constexpr std::ptrdiff_t touchesToOpen = 5;

void Open() {
    // The tools are available only while a player is loaded.
    if (!GameConstants::IsReleaseBuild && ServiceLocator::UI && GameState::Player &&
        !ServiceLocator::UI->IsDialogOpen<DeveloperDialog>())
        DeveloperDialog::Display();
}

void OpenForFiveFingers() {
    if (platform::Input::Get().Touches().size() == touchesToOpen) Open();
}

const bool isRegistered = [] {
    DeveloperHook::Open = &Open;
    DeveloperHook::Register = [](Features& features) {
        game::AddAdminCommand(*features.commands);
        features.Layout<DeveloperDialog>("Developer/DeveloperDialog");
        features.Layout<DeveloperRowView>("Developer/Row");
        features.Layout<DeveloperButtonView>("Developer/Button");
        features.Layout<CarouselTestDialog>("Developer/CarouselTestDialog");
        features.Widget<TestCarouselItem>();
        LocalNotifManager::Get().Add({.StatsId = "test", .Schedule = &ScheduleTestNotifications});
        features.At(LifecycleEvent::EveryFrame, &OpenForFiveFingers);
        features.At(LifecycleEvent::EveryFrame, [] {
            if (!GameConstants::IsReleaseBuild && ServiceLocator::Analytics) ListenToAnalytics();
        });
        HomeEntries::Get().AddButton(
            SettingsRow::Developer,
            {.icon = "Art/Icons/Gear", .textKey = "settings_developer", .open = &Open, .isVisible = [] {
                 return !GameConstants::IsReleaseBuild;
             }});
    };
    return true;
}();

} // namespace
} // namespace client
