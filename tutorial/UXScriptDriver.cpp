#include "tutorial/UXScriptDriver.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "tutorial/ScriptActions.h"
#include "ui/UIManager.h"

namespace client {

using game::UXScriptAction;

namespace {

const platform::Log driverLog("client.UXScriptDriver");

constexpr platform::Seconds underlayFade(.25f), highlightTimeout(5);

template <class Step> bool IsSkipped(const Step& step) {
    return step.has_requirements() && game::CheckSkip(&step.requirements(), *GameState::Player, GameTime::Now());
}

std::string KindOf(const UXScriptAction& action) {
    const auto* oneof = action.GetDescriptor()->FindOneofByName("Action");
    const auto* field = action.GetReflection()->GetOneofFieldDescriptor(action, oneof);
    return field ? std::string(field->name()) : "nothing";
}

} // namespace

UXScriptDriver::UXScriptDriver(int scriptEtid, std::function<void(End)> onEnd)
    : scriptEtid(scriptEtid), onEnd(std::move(onEnd)) {
    driverLog.Debug("Starting FTUE script {}", Name());
    if (Script().suspend_persistence()) ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
}

const game::UxScriptComponent& UXScriptDriver::Script() const {
    return *game::FindComponent<game::UxScriptComponent>(*GameState::Player, scriptEtid);
}
std::string UXScriptDriver::Name() const { return GameState::Player->Templates().GetEntityTemplateName(scriptEtid); }

void UXScriptDriver::StepState() {
    const auto& states = Script().states();
    while (stateIndex < states.size() && IsSkipped(states[stateIndex])) ++stateIndex;
    if (stateIndex == states.size()) return Finish(End::Complete);
    actionIndex = 0;
    StepAction();
}

void UXScriptDriver::StepAction() {
    const auto& actions = Script().states(stateIndex).actions();
    const auto shouldSkip = [](const UXScriptAction& step) {
        if (IsSkipped(step)) return true;
        if (ScriptActions::All().Find(step.Action_case())) return false;
        driverLog.Warn("Skipping the step {}, which has no handler", KindOf(step));
        return true;
    };
    while (actionIndex < actions.size() && shouldSkip(actions[actionIndex])) ++actionIndex;
    if (actionIndex == actions.size()) {
        ++stateIndex;
        return StepState();
    }
    WrapErrors(StartAction(actions[actionIndex]));
}

platform::Task<void> UXScriptDriver::StartAction(UXScriptAction action) {
    const int thisStep = ++stepCount;
    const auto isOver = [&] { return hasEnded || thisStep != stepCount; };
    if (action.delay_ms() > 0) co_await platform::Wait(std::chrono::milliseconds(action.delay_ms()));
    if (isOver()) co_return;
    current = action;
    ShowUnderlay(action.show_underlay(), 1 - action.underlay_transparency());

    const auto& handler = *ScriptActions::All().Find(action.Action_case());
    // Listen for the view event before the step starts, because the step may raise the event immediately.
    const bool hasViewEvent = action.has_view_event();
    if (hasViewEvent)
        criterion->BeginWatch(action.view_event(), [this, thisStep] {
            if (!hasEnded && thisStep == stepCount) Advance();
        });
    std::string failure;
    try {
        auto work = handler.begin(action);
        if (!isOver()) highlights.HighlightRelevantItems(action);
        if (handler.waitsForTask)
            co_await std::move(work);
        else
            WrapErrors(AbortOnFailure(std::move(work), thisStep));
    } catch (const std::exception& error) {
        failure = error.what();
    }
    if (isOver()) co_return;
    if (!failure.empty()) co_return Abort(failure);
    if (!hasViewEvent) Advance();
}

platform::Task<void> UXScriptDriver::AbortOnFailure(platform::Task<void> work, int workStep) {
    std::string failure;
    try {
        co_await std::move(work);
    } catch (const std::exception& error) {
        failure = error.what();
    }
    if (failure.empty()) co_return;
    if (workStep == stepCount)
        Abort(failure);
    else
        driverLog.Error("{}: {}", Name(), failure);
}

void UXScriptDriver::EndStep() {
    criterion->EndWatch();
    if (!current) return;
    const UXScriptAction endedAction = *std::exchange(current, {});
    if (const auto& end = ScriptActions::All().Find(endedAction.Action_case())->end) end();
    highlights.ClearHighlightedElements();
    if (endedAction.stats_tag().empty()) return;
    Stats::Count(StatsAction::ftue_action,
                 {{StatsProp::entity_template_name, Name()}, {StatsProp::action, endedAction.stats_tag()}});
    Trace::Log(Name() + " - " + endedAction.stats_tag());
}

void UXScriptDriver::Advance() {
    EndStep();
    ++actionIndex;
    StepAction();
}

void UXScriptDriver::Update() {
    if (hasEnded) return;
    highlights.RetryPending();
    // End the lesson after a timeout if the highlighted element does not appear, because the dimmed screen blocks all
    // touches.
    const bool isBlocked = current && current->show_underlay() && highlights.IsWaiting();
    blockedTime = isBlocked ? blockedTime + platform::MainLoop::Get().FrameDelta() : platform::Seconds(0);
    if (blockedTime > highlightTimeout) Abort("no highlighted element is on screen");
}

std::string UXScriptDriver::Describe() const {
    return fmt::format("{} - {}:{} - {}", Name(), stateIndex, actionIndex, current ? KindOf(*current) : "");
}

void UXScriptDriver::Abort(const std::string& reason) {
    if (hasEnded) return;
    driverLog.Error("{} aborted: {}", Describe(), reason);
    Finish(End::Aborted);
}

void UXScriptDriver::Interrupt() {
    driverLog.Info("{} interrupted; it will start again later", Describe());
    if (!hasEnded) Finish(End::Aborted);
}

void UXScriptDriver::ShowUnderlay(bool shown, float opacity) {
    const auto& underlay = ServiceLocator::UI->Canvases().TutorialClickCatch;
    if (!underlay || (!shown && !underlay->IsActive())) return;
    auto& group = *underlay->Get<platform::OpacityGroup>();
    const bool isNew = !underlay->IsActive();
    if (isNew) group.opacity = 0;
    underlay->SetActive(true);
    fade.Stop();
    fade = FadeTo(group, shown ? opacity : 0, {underlayFade});
    if (!shown)
        fade.OnComplete([underlay] {
            if (underlay) underlay->SetActive(false);
        });
}

void UXScriptDriver::Finish(End end) {
    if (std::exchange(hasEnded, true)) return;
    ++stepCount;
    EndStep();
    if (Script().suspend_persistence()) ServiceLocator::SimulationManager->SetPersistenceEnabled(true);
    ShowUnderlay(false, 0);
    driverLog.Debug("{} FTUE script {}", end == End::Complete ? "Completed" : "Left", Name());
    onEnd(end);
}

} // namespace client
