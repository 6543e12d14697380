#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "match/rules/BoardThemes.h"
#include "modes/themed_daily/ThemedDailyPuzzleLobbyItem.h"
#include "modes/themed_daily/ThemedDailyPuzzleManager.h"
#include "modes/themed_daily/ThemedDailyRules.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/Features.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void ThemedDailyPuzzleLobbyItem::Describe(platform::Description& d) {
    d.Bind<&ThemedDailyPuzzleLobbyItem::ThemeIcons, &ThemedDailyPuzzleLobbyItem::BackgroundImages,
           &ThemedDailyPuzzleLobbyItem::ThemeNameLabels, &ThemedDailyPuzzleLobbyItem::stateSwitch,
           &ThemedDailyPuzzleLobbyItem::OnPlayClicked>();
}

void ThemedDailyPuzzleLobbyItem::UpdateUI() {
    if (!GameState::Player) return;
    ObserveRun(*this, &CurrentDay, [this] { UpdateUI(); });
    const auto& manager = ServiceLocator::ThemedDailyPuzzleManager;
    const auto theme = manager ? manager->GetNextThemeMatchInfo() : std::nullopt;
    if (!theme) return;
    SafeSetIcon(ThemeIcons, theme->ThemeIcon);
    SafeSetColor(BackgroundImages, theme->ThemeColor);
    SafeSetText(ThemeNameLabels, Loc::alize(theme->ThemeName));
    stateSwitch->SetState(manager->HasUnfinishedMatch() ? "left" : "new");
}

void ThemedDailyPuzzleLobbyItem::OnPlayClicked() { WrapErrors(ServiceLocator::ThemedDailyPuzzleManager->Play()); }

void RegisterThemedDaily(Features& features) {
    constexpr const char* rowLayout = "UI/ThemedDaily/ThemedDailyPuzzleLobbyItem";
    const auto hasUnfinishedMatch = [] {
        const auto& manager = ServiceLocator::ThemedDailyPuzzleManager;
        return manager && manager->HasUnfinishedMatch();
    };
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<ThemedDailyPuzzleLobbyItem>(MatchListRow::UnfinishedMatch, rowLayout, hasUnfinishedMatch);
    home.AddEntry<ThemedDailyPuzzleLobbyItem>(MatchListRow::ThemedMatch, rowLayout, [hasUnfinishedMatch] {
        const auto& manager = ServiceLocator::ThemedDailyPuzzleManager;
        return manager && GetExperimentVariant(ExperimentNames::QuickHit19) > 0 && manager->IsNewMatchAvailable() &&
               !hasUnfinishedMatch();
    });
    home.AddDestination(game::KnownETs::FeatureThemedDailyPuzzle,
                        [](const std::string&) { WrapErrors(ServiceLocator::ThemedDailyPuzzleManager->Play()); });

    FindBoardTheme = [](const std::string& name) -> std::optional<BoardTheme> {
        const auto& manager = ServiceLocator::ThemedDailyPuzzleManager;
        const auto theme = manager && !name.empty() ? manager->GetThemeInfo(name) : std::nullopt;
        if (!theme) return std::nullopt;
        return BoardTheme{theme->ThemeColorTile, theme->ThemeColor, theme->ThemeIcon.path(),
                          Loc::alize(theme->ThemeName)};
    };
    game::AddThemedDailyCommands(*features.commands);
    features.Manager(ServiceLocator::ThemedDailyPuzzleManager);
    LocalNotifManager::Get().Add({"theme_puzzle", "new",
                                  [](const ScheduleReminder& schedule) {
                                      if (const auto& manager = ServiceLocator::ThemedDailyPuzzleManager)
                                          manager->ScheduleNotifications(schedule);
                                  },
                                  game::KnownETs::FeatureThemedDailyPuzzle});
}

} // namespace client
