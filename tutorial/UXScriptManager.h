#pragma once

#include "platform/scene/Signal.h"
#include "state/FeatureHooks.h"
#include "tutorial/UXScriptDriver.h"
#include "ui/ScreenView.h"

namespace client {

/// Decides which lesson runs, and when. Some events, such as the start of a turn, can start a lesson. Only one lesson
/// runs at a time. The game saves that a lesson is complete, but not the progress within a lesson.
class UXScriptManager : public platform::Object {
public:
    /// Turns off all lessons, as in most tests.
    static inline bool& areLessonsOff = game::FeatureHooks::AreTutorialsAndLimitsOff;

    void Init();
    /// Continues the running lesson. If the situation has changed, starts the lesson that is due in it. Call this in
    /// every frame.
    void Update();

    /// The current situation, which determines the lessons that can start. On the board, `contextParamInt` is the
    /// number of the player's turn, and `contextParamStr` is the id of the level.
    struct Moment {
        game::UxScriptContext context;
        int contextParamInt = -1;
        std::string contextParamStr;
        int contextParamInt2 = -1;
        bool operator==(const Moment&) const = default;
    };
    /// Starts the first lesson that is available in the situation `moment`. Returns false if none can start, for
    /// example because another lesson is running.
    bool LookForAndStartScripts(const Moment& moment);
    /// Runs the first lesson for the situation `moment`, and returns true when it has ended. Returns false immediately
    /// if there is none, or if another lesson is running.
    platform::Task<bool> RunTutorial(Moment moment);
    void BeginUXScript(int scriptEtid);
    bool IsScriptActive() const { return driver != nullptr; }
    int ActiveScript() const { return driver ? driver->ScriptEtid() : 0; }

    void ForceCompleteCurrentScript();
    /// Ends the current lesson without marking it as complete, so that it starts again later. Call this before the
    /// lesson's screen is destroyed.
    void LeaveLesson();
    /// Marks all lessons as complete, so that none starts again. Deletes all practice matches unless
    /// `preservePracticeMatches` is true.
    platform::Task<bool> SkipTutorial(bool preservePracticeMatches);
    platform::Task<void> CompleteAllScripts();
    platform::Task<void> CompleteAllScriptsInSeries(std::vector<std::string> seriesIds);

    platform::Signal<int> OnBeforeUXScriptBegin, OnBeforeUXScriptEnded, OnAfterUXScriptEnded;

private:
    int FindStartableScript(const Moment& moment) const;
    bool CanStartUxScript(int scriptEtid, const Moment& moment) const;
    /// Returns the current situation; empty if no lesson can start now. Update calls this in every frame, because the
    /// board and the home screen do not report when the situation changes.
    std::optional<Moment> FindMoment() const;
    /// Remembers the match that the lesson has opened. Returns true if the lesson must end, for example because the
    /// player has left its match.
    bool UpdateLessonLocation();
    void OnScriptEnded(UXScriptDriver::End end);
    std::vector<int> FindIncompleteScripts(const std::function<bool(const game::UxScriptComponent&)>& matches) const;

    std::map<game::UxScriptContext, std::vector<int>> scriptsByContext;
    std::shared_ptr<UXScriptDriver> driver;
    /// Where the lesson has started. A lesson that starts on the home screen may continue in a match. It ends when the
    /// player returns to the home screen.
    struct Location {
        platform::Ref<ScreenView> screen;
        std::string match; // id of the match in which the lesson runs; empty if there is none
        bool isHome = false, hasLeftHome = false;
    } lessonLocation;
    std::optional<Moment> lastMoment;
    platform::Promise<void> lessonEnded;
};

} // namespace client
