#include "tutorial/UXScriptManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "lobby/home/LobbyScene.h"
#include "match/lobby/CreateMatchView.h"
#include "match/QuibbletsGameboard.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "state/ViewRequirements.h"
#include "tutorial/ScriptActions.h"
#include "tutorial/TutorialCommands.h"
#include "ui/UIManager.h"

namespace client {

using game::UxScriptComponent;
using game::UxScriptContext;

namespace {

const platform::Log managerLog("client.UXScriptManager");

const UxScriptComponent* ScriptOf(int etid) { return game::FindComponent<UxScriptComponent>(*GameState::Player, etid); }

/// Whether a lesson may start in this situation. `entry` is one of the lesson's conditions. Its context must match; a
/// modifier that is not set matches any value.
bool Fits(const game::UxScriptComponentContext& entry, const UXScriptManager::Moment& moment) {
    const auto fits = [](int expected, int actual) { return expected <= 0 || expected == actual; };
    return entry.context() == moment.context && fits(entry.context_modifier_int(), moment.contextParamInt) &&
           (entry.context_modifier().empty() || entry.context_modifier() == moment.contextParamStr) &&
           fits(entry.context_modifier_int_2(), moment.contextParamInt2);
}

/// Returns the board if a match is open on it; otherwise null.
QuibbletsGameboard* OpenBoard() {
    const auto board = ShownBoard();
    return board && board->Model().Phase() != MatchPhase::Idle ? board.get() : nullptr;
}

LobbyScene* ShownLobby() { return dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene()); }

void RestoreScreen() {
    for (const auto restore : ScriptActions::All().restore) restore();
}

} // namespace

void UXScriptManager::Init() {
    const auto& player = *GameState::Player;
    const auto& activeSeries = game::Tuning(player).active_ux_script_series();
    int count = 0;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true)) {
        const auto* script = game::FindComponent<UxScriptComponent>(record);
        if (!script || std::ranges::find(activeSeries, script->series_id()) == activeSeries.end()) continue;
        ++count;
        for (const auto& entry : script->contexts())
            scriptsByContext[entry.context()].push_back(record->entity_template_id());
    }
    managerLog.Info("Initialized ux script manager - {} scripts loaded", count);
}

std::optional<UXScriptManager::Moment> UXScriptManager::FindMoment() const {
    if (const auto* board = OpenBoard()) {
        const auto& model = board->Model();
        const auto& history = model.State().history();
        const int turn = 1 + int(std::ranges::count(history, model.MyPlayerId(), &game::QuibbletTurn::player_id));
        const auto moment = [&](UxScriptContext context) { return Moment{context, turn, model.State().level_id()}; };
        if (model.Phase() == MatchPhase::Playing) return moment(UxScriptContext::TurnStartedContext);
        if (model.Phase() == MatchPhase::StartingTurn && !history.empty())
            return moment(UxScriptContext::TurnStartContext);
        if (model.Phase() == MatchPhase::OpponentTurn && !model.Match().IsPractice)
            return moment(UxScriptContext::AwaitingMatchContext);
        return std::nullopt;
    }
    const auto* scene = ShownLobby();
    const auto* screen = scene && scene->InputEnabled() ? scene->GetActiveScreenView() : nullptr;
    if (screen && screen->Id() == CreateMatchView::ScreenId) return Moment{UxScriptContext::CreateMatchContext};
    return std::nullopt;
}

bool UXScriptManager::UpdateLessonLocation() {
    const auto* scene = ShownLobby();
    if (!scene) return true;
    if (lessonLocation.isHome) {
        // If the lesson has led from the home screen into a match, it ends when the board closes. Prompts on the home
        // screen wait for that.
        const auto* board = OpenBoard();
        if (board) lessonLocation.match = board->Model().Match().UniqueId;
        if (!lessonLocation.match.empty()) return !board;
        lessonLocation.hasLeftHome |= !scene->IsAtHome() && scene->InputEnabled();
        return lessonLocation.hasLeftHome && scene->IsAtHome();
    }
    if (!lessonLocation.screen || !lessonLocation.screen->IsActive()) return true;
    if (lessonLocation.match.empty()) return false;
    const auto* board = OpenBoard();
    if (!board) return !driver->IsOpeningMatch();
    if (driver->IsOpeningMatch()) lessonLocation.match = board->Model().Match().UniqueId;
    return board->Model().Match().UniqueId != lessonLocation.match || board->Model().Phase() == MatchPhase::Over;
}

void UXScriptManager::Update() {
    if (!ServiceLocator::UI) return;
    if (const auto activeDriver = driver) {
        activeDriver->Update();
        if (driver && UpdateLessonLocation()) activeDriver->Interrupt();
    }
    auto moment = FindMoment();
    if (moment == lastMoment) return;
    lastMoment = std::move(moment);
    if (lastMoment) LookForAndStartScripts(*lastMoment);
}

