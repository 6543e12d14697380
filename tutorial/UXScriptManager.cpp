#include "tutorial/UXScriptManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "match/QuibbletsGameboard.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "tutorial/ScriptActions.h"
#include "tutorial/TutorialCommands.h"

namespace client {

using game::UxScriptComponent;
using game::UxScriptContext;

namespace {

const platform::Log managerLog("client.UXScriptManager");

const UxScriptComponent* ScriptOf(int etid) { return game::FindComponent<UxScriptComponent>(*GameState::Player, etid); }

/// Screens say no more than the moment, so entries that ask for more never fit.
bool FitsAnyMoment(const game::UxScriptComponentContext& entry) {
    return entry.context_modifier().empty() && entry.context_modifier_int() <= 0 && entry.context_modifier_int_2() <= 0;
}

void PutAllBack() {
    for (const auto restore : ScriptActions::All().restore) restore();
}

} // namespace

void UXScriptManager::Init() {
    const auto& player = *GameState::Player;
    const auto& active = game::Tuning(player).active_ux_script_series();
    int count = 0;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true)) {
        const auto* script = game::FindComponent<UxScriptComponent>(record);
        if (!script || std::ranges::find(active, script->series_id()) == active.end()) continue;
        ++count;
        for (const auto& entry : script->contexts())
            scriptsByContext[entry.context()].push_back(record->entity_template_id());
    }
    managerLog.Info("Initialized ux script manager - {} scripts loaded", count);
}

/// The board tells nobody that a turn has begun, and everybody may look.
void UXScriptManager::Update() {
    if (driver) driver->Update();
    const auto board = GameState::Gameboard.lock();
    if (!board || !board->node->IsActiveInTree() || board->Played().Phase() == MatchPhase::Opened) {
        watchedTurn.clear();
        if (const auto running = driver; running && isOnBoard) running->Leave();
        return;
    }
    const auto& played = board->Played();
    if (played.Phase() != MatchPhase::Playing) return;
    const auto turn = fmt::format("{}/{}", played.Match().UniqueId, played.State().history_size());
    if (turn == watchedTurn) return;
    watchedTurn = turn;
    LookForAndStartScripts(UxScriptContext::TurnStartedContext);
}

bool UXScriptManager::CanStartUxScript(int scriptEtid) const {
    const auto& player = *GameState::Player;
    if (game::IsUXScriptComplete(player, scriptEtid)) return false;
    const auto& script = *ScriptOf(scriptEtid);
    if (script.contexts_size() && std::ranges::none_of(script.contexts(), &FitsAnyMoment)) return false;
    const auto holds = [&](const game::RequirementSet& set) {
        return bool(game::CheckVisibleAndUnlocked(&set, player, GameTime::Now()));
    };
    return holds(script.requirements()) && holds(script.view_requirements());
}

int UXScriptManager::Peek(UxScriptContext context) const {
    const auto scripts = scriptsByContext.find(context);
    if (driver || areLessonsOff || scripts == scriptsByContext.end()) return 0;
    const auto first = std::ranges::find_if(scripts->second, [this](int etid) { return CanStartUxScript(etid); });
    return first == scripts->second.end() ? 0 : *first;
}

bool UXScriptManager::LookForAndStartScripts(UxScriptContext context) {
    const int script = Peek(context);
    if (!script) return false;
    isOnBoard = context == UxScriptContext::TurnStartedContext;
    BeginUXScript(script);
    return true;
}

void UXScriptManager::BeginUXScript(int scriptEtid) {
    if (driver) {
        managerLog.Error("There is a lesson already, so {} does not begin", scriptEtid);
        return;
    }
    Stats::Count(StatsAction::ftue_start,
                 {{StatsProp::entity_template_name, GameState::Player->Templates().GetEntityTemplateName(scriptEtid)}});
    OnBeforeUXScriptBegin(scriptEtid);
    driver = std::make_shared<UXScriptDriver>(scriptEtid, [this](UXScriptDriver::End how) { OnScriptEnded(how); });
    const auto playing = driver; // it may end at once
    playing->Begin();
}

void UXScriptManager::OnScriptEnded(UXScriptDriver::End how) {
    const auto ended = std::exchange(driver, nullptr);
    const int script = ended->ScriptEtid();
    if (how == UXScriptDriver::End::Complete)
        WrapErrors(Enqueue(game::CreateCompleteFTUEScriptCommand({script})));
    else
        PutAllBack();
    OnBeforeUXScriptEnded(script);
    Stats::Count(StatsAction::ftue_complete,
                 {{StatsProp::entity_template_name, GameState::Player->Templates().GetEntityTemplateName(script)}});
    OnAfterUXScriptEnded(script);
}

void UXScriptManager::ForceCompleteCurrentScript() {
    if (const auto running = driver) {
        running->ForceComplete();
        PutAllBack();
    }
}

std::vector<int> UXScriptManager::Unfinished(const std::function<bool(const UxScriptComponent&)>& isWanted) const {
    std::vector<int> scripts;
    const auto& player = *GameState::Player;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true)) {
        const auto* script = game::FindComponent<UxScriptComponent>(record);
        if (script && isWanted(*script) && !game::IsUXScriptComplete(player, record->entity_template_id()))
            scripts.push_back(record->entity_template_id());
    }
    return scripts;
}

platform::Task<void> UXScriptManager::CompleteAllScripts() {
    co_await Enqueue(game::CreateCompleteFTUEScriptCommand(Unfinished([](const auto&) { return true; })));
}

platform::Task<void> UXScriptManager::CompleteAllScriptsInSeries(std::vector<std::string> seriesIds) {
    co_await Enqueue(game::CreateCompleteFTUEScriptCommand(
        Unfinished([&](const auto& script) { return Contains(seriesIds, script.series_id()); })));
}

platform::Task<bool> UXScriptManager::SkipTutorial(bool preservePracticeMatches) {
    ForceCompleteCurrentScript();
    co_await CompleteAllScripts();
    co_await Enqueue(game::CreateSkipTutorialCommand(preservePracticeMatches));
    ServiceLocator::SimulationManager->SetPersistenceEnabled(true);
    co_return true;
}

} // namespace client
