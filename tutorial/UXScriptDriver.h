#pragma once

#include "platform/motion/Tween.h"
#include "tutorial/UXScriptHighlights.h"
#include "tutorial/ViewEventCriterion.h"

namespace client {

/// Runs one lesson, step by step. Most steps last until the player has done what the step asks for. If a step fails,
/// the lesson ends without being marked as complete.
class UXScriptDriver : public platform::Object {
public:
    enum class End { Complete, Aborted };
    UXScriptDriver(int scriptEtid, std::function<void(End)> onEnd);

    void Begin() { StepState(); }
    /// Call this in every frame. Highlights elements that have just appeared on the screen, and ends the lesson if an
    /// element does not appear in time.
    void Update();
    /// Ends the lesson and marks it as complete, because the player has skipped it.
    void ForceComplete() { Finish(End::Complete); }
    void Abort(const std::string& reason);
    /// Ends the lesson because the player has left its screen. The lesson is not complete, so it starts again later.
    void Interrupt();
    int ScriptEtid() const { return scriptEtid; }
    /// Whether the current step opens a new match, which replaces the one on the board.
    bool IsOpeningMatch() const { return current && current->has_create_level(); }
    /// Returns a description of the current step for the log.
    std::string Describe() const;

private:
    const game::UxScriptComponent& Script() const;
    std::string Name() const;
    void StepState();
    void StepAction();
    platform::Task<void> StartAction(game::UXScriptAction action);
    /// Awaits the task of a step in the background. If the task fails while the step is still running, ends the lesson,
    /// because the event that ends the step may never occur.
    platform::Task<void> AbortOnFailure(platform::Task<void> work, int workStep);
    void Advance();
    void EndStep();
    void ShowUnderlay(bool shown, float opacity);
    void Finish(End end);

    int scriptEtid;
    std::function<void(End)> onEnd;
    int stateIndex = 0, actionIndex = 0;
    platform::Seconds blockedTime{}; // how long the screen has been dimmed while no element is highlighted
    int stepCount = 0;               // number of the current step; used to ignore events that belong to earlier steps
    std::optional<game::UXScriptAction> current;
    UXScriptHighlights highlights;
    const std::shared_ptr<ViewEventCriterion> criterion = std::make_shared<ViewEventCriterion>();
    platform::Tween fade;
    bool hasEnded = false;
};

} // namespace client
