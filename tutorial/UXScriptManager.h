#pragma once

#include "platform/scene/Signal.h"
#include "state/FeatureHooks.h"
#include "tutorial/UXScriptDriver.h"
#include "ui/ScreenView.h"

namespace client {

/// Decides which lesson runs, and when. Screens ask for a lesson at fixed moments, and only one runs at a time. Only
/// the completion of a lesson is saved, not its progress.
class UXScriptManager : public platform::Object {
public:
    /// True in tests, except for tests of lessons.
    static inline bool& areLessonsOff = game::FeatureHooks::AreTutorialsOff;

    void Init();
    /// Called every frame.
    void Update();

    /// What the screen shows, as far as lessons depend on it. On the board, the parameters are the number of the
    /// player's turn and the level.
    struct Moment {
        game::UxScriptContext context;
        int contextParamInt = -1;
        std::string contextParamStr;
        int contextParamInt2 = -1;
        bool operator==(const Moment&) const = default;
    };
    /// Starts the first lesson that fits the moment. Returns whether there was one.
    bool LookForAndStartScripts(const Moment& moment);
    /// Starts the first lesson that fits the moment, and completes when it ends. Returns whether there was one.
    platform::Task<bool> RunTutorial(Moment moment);
    void BeginUXScript(int scriptEtid);
    bool IsScriptActive() const { return driver != nullptr; }
    int ActiveScript() const { return driver ? driver->ScriptEtid() : 0; }

    void ForceCompleteCurrentScript();
    /// Ends the lesson unfinished, so that it starts again later. Call it while the lesson's screen still exists.
    void LeaveLesson();
    /// Completes all lessons for good.
    platform::Task<bool> SkipTutorial(bool preservePracticeMatches);
    platform::Task<void> CompleteAllScripts();
    platform::Task<void> CompleteAllScriptsInSeries(std::vector<std::string> seriesIds);

    platform::Signal<int> OnBeforeUXScriptBegin, OnBeforeUXScriptEnded, OnAfterUXScriptEnded;

private:
    int FindStartableScript(const Moment& moment) const;
    bool CanStartUxScript(int scriptEtid, const Moment& moment) const;
    /// Returns the moment that the board or the home scene shows. It is polled, since neither of them reports it.
    std::optional<Moment> FindMoment() const;
    /// Updates where the lesson continues. Returns whether the player has left the lesson's screen or match.
    bool UpdateLessonLocation();
    void OnScriptEnded(UXScriptDriver::End end);
    std::vector<int> FindIncompleteScripts(const std::function<bool(const game::UxScriptComponent&)>& matches) const;

    std::map<game::UxScriptContext, std::vector<int>> scriptsByContext;
    std::shared_ptr<UXScriptDriver> driver;
    /// Where the lesson started. A lesson that starts at home may continue in a match, and ends back at home.
    struct Location {
        platform::Ref<ScreenView> screen;
        std::string match; // id of the match on the board
        bool isHome = false, hasLeftHome = false;
    } lessonLocation;
    std::optional<Moment> lastMoment;
    platform::Promise<void> lessonEnded;
};

} // namespace client
