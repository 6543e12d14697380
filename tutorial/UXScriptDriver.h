#pragma once

#include "platform/motion/Tween.h"
#include "tutorial/UXScriptHighlights.h"
#include "tutorial/ViewEventCriterion.h"

namespace client {

/// Plays one lesson step by step: dims the screen, highlights the step's elements, and advances when the player has
/// done the step. Steps of unknown kinds are skipped. A step that fails ends the lesson unfinished.
class UXScriptDriver : public platform::Object {
public:
    enum class End { Complete, Aborted };
    UXScriptDriver(int scriptEtid, std::function<void(End)> onEnd);

    void Begin() { StepState(); }
    /// Called every frame.
    void Update();
    /// Ends the lesson as complete, because the player skips it.
    void ForceComplete() { Finish(End::Complete); }
    void Abort(const std::string& why);
    /// Ends the lesson unfinished, because the player has left its screen. It starts again later.
    void Interrupt();
    int ScriptEtid() const { return scriptEtid; }
    /// Whether the current step replaces the match on the board.
    bool IsOpeningMatch() const { return current && current->has_create_level(); }
    /// Describes the current step, for the log.
    std::string Describe() const;

private:
    const game::UxScriptComponent& Script() const;
    std::string Name() const;
    void StepState();
    void StepAction();
    platform::Task<void> StartAction(game::UXScriptAction action);
    /// Awaits work that the step itself does not wait for. If it fails, the event that ends the step may never come, so
    /// the lesson ends.
    platform::Task<void> AbortOnFailure(platform::Task<void> work, int workStep);
    void Advance();
    void EndStep();
    void ShowUnderlay(bool shown, float opacity);
    void Finish(End how);

    int scriptEtid;
    std::function<void(End)> onEnd;
    int stateIndex = 0, actionIndex = 0;
    platform::Seconds dimmedTime{}; // how long the screen has been dimmed without a highlight
    int stepCount = 0;              // counts all steps, to ignore late events of earlier ones
    std::optional<game::UXScriptAction> current;
    UXScriptHighlights highlights;
    const std::shared_ptr<ViewEventCriterion> criterion = std::make_shared<ViewEventCriterion>();
    platform::Tween fade;
    bool hasEnded = false;
};

} // namespace client
