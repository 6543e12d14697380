#include "modes/wacky/WackyModeGame.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "match/lobby/NewMatches.h"
#include "match/rules/WackyMode.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeCards.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

constexpr const char* rulesLayout = "UI/WackyMode/WackyModeTutorialDialog";
constexpr const char* rankingLayout = "UI/WackyMode/WackyModeLeaderboardDialog";

bool IsActive() { return GameState::Player && WackyMode::GetActiveMatchConfig(); }

} // namespace

DetachedTask<void> BeginWackyMatch(std::string source, bool againstComputer) {
    static bool isBeginning = false;
    const ReentrancyGuard guard(isBeginning);
    const auto* mode = WackyMode::GetActiveMatchConfig();
    if (!guard || !mode) co_return;
    // Explains the special rules before the player's first match of each format.
    if (const auto rulesSeenFlag = "wacky_rules_" + mode->match_format();
        !game::CheckFlag(*GameState::Player, rulesSeenFlag)) {
        co_await Enqueue(game::CreateSetFlagCommand(rulesSeenFlag, 1));
        co_await WackyModeDialog::DisplayRules(mode->match_format());
        mode = WackyMode::GetActiveMatchConfig(); // null if the mode ended while the dialog was open
    }
    BaseScene* scene = ServiceLocator::UI->ActiveScene();
    if (!scene || !mode) co_return;
    co_await BeginAndOpen(*scene, {.Source = std::move(source),
                                   .Options = {.difficulty = mode->match_difficulty(),
                                               .format = mode->match_format(),
                                               .forceBotMatch = againstComputer}});
}

// --- At home

void WackyModeLobbyItem::Describe(platform::Description& d) {
    d.Bind<&WackyModeLobbyItem::stateSwitch, &WackyModeLobbyItem::timeLeft, &WackyModeLobbyItem::OnClicked>();
}

void WackyModeLobbyItem::OnEnabled() {
    const auto* mode = GameState::Player ? WackyMode::GetActiveMatchConfig() : nullptr;
    if (!mode) return;
    ObserveRun(*this, &WackyMode::CurrentRun, [this] { OnEnabled(); });
    stateSwitch->SetState(mode->match_format());
    timeLeft->Show({.End = WackyMode::GetActiveEventInstance()->EndsOn,
                    .TextKey = "duel_journey_time_left",
                    .Format = &TimeLeftLabel::TwoParts});
}

void WackyModeLobbyItem::OnClicked() { WrapErrors(BeginWackyMatch("wacky_mode")); }

// --- Dialogs

void WackyModeDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WackyModeDialog::stateSwitch>();
    d.Optional<&WackyModeDialog::leaderboardWidget, &WackyModeDialog::timeLeft, &WackyModeDialog::titleText,
               &WackyModeDialog::over>();
}

Task<bool> WackyModeDialog::DisplayRules(std::string format) {
    return ShowForAnswer<bool>(rulesLayout, std::move(format));
}
Task<bool> WackyModeDialog::DisplayLeaderboard(std::string format) {
    return ShowForAnswer<bool>(rankingLayout, std::move(format));
}

void WackyModeDialog::Show() {
    answer = true;
    Feature::MarkOpened(game::KnownETs::FeatureWackyMode);
    const auto& format = GetSubject<std::string>();
    stateSwitch->SetState(format);
    if (!leaderboardWidget) return;
    ObserveRun(*this, &WackyMode::CurrentRun, [this] { Show(); });
    const auto* mode = WackyMode::GetActiveMatchConfig();
    const bool isRunning = mode && mode->match_format() == format;
    const auto event = isRunning ? WackyMode::GetActiveEventInstance() : std::nullopt;
    leaderboardWidget->node->SetActive(event.has_value());
    if (event) leaderboardWidget->Setup(event);
    timeLeft->node->SetActive(event.has_value());
    over->SetActive(!event);
    // `stateSwitch` shows the name of the mode. After the mode has ended, the title contains the name, so the switch is
    // hidden.
    stateSwitch->node->SetActive(event.has_value());
    const auto* config = WackyMode::GetMatchConfigByFormat(format);
    titleText->SetText(event || !config ? Loc::alize("wacky_leaderboard_header")
                                        : Loc::alize("wacky_event_over", {{"event_name", Loc::alize(config->name())}}));
    if (event)
        timeLeft->Show({.End = event->EndsOn, .TextKey = "duel_journey_time_left", .Format = &TimeLeftLabel::TwoParts});
}

void RegisterWackyMode(Features& features) {
    game::FeatureHooks::IsWackyModeActive = &IsActive;
    WackyMode::ShowLeaderboard = [](std::string format) -> Task<void> {
        co_await WackyModeDialog::DisplayLeaderboard(std::move(format));
    };
    WackyMode::ShowRules = [](std::string format) -> Task<void> {
        co_await WackyModeDialog::DisplayRules(std::move(format));
    };
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<WackyModeLobbyItem>(HomeCard::WackyMode, "UI/WackyMode/WackyModeCarouselItem", &IsActive);
    HomeCards::Get().SetRank(HomeCard::WackyMode, [] { return HomeCards::DailyGame; });
    home.AddEntry<WackyModeLobbyItem>(MatchListRow::WackyMode, "UI/WackyMode/WackyModeLobbyItem", &IsActive);
    home.AddDestination(game::KnownETs::FeatureWackyMode, [](const std::string& source) {
        // If the player comes from the announcement of this mode, begins a match against a bot, so that the player need
        // not wait for the opponent's first turn.
        WrapErrors(BeginWackyMatch(source, source == "feature_popup"));
    });
    features.Layout<WackyModeDialog>(rankingLayout);
    features.Layout<WackyModeDialog>(rulesLayout);
}

} // namespace client
