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
    while (state < states.size() && IsSkipped(states[state])) ++state;
    if (state == states.size()) return Finish(End::Complete);
    action = 0;
    StepAction();
}

void UXScriptDriver::StepAction() {
    const auto& actions = Script().states(state).actions();
    const auto isOut = [](const UXScriptAction& step) {
        if (IsSkipped(step)) return true;
        if (ScriptActions::All().Find(step.Action_case())) return false;
        driverLog.Warn("Nothing here does {}: the lesson goes on without it", KindOf(step));
        return true;
    };
    while (action < actions.size() && isOut(actions[action])) ++action;
    if (action == actions.size()) {
        ++state;
        return StepState();
    }
    WrapErrors(StartAction(actions[action]));
}

platform::Task<void> UXScriptDriver::StartAction(UXScriptAction next) {
    const int mine = ++step;
    const auto isOver = [&] { return hasEnded || mine != step; };
    if (next.delay_ms() > 0) co_await platform::Wait(std::chrono::milliseconds(next.delay_ms()));
    if (isOver()) co_return;
    current = next;
    ShowUnderlay(next.show_underlay(), 1 - next.underlay_transparency());

    const auto& does = *ScriptActions::All().Find(next.Action_case());
    // Watch before the step begins, since the step itself may raise the event.
    const bool waits = next.has_view_event();
    if (waits)
        criterion->BeginWatch(next.view_event(), [this, mine] {
            if (!hasEnded && mine == step) Advance();
        });
    std::string failure;
    try {
        auto work = does.begin(next);
        if (!isOver()) highlights.HighlightRelevantItems(next);
        if (does.advancesItself)
            co_await std::move(work);
        else
            WrapErrors(Watch(std::move(work), mine));
    } catch (const std::exception& error) {
        failure = error.what();
    }
    if (isOver()) co_return;
    if (!failure.empty()) co_return BreakOff(failure);
    if (!waits) Advance();
}

platform::Task<void> UXScriptDriver::Watch(platform::Task<void> work, int ofStep) {
    std::string failure;
    try {
        co_await std::move(work);
    } catch (const std::exception& error) {
        failure = error.what();
    }
    if (failure.empty()) co_return;
    if (ofStep == step)
        BreakOff(failure);
    else
        driverLog.Error("{}: {}", Name(), failure);
}

void UXScriptDriver::EndStep() {
    criterion->EndWatch();
    if (!current) return;
    const UXScriptAction over = *std::exchange(current, {});
    if (const auto& end = ScriptActions::All().Find(over.Action_case())->end) end();
    highlights.ClearHighlightedElements();
    if (over.stats_tag().empty()) return;
    Stats::Count(StatsAction::ftue_action,
                 {{StatsProp::entity_template_name, Name()}, {StatsProp::action, over.stats_tag()}});
    Trace::Log(Name() + " - " + over.stats_tag());
}

void UXScriptDriver::Advance() {
    EndStep();
    ++action;
    StepAction();
}

void UXScriptDriver::Update() {
    if (hasEnded) return;
    highlights.RetryPending();
    // Time out, because the element may never appear and the dimmed screen blocks all touches.
    const bool isDark = current && current->show_underlay() && highlights.IsWaiting();
    dimmedTime = isDark ? dimmedTime + platform::MainLoop::Get().FrameDelta() : platform::Seconds(0);
    if (dimmedTime > highlightTimeout) BreakOff("nothing of what it points at is on screen");
}

std::string UXScriptDriver::Describe() const {
    return fmt::format("{} - {}:{} - {}", Name(), state, action, current ? KindOf(*current) : "");
}

void UXScriptDriver::BreakOff(const std::string& why) {
    if (hasEnded) return;
    driverLog.Error("{} ends: {}", Describe(), why);
    Finish(End::Broken);
}

void UXScriptDriver::Interrupt() {
    driverLog.Info("{} is left, and comes again", Describe());
    if (!hasEnded) Finish(End::Broken);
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

void UXScriptDriver::Finish(End how) {
    if (std::exchange(hasEnded, true)) return;
    ++step;
    EndStep();
    if (Script().suspend_persistence()) ServiceLocator::SimulationManager->SetPersistenceEnabled(true);
    ShowUnderlay(false, 0);
    driverLog.Debug("{} FTUE script {}", how == End::Complete ? "Completed" : "Left", Name());
    onEnd(how);
}

} // namespace client
