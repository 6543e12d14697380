#pragma once

#include "platform/motion/Tween.h"
#include "tutorial/UXScriptHighlights.h"
#include "tutorial/ViewEventCriterion.h"

namespace client {

/// Plays one lesson from its first step to its last: dims the screen, lifts what a step means, and goes on when that
/// was done. What it cannot play it leaves out; a step that finds nothing to work on ends the lesson unfinished.
class UXScriptDriver : public platform::Object {
public:
    enum class End { Complete, Broken };
    UXScriptDriver(int scriptEtid, std::function<void(End)> onEnd);

    void Begin() { StepState(); }
    /// Every frame.
    void Update();
    /// The player has had enough of it.
    void ForceComplete() { Finish(End::Complete); }
    void BreakOff(const std::string& why);
    /// The player goes elsewhere; the lesson begins anew when he is back.
    void Leave();
    int ScriptEtid() const { return scriptEtid; }
    /// Another match is to take the place of the one on the board.
    bool IsOpeningMatch() const { return current && current->has_create_level(); }
    /// Which step it is at, for developers.
    std::string Describe() const;

private:
    const game::UxScriptComponent& Script() const;
    std::string Name() const;
    void StepState();
    void StepAction();
    platform::Task<void> StartAction(game::UXScriptAction action);
    /// Work that a step does not wait for. When it fails, what the step waits for may never happen.
    platform::Task<void> Watch(platform::Task<void> work, int ofStep);
    void Advance();
    void EndStep();
    void ShowUnderlay(bool shown, float opacity);
    void Finish(End how);

    int scriptEtid;
    std::function<void(End)> onEnd;
    int state = 0, action = 0;
    platform::Seconds inTheDark{}; // how long the screen has been dimmed with nothing lit
    int step = 0;                  // counts all steps, so that what an earlier one waited for comes too late
    std::optional<game::UXScriptAction> current;
    UXScriptHighlights highlights;
    const std::shared_ptr<ViewEventCriterion> criterion = std::make_shared<ViewEventCriterion>();
    platform::Tween fade;
    bool hasEnded = false;
};

} // namespace client