bool UXScriptManager::CanStartUxScript(int scriptEtid, const Moment& moment) const {
    const auto& player = *GameState::Player;
    if (game::IsUXScriptComplete(player, scriptEtid)) return false;
    const auto& script = *ScriptOf(scriptEtid);
    const auto fits = [&](const auto& entry) { return Fits(entry, moment); };
    if (script.contexts_size() && std::ranges::none_of(script.contexts(), fits)) return false;
    const auto now = GameTime::Now();
    return game::CheckVisibleAndUnlocked(&script.requirements(), player, now).Successful &&
           game::CheckVisibleAndUnlocked(&script.view_requirements(), ViewRequirementsManager(player), now).Successful;
}

int UXScriptManager::FindStartableScript(const Moment& moment) const {
    const auto scripts = scriptsByContext.find(moment.context);
    if (driver || areLessonsOff || scripts == scriptsByContext.end()) return 0;
    const auto startableScript =
        std::ranges::find_if(scripts->second, [&](int etid) { return CanStartUxScript(etid, moment); });
    return startableScript == scripts->second.end() ? 0 : *startableScript;
}

bool UXScriptManager::LookForAndStartScripts(const Moment& moment) {
    const int script = FindStartableScript(moment);
    if (script) BeginUXScript(script);
    return script != 0;
}

platform::Task<bool> UXScriptManager::RunTutorial(Moment moment) {
    if (driver) co_return false; // another lesson is running, and `lessonEnded` belongs to it
    lessonEnded = {};
    const auto end = lessonEnded;
    if (!LookForAndStartScripts(moment)) co_return false;
    co_await end;
    co_return true;
}

void UXScriptManager::BeginUXScript(int scriptEtid) {
    if (driver) {
        managerLog.Error("Cannot start lesson {}: another lesson is running", scriptEtid);
        return;
    }
    auto* scene = ShownLobby();
    const auto* board = OpenBoard();
    lessonLocation = {.screen = scene ? scene->GetActiveScreenView() : nullptr,
                      .match = board ? board->Model().Match().UniqueId : "",
                      .isHome = scene && scene->IsAtHome()};
    Stats::Count(StatsAction::ftue_start,
                 {{StatsProp::entity_template_name, GameState::Player->Templates().GetEntityTemplateName(scriptEtid)}});
    OnBeforeUXScriptBegin(scriptEtid);
    driver = std::make_shared<UXScriptDriver>(scriptEtid, [this](UXScriptDriver::End end) { OnScriptEnded(end); });
    const auto keepAlive = driver; // the lesson may end during Begin, which resets `driver`
    keepAlive->Begin();
}

void UXScriptManager::OnScriptEnded(UXScriptDriver::End end) {
    const auto endedDriver = std::exchange(driver, nullptr);
    const int script = endedDriver->ScriptEtid();
    if (end == UXScriptDriver::End::Complete) {
        WrapErrors(Enqueue(game::CreateCompleteFTUEScriptCommand({script})));
        Stats::Count(StatsAction::ftue_complete,
                     {{StatsProp::entity_template_name, GameState::Player->Templates().GetEntityTemplateName(script)}});
    } else {
        RestoreScreen();
    }
    OnBeforeUXScriptEnded(script);
    OnAfterUXScriptEnded(script);
    lessonEnded.Resolve();
}

void UXScriptManager::LeaveLesson() {
    if (const auto activeDriver = driver) activeDriver->Interrupt();
}

void UXScriptManager::ForceCompleteCurrentScript() {
    if (const auto activeDriver = driver) {
        activeDriver->ForceComplete();
        RestoreScreen();
    }
}

std::vector<int>
UXScriptManager::FindIncompleteScripts(const std::function<bool(const UxScriptComponent&)>& matches) const {
    std::vector<int> scripts;
    const auto& player = *GameState::Player;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true)) {
        const auto* script = game::FindComponent<UxScriptComponent>(record);
        if (script && matches(*script) && !game::IsUXScriptComplete(player, record->entity_template_id()))
            scripts.push_back(record->entity_template_id());
    }
    return scripts;
}

platform::Task<void> UXScriptManager::CompleteAllScripts() {
    co_await Enqueue(game::CreateCompleteFTUEScriptCommand(FindIncompleteScripts([](const auto&) { return true; })));
}

platform::Task<void> UXScriptManager::CompleteAllScriptsInSeries(std::vector<std::string> seriesIds) {
    co_await Enqueue(game::CreateCompleteFTUEScriptCommand(
        FindIncompleteScripts([&](const auto& script) { return Contains(seriesIds, script.series_id()); })));
}

platform::Task<bool> UXScriptManager::SkipTutorial(bool preservePracticeMatches) {
    ForceCompleteCurrentScript();
    co_await CompleteAllScripts();
    co_await Enqueue(game::CreateSkipTutorialCommand(preservePracticeMatches));
    ServiceLocator::SimulationManager->SetPersistenceEnabled(true);
    co_return true;
}

} // namespace client
